import IconPackageExport from '@tabler/icons-react/icons/IconPackageExport'
import IconPackageImport from '@tabler/icons-react/icons/IconPackageImport'
import IconPrinter from '@tabler/icons-react/icons/IconPrinter'
import { useIntl } from 'react-intl'
import { getCurrency } from '../../../i18n/selectors'
import { ListRow } from '../../../kit/ListRow'
import { SizeView } from '../../../kit/SizeView'
import { deliveryDetailActions } from '../../../route/actions'
import { getItems } from '../../../route/itemChecking/rows'
import { ORDER } from '../../../route/recordKinds'
import { sumChildSizes } from '../../../route/rules/sizeSums'
import { hasDeliverySizes } from '../../../route/rules/sizes'
import { getOrderInvoices, getSelectedStop, isInItemEditingMode } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { getOffered } from '../../../store/offered'
import type { RootState } from '../../../store/state'
import { getItemsLeftToCheck } from '../../beforeLeaving/goods'
import { checkRow } from '../../items/checkRow'
import { deliveryDetailSelectors } from '../../selectors'
import { Amount } from './Amount'
import { CheckMark, getGroupMark } from './CheckMark'
import type { GroupProps, ItemProps } from './ItemCheckingList'
import { Lines } from './Lines'
import { getGroupNote } from './orderNote'
import { getWithQuantities } from './reportedQuantities'
import { groupActions, type RowAction, toButtons } from './rowActions'
import { getOrderClassText, getRowEntity } from './rowEntity'
import { getShownSizes } from './shownSizes'
import { useGroupTitle } from './useGroupTitle'

type Row = GroupProps & Partial<ItemProps>

function isPrinted(state: RootState, { group, item }: Row): boolean {
  const invoices = getOrderInvoices(state)
  const { id, key = '' } = group.entity
  return Boolean(
    group.type === ORDER ? (invoices[id] ?? invoices[key]) : invoices[item?.entity.orderId ?? ''],
  )
}

/** The order has an invoice: nothing of it changes any more, but for goods that the office has added since. */
export function isClosed(state: RootState, row: Row): boolean {
  if (!isPrinted(state, row)) return false
  const left = getItemsLeftToCheck(state, getSelectedStop(state))
  return !getItems(row.item ?? row.group).some(({ entity }) => left.some(({ id }) => id === entity.id))
}

/** An order, or whatever else the items are grouped by. */
export const DeliveryGroupRow = bind(
  {
    actions: (state: RootState, row: GroupProps) =>
      isInItemEditingMode(state) && row.group.isCollapsed && !isPrinted(state, row)
        ? getOffered(groupActions, state, row)
        : undefined,
    isClosed,
    currency: getCurrency,
    validations: deliveryDetailSelectors.getCurrentValidations,
    withQuantities: getWithQuantities,
  },
  {
    changeCollapse: deliveryDetailActions.changeGroupCollapse,
    checkRow,
    run: ({ tap }: RowAction<GroupProps>, row: GroupProps) => tap(row),
  },
)<GroupProps>(({ group, actions, isClosed, currency, validations, withQuantities, ...send }) => {
  const intl = useIntl()
  const entity = getRowEntity(group)
  const title = useGroupTitle(group)
  const sizes = sumChildSizes(entity, Object.values(group.items).map(withQuantities))

  return (
    <ListRow
      icon={hasDeliverySizes(entity) ? <IconPackageExport /> : <IconPackageImport />}
      title={
        <>
          {title}
          <Amount isAfterText of={entity} />
        </>
      }
      subtitle={
        <Lines
          text={[getOrderClassText(entity), getGroupNote(group, currency, intl)].filter(Boolean).join(' · ')}
        />
      }
      details={<SizeView sizes={getShownSizes(intl, sizes)} />}
      isExpanded={!group.isCollapsed}
      onTap={() => send.changeCollapse(group, !group.isCollapsed)}
      isDimmed={isClosed}
      control={
        isClosed ? (
          <IconPrinter />
        ) : (
          <CheckMark
            status={getGroupMark(group, validations)}
            label={title}
            onTap={() => send.checkRow(group)}
          />
        )
      }
      actions={actions && toButtons(actions, { group }, intl, send.run)}
    />
  )
})
