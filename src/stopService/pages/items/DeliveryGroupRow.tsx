import IconPackageExport from '@tabler/icons-react/icons/IconPackageExport'
import IconPackageImport from '@tabler/icons-react/icons/IconPackageImport'
import IconPrinter from '@tabler/icons-react/icons/IconPrinter'
import IconTrash from '@tabler/icons-react/icons/IconTrash'
import IconX from '@tabler/icons-react/icons/IconX'
import { useIntl } from 'react-intl'
import { requestApiCall } from '../../../calls/connectivity/actions'
import { ACTION_BUTTON_DEBOUNCE_MS } from '../../../frame/buttonDelays'
import { getCurrency } from '../../../i18n/selectors'
import type { ActionItem } from '../../../kit/ActionItem'
import { ListRow } from '../../../kit/ListRow'
import { SizeView } from '../../../kit/SizeView'
import { DELETE_ORDER, deliveryDetailActions } from '../../../route/actions'
import type { ShownGroup } from '../../../route/itemChecking/itemCheckingSelectors'
import type { ItemCheckingRow } from '../../../route/itemChecking/rows'
import { ORDER } from '../../../route/recordKinds'
import { sumChildSizes } from '../../../route/rules/sizeSums'
import { hasDeliverySizes } from '../../../route/rules/sizes'
import { getOrderInvoices, isInItemEditingMode } from '../../../route/selectors'
import { getBillingRulesEnabled } from '../../../session/featureToggle/selectors'
import { bind } from '../../../store/bind'
import type { Sendable } from '../../../store/sendable'
import type { RootState } from '../../../store/state'
import { askForReason } from '../../items/itemReasons'
import { deliveryDetailSelectors } from '../../selectors'
import { Amount } from './Amount'
import { CheckMark, getGroupMark } from './CheckMark'
import { checkRow } from './checkRow'
import type { GroupProps, ItemProps } from './ItemCheckingList'
import { Lines } from './Lines'
import { getGroupNote } from './orderNote'
import { getWithQuantities } from './reportedQuantities'
import { getRowEntity } from './rowEntity'
import { getShownSizes } from './shownSizes'
import { useGroupTitle } from './useGroupTitle'

/** The order has an invoice: nothing of it changes any more. */
export function isPrinted(state: RootState, { group, item }: GroupProps & Partial<ItemProps>): boolean {
  const invoices = getOrderInvoices(state)
  const { id, key = '' } = group.entity
  return Boolean(
    group.type === ORDER ? (invoices[id] ?? invoices[key]) : invoices[item?.entity.orderId ?? ''],
  )
}

/** Asks why it isn't delivered. */
export const refuseRow = (row: ItemCheckingRow) => askForReason('refused', row)

/** The server must know the order by now. */
const deleteOrder = (group: ShownGroup): Sendable<RootState> => {
  const { id, serverId = Number(id), stopId = 0, totalPrice } = getRowEntity(group)
  return requestApiCall('deleteOrder', { orderId: serverId, stopId, totalPrice }, DELETE_ORDER)
}

/** An order, or whatever else the items are grouped by. */
export const DeliveryGroupRow = bind(
  {
    isEditing: isInItemEditingMode,
    isPrinted,
    hasBillingRules: getBillingRulesEnabled,
    currency: getCurrency,
    validations: deliveryDetailSelectors.getCurrentValidations,
    withQuantities: getWithQuantities,
  },
  { changeCollapse: deliveryDetailActions.changeGroupCollapse, checkRow, refuseRow, deleteOrder },
)<GroupProps>(
  ({ group, isEditing, isPrinted, hasBillingRules, currency, validations, withQuantities, ...send }) => {
    const intl = useIntl()
    const { formatMessage } = intl
    const entity = getRowEntity(group)
    const title = useGroupTitle(group)
    const sizes = sumChildSizes(entity, Object.values(group.items).map(withQuantities))

    const actions: readonly ActionItem[] = [
      entity.newOrder && hasBillingRules
        ? {
            key: 'delete',
            icon: <IconTrash />,
            label: formatMessage({ id: 'permission.order.remove' }),
            isDisabled: entity.serverId === 0,
            debounceMs: ACTION_BUTTON_DEBOUNCE_MS,
            onTap: () => send.deleteOrder(group),
          }
        : {
            key: 'cancel',
            icon: <IconX />,
            label: formatMessage({ id: 'driver.item.cancel' }),
            debounceMs: ACTION_BUTTON_DEBOUNCE_MS,
            onTap: () => send.refuseRow(group),
          },
    ]
    return (
      <ListRow
        icon={hasDeliverySizes(entity) ? <IconPackageExport /> : <IconPackageImport />}
        title={
          <>
            {title} <Amount of={entity} />
          </>
        }
        subtitle={<Lines text={getGroupNote(group, currency, intl)} />}
        details={<SizeView sizes={getShownSizes(intl, sizes)} />}
        isExpanded={!group.isCollapsed}
        onTap={() => send.changeCollapse(group, !group.isCollapsed)}
        isDimmed={isPrinted}
        control={
          isPrinted ? (
            <IconPrinter />
          ) : (
            <CheckMark
              status={getGroupMark(group, validations)}
              label={title}
              onTap={() => send.checkRow(group)}
            />
          )
        }
        actions={isEditing && group.isCollapsed && !isPrinted ? actions : undefined}
      />
    )
  },
)
