import { createSelector, createStructuredSelector } from 'reselect'
import { getAllowMultiplePaymentMethods } from '../../../configuration/selectors'
import { deriveEach } from '../../../store/deriveEach'
import type { RootState } from '../../../store/state'
import { groupBy, pickByIds } from '../../../util/collections'
import { getAllPaymentMethods, getPaymentMethodsChangedToOrder } from '../../paymentMethod/selectors'
import type { Id, LineItem, Order } from '../../records'
import { getSelectedStop } from '../stops/selectedStop'
import { getSkusWithPrice } from '../tables/goods'
import { getAllLocations } from '../tables/places'
import { getResolveUnits } from '../tables/resolveUnits'
import {
  getAllSkusPrices,
  getLineItemCalculatedPrices,
  getOrderCalculatedPrices,
  getRawLineItems,
  getRawOrderClassList,
  getRawOrders,
  getRawStops,
} from '../tables/tables'
import { getOrderBillingAppliedRules } from './appliedBillingRules'
import { getActiveDetailLevel } from './detailLevel'
import {
  type PriceBasis,
  type PricedLineItem,
  type PricedOrder,
  type PricedStopParts,
  priceStop,
} from './priceStop'
import { getTermsOfActiveStops, type StopTerms } from './stopTerms'

const getPriceBasis: (state: RootState) => PriceBasis = createStructuredSelector({
  billingAppliedRules: getOrderBillingAppliedRules,
  paymentMethods: getAllPaymentMethods,
  orderClasses: getRawOrderClassList,
  skus: getSkusWithPrice,
  skusPrices: getAllSkusPrices,
  resolveUnits: getResolveUnits,
  allowsSplit: getAllowMultiplePaymentMethods,
  detailLevel: getActiveDetailLevel,
})

/** When one stop is served, the prices of the others stay the very records that they were. */
export const pricesOf = (getStops: (state: RootState) => readonly StopTerms[]) =>
  deriveEach({
    items: getStops,
    inputs: [
      getRawOrders,
      getRawLineItems,
      getOrderCalculatedPrices,
      getLineItemCalculatedPrices,
      getPaymentMethodsChangedToOrder,
      getAllLocations,
      getPriceBasis,
    ],
    partsOf: (
      { orderIds, locationId, ...terms },
      allOrders,
      allLineItems,
      orderPrices,
      lineItemPrices,
      paymentChanges,
      locations,
      basis,
    ): PricedStopParts => {
      const orders = pickByIds<Order>(allOrders, orderIds)
      const lineItems = orders.flatMap(order => pickByIds<LineItem>(allLineItems, order.lineItems))
      return {
        ...terms,
        location: locations[locationId ?? ''],
        orders,
        lineItems,
        newOrderPrices: orders.map(({ id }) => orderPrices[id]),
        newLineItemPrices: lineItems.map(({ id }) => lineItemPrices[id]),
        paymentChanges: orders.map(({ id }) => paymentChanges[id]),
        basis,
      }
    },
    make: priceStop,
  })

const getPricedStops = pricesOf(getTermsOfActiveStops)
/** The orders of all active stops: for what is asked of the route as a whole. */
export const getActiveOrders = createSelector([getPricedStops], (stops): readonly PricedOrder[] =>
  stops.flatMap(({ orders }) => orders),
)
export const getActiveLineItems = createSelector([getPricedStops], (stops): readonly PricedLineItem[] =>
  stops.flatMap(({ lineItems }) => lineItems),
)
export const getActiveOrdersByTransports = createSelector([getActiveOrders], orders =>
  groupBy(orders, ({ transport }) => transport),
)
/** Several loads for one customer are several stops, but they were left together, and paid together. */
export const getActiveOrdersByVisit = createSelector([getActiveOrders, getRawStops], (orders, stops) =>
  groupBy(orders, ({ stopId = 0 }) => {
    const { location, actualDeparture } = stops[stopId] ?? {}
    return actualDeparture ? `${location} ${actualDeparture}` : stopId
  }),
)

const NO_ORDERS: readonly Id[] = []
const getSelectedOrderIds = (state: RootState): readonly Id[] => getSelectedStop(state).orders ?? NO_ORDERS
/** Those of the selected stop alone, so that its page needn't wait for all others. */
const getPricesOfSelectedStop = pricesOf(
  createSelector([getTermsOfActiveStops, getSelectedOrderIds], (stops, selectedIds) =>
    stops.filter(({ orderIds }) => orderIds.some(id => selectedIds.includes(id))),
  ),
)
export const getSelectedStopOrders = createSelector(
  [getPricesOfSelectedStop, getSelectedOrderIds],
  (stops, selectedIds): readonly PricedOrder[] =>
    stops.flatMap(({ orders }) => orders.filter(({ id }) => selectedIds.includes(id))),
)
export const getSelectedStopLineItems = createSelector(
  [getPricesOfSelectedStop, getSelectedOrderIds],
  (stops, selectedIds): readonly PricedLineItem[] =>
    stops.flatMap(({ lineItems }) => lineItems.filter(({ orderId = 0 }) => selectedIds.includes(orderId))),
)
/** That came with a promotion. */
export const getSelectedStopPromotionalLineItems = createSelector([getSelectedStopLineItems], lineItems =>
  lineItems.filter(({ bonusKey }) => bonusKey),
)
