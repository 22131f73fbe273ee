import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconX from '@tabler/icons-react/icons/IconX'
import { useIntl } from 'react-intl'
import { getAllowDamaged, getAllowOver, getAllowShort } from '../../../configuration/selectors'
import { ACTION_BUTTON_DEBOUNCE_MS } from '../../../frame/buttonDelays'
import { getCurrency } from '../../../i18n/selectors'
import { SizeView } from '../../../kit/SizeView'
import { deliveryDetailActions } from '../../../route/actions'
import type { ItemRow } from '../../../route/itemChecking/rows'
import { getItemTitle, getSkuKey, getSkuTitle, isInItemEditingMode } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { pushNavigation } from '../../../ui/actions'
import { deliveryDetailSelectors } from '../../selectors'
import { Amount } from './Amount'
import { CheckMark } from './CheckMark'
import { checkRow } from './checkRow'
import { isPrinted, refuseRow } from './DeliveryGroupRow'
import type { ItemProps } from './ItemCheckingList'
import { ItemListRow } from './ItemListRow'
import { Lines } from './Lines'
import { getItemNote } from './orderNote'
import { getWithQuantities } from './reportedQuantities'
import { getRowEntity } from './rowEntity'
import { getDamagedSizes, getShownSizes } from './shownSizes'

/** Nothing of a new order is missing. */
const allowsShort = ({ group }: ItemProps): boolean => {
  const { newOrder, allowShort = true } = getRowEntity(group)
  return !newOrder && allowShort
}

const canEdit = (state: RootState, row: ItemProps): boolean =>
  getRowEntity(row.item).allowShort ??
  (allowsShort(row) && (getAllowShort(state) || getAllowOver(state) || getAllowDamaged(state)))

const editItem = (item: ItemRow) => [
  deliveryDetailActions.changeItemBeingEdited(item),
  pushNavigation('EditItemDetailsPage'),
]

/** A line of an order, or an order where that's all that is known. */
export const DeliveryItemRow = bind(
  {
    status: deliveryDetailSelectors.getItemStatus,
    withQuantities: getWithQuantities,
    isEditing: isInItemEditingMode,
    canEdit,
    isPrinted,
    currency: getCurrency,
  },
  { checkRow, refuseRow, editItem },
)<ItemProps>(({ item, group, status, withQuantities, isEditing, canEdit, isPrinted, currency, ...send }) => {
  const intl = useIntl()
  const entity = getRowEntity(item)
  const title = entity.sku ? getSkuTitle(entity.sku) : getItemTitle(item)
  const delivered = withQuantities(item)
  const damaged = status === 'EDITED' ? getDamagedSizes(intl, delivered) : []
  const check = isPrinted ? undefined : () => send.checkRow(item)
  const actions = [
    {
      key: 'edit',
      icon: <IconPencil />,
      label: intl.formatMessage({ id: 'driver.item.edit' }),
      isOffered: canEdit,
      onTap: () => send.editItem(item),
    },
    {
      key: 'cancel',
      icon: <IconX />,
      label: intl.formatMessage({ id: 'driver.item.cancel' }),
      isOffered: allowsShort({ item, group }),
      onTap: () => send.refuseRow(item),
    },
  ]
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
          {entity.sku && getSkuKey(entity.sku)}{' '}
          <Amount of={{ ...entity, showPriceZero: getRowEntity(group).showPriceZero }} />
        </>
      }
      onTap={check}
      control={!isPrinted && <CheckMark status={status} label={title} onTap={check} />}
      actions={actions
        .filter(({ isOffered }) => isEditing && isOffered)
        .map(({ isOffered: _, ...action }) => ({
          ...action,
          isDisabled: isPrinted,
          debounceMs: ACTION_BUTTON_DEBOUNCE_MS,
        }))}
    />
  )
})
