import { pickByIds } from '../../util/collections'
import { getRowId } from '../itemChecking/itemStatus'
import { LINE_ITEM, ORDER } from '../recordKinds'
import type { Id, LineItem, Order, RouteTables, Sizes, Table } from '../records'
import { sumActuals } from '../rules/sizeSums'
import { getFirstActualSize } from '../rules/sizes'
import type { StopState } from '../stop/state'
import { patchAll } from './merge'
import { isBegun, isFinished } from './phoneWork'
import { asPlanned, forgetNewPrices, getIdsAtStops } from './quantitiesAtStops'
import type { RouteEntitiesState } from './state'

const hasSizes = (record: Sizes, sizes: Sizes): boolean =>
  Object.entries(sizes).every(([field, size]) => (record[field as keyof Sizes] ?? 0) === size)

/** Those that were to go as planned, by a plan that has changed, and what has come to it. */
function findOutdated<Item extends Sizes>(table: Table<Item>, before: Table<Item>, ids: readonly Id[]) {
  return ids.filter(id => {
    const [record, old] = [table[id], before[id]]
    if (!record) return false
    if (!old) return getFirstActualSize(record) === 0
    if (getFirstActualSize(old) === 0) return false
    return hasSizes(record, asPlanned(old)) && !hasSizes(record, asPlanned(record))
  })
}

/**
 * At an open stop all that nobody has counted goes as planned, at the planned price: both follow a plan that the office
 * has changed. What was delivered already stays.
 */
export function followPlan(
  state: RouteEntitiesState,
  before: RouteTables,
  { deliveredItemsByStopId, deliveryDetail }: Pick<StopState, 'deliveredItemsByStopId' | 'deliveryDetail'>,
): RouteEntitiesState {
  const { entities } = state
  const wentByPlan = (id: Id) => !deliveredItemsByStopId[id] && getFirstActualSize(before.stops[id] ?? {}) > 0
  const open = Object.values(entities.stops)
    .filter(stop => isBegun(stop) && !isFinished(stop) && wentByPlan(stop.id))
    .map(({ id }) => id)
  const ids = getIdsAtStops(entities, open)
  const stops = findOutdated(entities.stops, before.stops, open)
  const orders = findOutdated(entities.orders, before.orders, ids.orders)
  const lineItems = findOutdated(entities.lineItems, before.lineItems, ids.lineItems)
  if (stops.length + orders.length + lineItems.length === 0) return state

  const ordersOf = (items: readonly Id[]) => items.flatMap(id => entities.lineItems[id]?.orderId ?? [])
  const summed = ordersOf(lineItems)
  const newLineItems = patchAll(entities.lineItems, lineItems, asPlanned)
  const newOrders = patchAll(patchAll(entities.orders, orders, asPlanned), summed, order =>
    sumActuals(pickByIds<LineItem>(newLineItems, order.lineItems), order),
  )
  const summedStops = open.filter(id => entities.stops[id]?.orders?.some(order => summed.includes(order)))
  const newStops = patchAll(patchAll(entities.stops, stops, asPlanned), summedStops, stop =>
    sumActuals(pickByIds<Order>(newOrders, stop.orders), stop),
  )

  const isUncounted = (kind: string) => (id: Id) =>
    [undefined, true].some(check => check === deliveryDetail.currentValidations[getRowId(kind, id)])
  const repriced = lineItems.filter(isUncounted(LINE_ITEM))
  return {
    ...forgetNewPrices(state, {
      orders: [...orders, ...ordersOf(repriced)].filter(isUncounted(ORDER)),
      lineItems: repriced,
    }),
    entities: { ...entities, stops: newStops, orders: newOrders, lineItems: newLineItems },
  }
}
