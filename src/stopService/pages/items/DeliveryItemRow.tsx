import { useIntl } from 'react-intl'
import { getCurrency } from '../../../i18n/selectors'
import { SizeView } from '../../../kit/SizeView'
import { getItemTitle, getSkuKey, getSkuTitle, isInItemEditingMode } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { getOffered } from '../../../store/offered'
import type { RootState } from '../../../store/state'
import { hint } from '../../../ui/notification/actions'
import { checkRow } from '../../items/checkRow'
import { deliveryDetailSelectors } from '../../selectors'
import { Amount } from './Amount'
import { CheckMark } from './CheckMark'
import { isClosed } from './DeliveryGroupRow'
import type { ItemProps } from './ItemCheckingList'
import { ItemListRow } from './ItemListRow'
import { Lines } from './Lines'
import { getItemNote } from './orderNote'
import { getWithQuantities } from './reportedQuantities'
import { itemActions, type RowAction, toButtons } from './rowActions'
import { getRowEntity } from './rowEntity'
import { getDamagedSizes, getShownSizes } from './shownSizes'

/** A line of an order, or an order where that's all that is known. */
export const DeliveryItemRow = bind(
  {
    status: deliveryDetailSelectors.getItemStatus,
    withQuantities: getWithQuantities,
    actions: (state: RootState, row: ItemProps) =>
      isInItemEditingMode(state) ? getOffered(itemActions, state, row) : undefined,
    isClosed,
    currency: getCurrency,
  },
  {
    checkRow,
    run: ({ tap }: RowAction<ItemProps>, row: ItemProps) => tap(row),
    explain: () => hint('order.error.printed'),
  },
)<ItemProps>(({ item, group, status, withQuantities, actions, isClosed, currency, ...send }) => {
  const intl = useIntl()
  const entity = getRowEntity(item)
  const title = entity.sku ? getSkuTitle(entity.sku) : getItemTitle(item)
  const delivered = withQuantities(item)
  const damaged = status === 'EDITED' ? getDamagedSizes(intl, delivered) : []
  const check = isClosed ? undefined : () => send.checkRow(item)
  return (
    <ItemListRow
      left={<SizeView isLarge sizes={getShownSizes(intl, delivered)} />}
      title={title}
      subtitle={
        <>
          <Lines text={getItemNote(item, currency, intl)} />
          {damaged.length > 0 && (
            <>
              {intl.formatMessage({ id: 'damaged' })}: <SizeView sizes={damaged} />
            </>
          )}
        </>
      }
      details={
        <>
          {entity.sku && getSkuKey(entity.sku)}
          <Amount
            isAfterText={Boolean(entity.sku)}
            of={{ ...entity, showPriceZero: getRowEntity(group).showPriceZero }}
          />
        </>
      }
      onTap={check}
      control={!isClosed && <CheckMark status={status} label={title} onTap={check} />}
      actions={
        actions &&
        toButtons(actions, { item, group }, intl, send.run).map(button => ({
          ...button,
          ...(isClosed && { isDisabled: true, explain: send.explain }),
        }))
      }
    />
  )
})
