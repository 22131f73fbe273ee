import { type HeldMessage, holdMessage } from '../../calls/phone/actions'
import { pushItem } from '../../calls/queue/actions'
import { getReasonCodeReasons } from '../../configuration/selectors'
import { SEND_ORDER_LIST, updateEntities } from '../../route/actions'
import { getRowId } from '../../route/itemChecking/itemStatus'
import { requestWorkerCall } from '../../route/jobs/actions'
import {
  integrationDeliverOrder,
  isSame,
  parseOrders,
  repeatCounts,
} from '../../route/jobs/integrationDeliverOrder'
import { LINE_ITEM, ORDER } from '../../route/recordKinds'
import type { Id, Ref } from '../../route/records'
import { mapReasonCodeKeysToIds } from '../../route/rules/reasonCodes'
import { sumUpStops } from '../../route/rules/sizeSums'
import { mapSizes } from '../../route/rules/sizes'
import {
  getActiveDetailLevel,
  getActiveLineItems,
  getActiveOrders,
  getAllStops,
  getSelectedStopKeys,
} from '../../route/selectors'
import { orderWithKeyEnabled } from '../../session/featureToggle/selectors'
import type { Action } from '../../store/action'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { isBeingAdded } from './addOrders'

// What another app says of the orders at a stop. It may also speak of one that it has just handed in, and that's still
// on its way: that's held until the order is there, though the driver may have left by then.

/** The stops that the driver serves in one visit with the one that the message names, and their orders. */
function getVisit(state: RootState, { stopKey = '' }: HeldMessage) {
  const selected = getSelectedStopKeys(state)
  const keys = selected.includes(stopKey) ? selected : [stopKey]
  const stops = getAllStops(state).filter(({ key }) => keys.includes(key))
  const ids = new Set<Id | undefined>(stops.flatMap(stop => stop.orders ?? []))
  const orders = getActiveOrders(state).filter(({ id }) => ids.has(id))
  const findOrder = (number: unknown) => orders.find(order => isSame(order.number, number))
  return {
    stops,
    orders,
    lineItems: getActiveLineItems(state).filter(({ orderId }) => ids.has(orderId)),
    findOrder,
    /** The stop to which such an order is still on its way. */
    findGoal: (number: unknown) =>
      findOrder(number) ? undefined : stops.find(({ key }) => isBeingAdded(state, key, number))?.key,
  }
}

/** What the driver counted there. */
const getChecks = ({ route }: RootState) => route.stop.deliveryDetail.currentValidations

const toDelivery = (state: RootState, message: HeldMessage) => {
  const { stops, orders, lineItems } = getVisit(state, message)
  return {
    data: message,
    stopId: stops.find(({ key }) => key === message.stopKey)?.id ?? 0,
    selectedStops: stops,
    selectedStopOrders: orders,
    selectedStopLineItems: lineItems,
    validations: getChecks(state),
    reasonCodes: getReasonCodeReasons(state),
    detailLevel: getActiveDetailLevel(state),
    orderWithKeyEnabled: orderWithKeyEnabled(state),
  }
}

export function deliverOrder(message: HeldMessage, { state }: Now): Sendable {
  const { findGoal } = getVisit(state, message)
  const held = (parseOrders(message.orders) ?? []).flatMap(order => {
    const orderKey = String(order?.number)
    const stopKey = findGoal(orderKey)
    return stopKey ? holdMessage({ ...message, stopKey, orderKey, orders: JSON.stringify([order]) }) : []
  })
  return [held, requestWorkerCall('integrationDeliverOrder', toDelivery(state, message))]
}

/** At once: nothing may be stored between the message that's let go and what follows from it. */
export function deliverLate(message: HeldMessage, { state }: Now): Sendable {
  const actions: Action[] = []
  integrationDeliverOrder(toDelivery(state, message), action => actions.push(action))
  return actions
}

const NOTHING_DELIVERED = mapSizes(['actualSize', 'actualPickupSize'], () => 0)

export function cancelOrder(message: HeldMessage, { state }: Now): Sendable {
  const { orderKey, cancelCodeKey } = message
  const { stops, orders, findOrder, findGoal } = getVisit(state, message)
  const stopKey = findGoal(orderKey)
  if (stopKey) return holdMessage({ ...message, stopKey })
  const order = findOrder(orderKey)
  if (!order) return []
  const canceled = mapReasonCodeKeysToIds(
    {
      id: order.id,
      key: order.key,
      ...NOTHING_DELIVERED,
      ...(cancelCodeKey && { shortReasonCode: { key: cancelCodeKey } }),
    },
    getReasonCodeReasons(state),
  ) as { readonly id: Id; readonly shortReasonCode?: Ref }
  const { shortReasonCode } = canceled
  const untouched = { ...NOTHING_DELIVERED, shortReasonCode, fromIntegration: true }
  const lineItems = order.lineItems ?? []
  return [
    // The goods stay on the truck: the customer pays for none of them.
    updateEntities({
      orders: { [order.id]: untouched },
      lineItems: Object.fromEntries(lineItems.map(id => [id, untouched])),
      stops: sumUpStops(
        stops,
        orders.map(each => (each === order ? { ...each, ...NOTHING_DELIVERED } : each)),
      ),
    }),
    pushItem(
      'sendOrderList',
      { orderList: [canceled], orderWithKeyEnabled: orderWithKeyEnabled(state) },
      SEND_ORDER_LIST,
    ),
    repeatCounts(
      [getRowId(ORDER, order.id), ...lineItems.map(id => getRowId(LINE_ITEM, id))],
      getChecks(state),
    ),
  ]
}
