import { createSelector } from 'reselect'
import type { RootState } from '../../../store/state'
import { idsOf, pickByIds } from '../../../util/collections'
import { subtract } from '../../../util/decimal'
import { LINE_ITEM, ORDER } from '../../recordKinds'
import type { Order } from '../../records'
import { isShortDelivered } from '../../rules/deliveryOutcome'
import { type SummedChild, sumChildSizes } from '../../rules/sizeSums'
import { getFirstPlannedSlot } from '../../rules/sizes'
import { getActiveDetailLevel } from '../orders/detailLevel'
import { getActiveLineItems, getActiveOrders } from '../orders/pricedOrders'
import { getDoneStops } from '../stops/stopRows'
import { routeField } from '../tables/read'
import { getRawLineItems, getRawOrders } from '../tables/tables'
import { getActivePlannedLineItems } from './activeGoods'
import { createCheckedItems } from './checkedItems'

// What became of the goods by the end of the route. What is delivered again later isn't short.

const getFinallyDoneStops = createSelector([getDoneStops], stops =>
  stops.filter(({ redeliveryStop }) => !redeliveryStop),
)

/** The stop list asks for them at every start: no prices. Counted lines tell more than an order with its three slots. */
const getShortOrderIds = createSelector(
  [getFinallyDoneStops, getActiveDetailLevel, getRawOrders, getRawLineItems],
  (stops, detailLevel, orders, lineItems) => {
    const counted = detailLevel === LINE_ITEM ? lineItems : {}
    const isShort = (order: Order) => [order, ...pickByIds(counted, order.lineItems)].some(isShortDelivered)
    return new Set(idsOf(stops.flatMap(stop => pickByIds(orders, stop.orders)).filter(isShort)))
  },
)
export const getShortDeliveredStops = createSelector([getFinallyDoneStops, getShortOrderIds], (stops, ids) =>
  stops.filter(stop => isShortDelivered(stop) || stop.orders?.some(id => ids.has(id))),
)
export const getShortDeliveredOrders = createSelector([getActiveOrders, getShortOrderIds], (orders, ids) =>
  orders.filter(({ id }) => ids.has(id)),
)
export const getShortDeliveredLineItems = createSelector(
  [getShortDeliveredOrders, getActivePlannedLineItems],
  (orders, lineItems) => {
    const ids = new Set(orders.flatMap(({ lineItems = [] }) => lineItems))
    return lineItems.filter(item => ids.has(item.id) && isShortDelivered(item))
  },
)
export const getShortDeliveredStopsCount = (state: RootState): number => getShortDeliveredStops(state).length
export const getShortDeliveredOrdersCount = (state: RootState): number =>
  getShortDeliveredOrders(state).length
/** Something is left on the truck that can be sold. */
export const hasAvailableItems = (state: RootState): boolean =>
  getActiveDetailLevel(state) === LINE_ITEM && getShortOrderIds(state).size > 0

const without = <Item>(
  getAll: (state: RootState) => readonly Item[],
  getShort: (state: RootState) => readonly Item[],
) =>
  createSelector([getAll, getShort], (all, short) => {
    const excluded = new Set(short)
    return all.filter(item => !excluded.has(item))
  })
export const getFullyDeliveredStops = without(getDoneStops, getShortDeliveredStops)
export const getFullyDeliveredOrders = without(getActiveOrders, getShortDeliveredOrders)
const getFullyDeliveredLineItems = without(getActiveLineItems, getShortDeliveredLineItems)

/** The quantities of all together, in the first slot in which something was planned. */
const sumFirstSlot = (items: readonly SummedChild[]) => getFirstPlannedSlot(sumChildSizes({}, items))

export const getShortDeliveredLineItemsSize = createSelector([getShortDeliveredLineItems], lineItems => {
  const { plannedSize, actualSize } = sumFirstSlot(lineItems)
  return subtract(plannedSize, actualSize)
})
export const getFullyDeliveredSize = createSelector(
  [getActiveDetailLevel, getFullyDeliveredLineItems, getFullyDeliveredOrders, getFullyDeliveredStops],
  (detailLevel, lineItems, orders, stops): number => {
    if (detailLevel === LINE_ITEM) return sumFirstSlot(lineItems).actualSize
    return sumFirstSlot(detailLevel === ORDER ? orders : stops).actualSize
  },
)

export const deliveredProductsSelectors = createCheckedItems(routeField('deliveredProducts'), {
  getStops: getFullyDeliveredStops,
  getOrders: getFullyDeliveredOrders,
  getLineItems: getFullyDeliveredLineItems,
})

export const canceledProductsSelectors = createCheckedItems(routeField('canceledProducts'), {
  getStops: getShortDeliveredStops,
  getOrders: getShortDeliveredOrders,
  getLineItems: getShortDeliveredLineItems,
})
