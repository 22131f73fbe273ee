import { createSelector } from 'reselect'
import type { RootState } from '../../../store/state'
import { sum } from '../../../util/decimal'
import { getRowId, isRefusal } from '../../itemChecking/itemStatus'
import { LINE_ITEM, ORDER, STOP } from '../../recordKinds'
import type { Id, Table } from '../../records'
import { applyConsolidationSign } from '../../rules/billingRules'
import { hasReason } from '../../rules/reasonCodes'
import { getFirstActualSize, isUnplanned } from '../../rules/sizes'
import { isStopInProgress, isStopPending } from '../../rules/stopStatus'
import { getActiveLineItems, getActiveOrders, pricesOf } from '../orders/pricedOrders'
import type { PricedLineItem, PricedOrder } from '../orders/priceStop'
import { getTermsOfActiveStops } from '../orders/stopTerms'
import { getActiveStops } from '../stops/stopRows'
import { getActiveTransportIds, isOnActive } from '../stops/transports'
import { getAllAdditionalMaterials, getAllHolderMaterials, getAllManifests } from '../tables/goods'
import { getNotLoadedSkus, getRawOrders } from '../tables/tables'

// What of the goods belongs to the driver's work.

const active = <Item>(
  getItems: (state: RootState) => Table<Item>,
  getTransport: (item: Item) => Id | undefined,
) =>
  createSelector([getItems, getActiveTransportIds], (items, transportIds): readonly Item[] =>
    Object.values(items).filter(item => isOnActive(transportIds, getTransport(item))),
  )
export const getActiveManifests = active(getAllManifests, ({ transport }) => transport?.id)
export const getActiveHolderMaterials = active(getAllHolderMaterials, ({ transport }) => transport?.id)
export const getActiveAdditionalMaterials = active(getAllAdditionalMaterials, ({ transport }) => transport)
/** What the warehouse hasn't loaded of it. */
export const getActiveNotLoadedSkus = active(getNotLoadedSkus, ({ transport }) => transport)

/** The prices of all other stops can wait. */
const getPricesOfServedStops = pricesOf(
  createSelector([getTermsOfActiveStops, getActiveStops, getRawOrders], (terms, stops, orders) => {
    const open = new Set(
      stops.filter(stop => isStopPending(stop) && !isStopInProgress(stop)).map(({ id }) => id),
    )
    return terms.filter(
      ({ id, orderIds }) => !open.has(id) || orderIds.some(order => orders[order]?.newOrder),
    )
  }),
)
/**
 * What says how much is left over on the truck. What was sold to a customer before the arrival is promised, and counts
 * too. At an open stop planned goods are for its customer, until they're counted or refused.
 */
export const getLineItemsFromStopsDeliveredOrInProgress = createSelector(
  [
    getPricesOfServedStops,
    getActiveStops,
    ({ route }: RootState) => route.stop.deliveryDetail.currentValidations,
  ],
  (served, stops, checks): readonly PricedLineItem[] => {
    const stopsById = new Map(stops.map(stop => [stop.id, stop]))
    const isRefused = (item: PricedLineItem, { id, stopId = 0 }: PricedOrder) =>
      hasReason(item.shortReasonCode) ||
      [getRowId(LINE_ITEM, item.id), getRowId(ORDER, id), getRowId(STOP, stopId)].some(rowId =>
        isRefusal(checks[rowId]),
      )
    const isDecided = (item: PricedLineItem, order: PricedOrder) => {
      const stop = stopsById.get(order.stopId ?? 0)
      if (!isStopPending(stop)) return true
      if (!isStopInProgress(stop)) return order.newOrder && !order.orderClass?.pickup
      return item.isNew || getFirstActualSize(item) > 0 || isRefused(item, order)
    }
    return served.flatMap(({ orders, lineItems }) =>
      orders.flatMap(order => lineItems.filter(item => item.orderId === order.id && isDecided(item, order))),
    )
  },
)

export const getSelfBillingOrders = createSelector([getActiveOrders], orders =>
  orders.filter(({ isFromSelfBilling }) => isFromSelfBilling),
)
export const getSelfBillingLineItems = createSelector([getActiveLineItems], lineItems =>
  lineItems.filter(({ isFromSelfBilling }) => isFromSelfBilling),
)
export const getActivePlannedLineItems = createSelector([getActiveLineItems], lineItems =>
  lineItems.filter(({ isNew }) => !isNew),
)

/**
 * By the driver, or by another app without a plan: what that takes back is taken off the other payments. At a stop that was
 * given up it isn't sold after all.
 */
const isSoldOnTheRoad = (order: PricedOrder) =>
  order.newOrder ? getFirstActualSize(order) > 0 : isUnplanned(order) && getFirstActualSize(order, true) > 0

/** What was sold on the road and isn't paid with a method. */
export const sumResale = (orders: readonly PricedOrder[]): number =>
  sum(
    orders
      .filter(order => !order.isFromSelfBilling && !order.paymentMethod && isSoldOnTheRoad(order))
      .map(({ totalPrice, consolidationType }) => applyConsolidationSign(totalPrice, consolidationType)),
  )
export const getActiveNewLineItemsTotalPrice = createSelector([getActiveOrders], sumResale)
export const getActiveSelfBillingLineItemsTotalPrice = createSelector([getSelfBillingLineItems], lineItems =>
  sum(lineItems.map(({ totalPrice }) => totalPrice)),
)
