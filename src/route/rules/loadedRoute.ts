import type { LineItemRecord, OrderRecord, RouteRecord, Sizes, StopRecord } from '../../server/records'
import { sum } from '../../util/decimal'
import { sumChildSizes } from './sizeSums'
import { clearActualSizes, getFirstActualSize, pickSizes, SLOTS } from './sizes'
import { isGivenUp } from './stopStatus'

const RECORDED_FIELDS: ReadonlySet<string> = new Set(
  SLOTS.flatMap(slot => [`actualSize${slot}`, `actualPickupSize${slot}`, `damagedSize${slot}`]),
)

const withoutRecordedSizes = <Item extends Sizes>(item: Item): Item =>
  Object.fromEntries(Object.entries(item).filter(([field]) => !RECORDED_FIELDS.has(field))) as Item

const withoutRecorded = (order: OrderRecord): OrderRecord => ({
  ...withoutRecordedSizes(order),
  lineItems: order.lineItems?.map(withoutRecordedSizes),
})

const isRecorded = (item: Sizes) => Object.keys(item).some(field => RECORDED_FIELDS.has(field))
const hasReason = ({ shortReasonCode }: OrderRecord | LineItemRecord) => Boolean(shortReasonCode?.id)

/** The server keeps why it was less at an earlier visit, of which it has no quantities any more. */
function withoutOldReasons(order: OrderRecord): OrderRecord {
  const { lineItems = [] } = order
  if (!(hasReason(order) || lineItems.some(hasReason)) || isRecorded(order) || lineItems.some(isRecorded)) {
    return order
  }
  const noReason = { shortReasonCode: undefined }
  return { ...order, ...noReason, lineItems: lineItems.map(item => ({ ...item, ...noReason })) }
}

function completeOrder(answered: OrderRecord, isStopClosed: boolean): OrderRecord {
  const order = withoutOldReasons(answered)
  if (!order.lineItems?.length) return isStopClosed ? clearActualSizes(order) : order
  /** It was counted as a whole: its line items may not say how much there was. */
  const isPartial = hasReason(order) && !isStopClosed && getFirstActualSize(order) > 0
  const isUndelivered = isStopClosed || (hasReason(order) && !isPartial)
  const lineItems: readonly LineItemRecord[] = isUndelivered
    ? order.lineItems.map(clearActualSizes)
    : order.lineItems
  const counted = isPartial && pickSizes(order, ['actualSize', 'actualPickupSize'])
  const totalPrice = sum(lineItems.map(item => item.totalPrice))
  return Object.assign(sumChildSizes(order, lineItems), counted, { lineItems, totalPrice })
}

function completeStop(stop: StopRecord): StopRecord {
  const isRedelivered = Boolean(stop.redelivered || stop.redeliveryStop?.id)
  // The server may send only what is asked for: the reason, but no flag.
  const isClosed = Boolean(stop.returned || stop.canceled || isRedelivered || isGivenUp(stop))
  if (!stop.orders?.length) return isClosed ? clearActualSizes(stop) : stop
  const orders = stop.orders.map(order => completeOrder(order, isClosed))
  return {
    ...sumChildSizes(stop, orders),
    // The second visit has the same orders, and what was done there counts.
    orders: isRedelivered ? orders.map(withoutRecorded) : orders,
  }
}

/** The server knows the quantities of line items only: orders, stops and the route get the sums of theirs. */
export function normalizeLoadedRoute(route: RouteRecord): RouteRecord {
  if (!route.stops?.length) return route
  const stops = route.stops.map(completeStop)
  return { ...sumChildSizes(route, stops), stops }
}
