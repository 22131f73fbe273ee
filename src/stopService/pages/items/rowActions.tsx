import IconArrowBackUp from '@tabler/icons-react/icons/IconArrowBackUp'
import IconCreditCard from '@tabler/icons-react/icons/IconCreditCard'
import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconTrash from '@tabler/icons-react/icons/IconTrash'
import IconX from '@tabler/icons-react/icons/IconX'
import type { ReactNode } from 'react'
import type { IntlShape } from 'react-intl'
import { requestApiCall } from '../../../calls/connectivity/actions'
import { getAllowDamaged, getAllowOver, getAllowShort } from '../../../configuration/selectors'
import type { TextKey } from '../../../i18n/messages'
import type { ActionItem } from '../../../kit/ActionItem'
import { DELETE_ORDER, deliveryDetailActions } from '../../../route/actions'
import type { ItemCheckingRow } from '../../../route/itemChecking/rows'
import { resetPaymentMethodToOrder } from '../../../route/paymentMethod/actions'
import { isDebit } from '../../../route/rules/billingRules'
import { getAmountToPayOfSelectedStop } from '../../../route/selectors'
import { getBillingRulesEnabled } from '../../../session/featureToggle/selectors'
import type { Sendable } from '../../../store/sendable'
import type { RootState } from '../../../store/state'
import { pushNavigation } from '../../../ui/actions'
import { hint } from '../../../ui/notification/actions'
import { askForItemReason } from '../../items/itemReasons'
import { openPayments } from '../../items/registeredPayments'
import { deliveryDetailSelectors } from '../../selectors'
import type { GroupProps, ItemProps } from './ItemCheckingList'
import { getRowEntity } from './rowEntity'

/** What the driver can do with a row of goods while editing. */
export interface RowAction<Row> {
  readonly key: string
  readonly icon: ReactNode
  readonly label: TextKey
  readonly isOffered: (state: RootState, row: Row) => boolean
  /** It will be possible later: until then a tap says why. */
  readonly isTooEarly?: (row: Row) => boolean
  readonly tap: (row: Row) => Sendable
}

const isDeletable = (state: RootState, { group }: GroupProps): boolean =>
  Boolean(getRowEntity(group).newOrder) && getBillingRulesEnabled(state)

const isUnknownToServer = ({ group }: GroupProps) => getRowEntity(group).serverId === 0

function deleteOrder({ group }: GroupProps): Sendable {
  if (isUnknownToServer({ group })) return hint('loader.server.unreachable')
  const { id, serverId = Number(id) } = getRowEntity(group)
  return requestApiCall('deleteOrder', { orderId: serverId }, DELETE_ORDER)
}

/** How an order is paid. Of what was refused nothing is, nor where the customer gets money back in all. */
const paymentActions = <Row extends GroupProps>(
  getRow: (row: Row) => ItemCheckingRow,
  isRefused: (state: RootState, row: Row) => boolean,
): readonly RowAction<Row>[] => [
  {
    key: 'changePayment',
    icon: <IconCreditCard />,
    label: 'driver.item.changePayment',
    isOffered: (state, row) => {
      const order = getRowEntity(getRow(row))
      return (
        Boolean(order.canChangePaymentMethod) &&
        isDebit(order) &&
        !isRefused(state, row) &&
        getAmountToPayOfSelectedStop(state) > 0
      )
    },
    tap: row => openPayments(Number(getRow(row).entity.id)),
  },
  {
    key: 'resetPayment',
    icon: <IconArrowBackUp />,
    label: 'driver.resetPaymentMethod',
    isOffered: (state, row) =>
      Boolean(getRowEntity(getRow(row)).changedPaymentMethod) && !isRefused(state, row),
    tap: row => resetPaymentMethodToOrder(Number(getRow(row).entity.id)),
  },
]

/** With an order, or whatever else the items are grouped by. */
export const groupActions: readonly RowAction<GroupProps>[] = [
  ...paymentActions<GroupProps>(
    ({ group }) => group,
    (_, { group }) => group.status === 'REMOVED',
  ),
  {
    key: 'delete',
    icon: <IconTrash />,
    label: 'permission.order.remove',
    isOffered: isDeletable,
    isTooEarly: isUnknownToServer,
    tap: deleteOrder,
  },
  {
    key: 'refuse',
    icon: <IconX />,
    label: 'driver.item.cancel',
    isOffered: (state, row) => !isDeletable(state, row),
    tap: ({ group }) => askForItemReason('refused', group),
  },
]

/** Nothing of a new order is missing. */
const allowsShort = ({ group }: ItemProps): boolean => {
  const { newOrder, allowShort = true } = getRowEntity(group)
  return !newOrder && allowShort
}

/** With a line of an order, or an order where that's all that is known. */
export const itemActions: readonly RowAction<ItemProps>[] = [
  {
    key: 'edit',
    icon: <IconPencil />,
    label: 'driver.item.edit',
    isOffered: (state, row) =>
      getRowEntity(row.item).allowShort ??
      (allowsShort(row) && (getAllowShort(state) || getAllowOver(state) || getAllowDamaged(state))),
    tap: ({ item }) => [
      deliveryDetailActions.changeItemBeingEdited(item),
      pushNavigation('EditItemDetailsPage'),
    ],
  },
  ...paymentActions<ItemProps>(
    ({ item }) => item,
    (state, { item }) => deliveryDetailSelectors.getItemStatus(state, { item }) === 'REMOVED',
  ),
  {
    key: 'refuse',
    icon: <IconX />,
    label: 'driver.item.cancel',
    isOffered: (_, row) => allowsShort(row),
    tap: ({ item }) => askForItemReason('refused', item),
  },
]

/** As buttons under the row. */
export const toButtons = <Row,>(
  actions: readonly RowAction<Row>[],
  row: Row,
  { formatMessage }: IntlShape,
  run: (action: RowAction<Row>, row: Row) => void,
): readonly ActionItem[] =>
  actions.map(action => ({
    key: action.key,
    icon: action.icon,
    label: formatMessage({ id: action.label }),
    isDisabled: action.isTooEarly?.(row),
    explain: () => run(action, row),
    onTap: () => run(action, row),
  }))
