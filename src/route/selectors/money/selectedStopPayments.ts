import { createSelector } from 'reselect'
import type { RootState } from '../../../store/state'
import { groupBy, sortByKey } from '../../../util/collections'
import { roundAmount, subtract, sum } from '../../../util/decimal'
import type { OrderPaymentsChange, PaymentMethod } from '../../paymentMethod/reducer'
import {
  getLimits,
  maxAmountPerPaymentMethod,
  mergePayments,
  possiblePaymentMethods,
  subtractPaid,
  sumPayments,
} from '../../paymentMethod/rules'
import {
  getAllPaymentMethods,
  getPaymentMethodsChangedToOrder,
  getSplitPayments,
} from '../../paymentMethod/selectors'
import type { Table } from '../../records'
import { applyConsolidationSign, CONSOLIDATION_TYPE, isDebit } from '../../rules/billingRules'
import { isStopPending } from '../../rules/stopStatus'
import { sumResale } from '../goods/activeGoods'
import { pickDeliveredOrPickedUp } from '../goods/deliveredLineItems'
import { getActiveDetailLevel } from '../orders/detailLevel'
import { getSelectedStopLineItems, getSelectedStopOrders } from '../orders/pricedOrders'
import type { PricedOrder } from '../orders/priceStop'
import { getSelectedStopLocation } from '../places/selectedLocation'
import { getSelectedStop, getSelectedStopId, isDetails } from '../stops/selectedStop'
import { getCurrentPaymentMethodId } from '../tables/tables'
import { pickPayingOrders } from './paymentSummary'
import { calculatePaymentMethodAmountFromOrders } from './paymentTotals'

/** As it's planned until the driver arrives; from then on, what changes hands. */
const getChargedLineItems = createSelector(
  [getSelectedStopLineItems, (state: RootState) => isDetails(state) && isStopPending(getSelectedStop(state))],
  (lineItems, isPlan) => (isPlan ? lineItems : pickDeliveredOrPickedUp(lineItems)),
)
export const getSelectedStopPaymentMethods = createSelector(
  [getSelectedStopOrders, getChargedLineItems, getAllPaymentMethods, getSplitPayments, getActiveDetailLevel],
  (orders, lineItems, paymentMethods, paymentChanges, detailLevel) =>
    calculatePaymentMethodAmountFromOrders([pickPayingOrders(orders, paymentChanges)], {
      lineItems,
      paymentMethods,
      paymentChanges,
      detailLevel,
    }),
)
export const getSelectedStopNewLineItemsTotalPrice = createSelector([getSelectedStopOrders], sumResale)

/** What a customer has to pay for the orders, less what they get back. */
export const sumOrders = (orders: readonly PricedOrder[]): number =>
  roundAmount(
    sum(
      orders.map(({ totalPrice, consolidationType }) =>
        applyConsolidationSign(totalPrice, consolidationType),
      ),
    ),
  )
export const getTotalAmountOfSelectedStop = createSelector([getSelectedStopOrders], sumOrders)
/** What the customer gets back, by payment method. */
export const getCreditValueToOrder = createSelector([getSelectedStopOrders], (orders): Table<number> => {
  const credits = orders.filter(({ consolidationType }) => consolidationType === CONSOLIDATION_TYPE.CREDIT)
  return Object.fromEntries(
    [...groupBy(credits, ({ paymentMethod }) => paymentMethod)].flatMap(([method, group]) =>
      method ? [[method, sum(group.map(({ totalPrice }) => totalPrice))]] : [],
    ),
  )
})
export const getSelectedStopDebitOrders = createSelector([getSelectedStopOrders], orders =>
  orders.filter(isDebit),
)

const getSelectedLocationPaymentMethods = createSelector(
  [getSelectedStopLocation, getTotalAmountOfSelectedStop],
  getLimits,
)
/** With which the customer may pay: with any, unless the office listed some. */
export const getPaymentMethodBySelectedLocation = createSelector(
  [getAllPaymentMethods, getSelectedLocationPaymentMethods],
  (methods, accepted) => {
    const all = Object.values(methods)
    return Object.keys(accepted).length > 0 ? all.filter(({ id }) => id in accepted) : all
  },
)
const NO_METHOD: Partial<PaymentMethod> = {}
/** The one that's chosen for a new order. */
export const getCurrentPaymentMethod = (state: RootState): Partial<PaymentMethod> =>
  getPaymentMethodBySelectedLocation(state).find(({ id }) => id === getCurrentPaymentMethodId(state)) ??
  NO_METHOD

/**
 * Without a method an order can only be paid with one where the office lists some for the customer. What was taken back
 * without one counts where what was planned is paid: else it's settled with the office, also when something is sold.
 */
export const getOrdersPaidWithMethods = createSelector(
  [getSelectedStopOrders, getSelectedStopLocation],
  (orders, { locationPaymentMethods = [] }) => {
    const hasMethod = ({ paymentMethod }: PricedOrder) => paymentMethod || locationPaymentMethods.length > 0
    const isPaying = orders.some(order => isDebit(order) && !order.newOrder && hasMethod(order))
    return orders.filter(order =>
      isDebit(order) ? hasMethod(order) : order.paymentMethod || (isPaying && !order.newOrder),
    )
  },
)
export const getAmountToPayOfSelectedStop = createSelector([getOrdersPaidWithMethods], sumOrders)
/** What was sold on the road, and isn't part of it. */
export const getResaleBesidePayments = createSelector(
  [getSelectedStopOrders, getOrdersPaidWithMethods],
  (orders, paid) => sumResale(orders.filter(order => !paid.includes(order))),
)

/** They were paid at the stop, and then the driver deleted them, or the office took them away. */
export const getPaymentsOfGoneOrders = createSelector(
  [getPaymentMethodsChangedToOrder, getSelectedStopOrders, getSelectedStopId],
  (changes, orders, stopId) =>
    Object.fromEntries(
      Object.entries(changes).filter(
        ([id, change]) => change.stopId === stopId && !orders.some(order => order.id === Number(id)),
      ),
    ),
)
/** How the driver has the stop's orders paid, by order. The stop may have got another id since. */
export const getOrderPaymentsOfTypeDebitFromSelectedStop = createSelector(
  [getPaymentMethodsChangedToOrder, getSelectedStopDebitOrders, getPaymentsOfGoneOrders],
  (changes, orders, ofGone): Table<OrderPaymentsChange> => ({
    ...Object.fromEntries(orders.flatMap(({ id }) => (changes[id] ? [[id, changes[id]]] : []))),
    ...ofGone,
  }),
)
/** Their amounts have to be what the customer pays. */
export const hasSplitPayments = (state: RootState): boolean =>
  Object.keys(getOrderPaymentsOfTypeDebitFromSelectedStop(state)).some(id => id in getSplitPayments(state))
/** In the order in which the driver has typed them. */
const getDebitPayments = createSelector([getOrderPaymentsOfTypeDebitFromSelectedStop], changes =>
  sortByKey(
    Object.values(changes).flatMap(({ orderPayments }) => orderPayments),
    ({ sequence = 0 }) => sequence,
  ),
)
export const getAmountRegisteredOfSelectedStop = createSelector([getDebitPayments], sumPayments)
export const getAmountRemainingOfSelectedStop = (state: RootState): number =>
  roundAmount(subtract(getAmountToPayOfSelectedStop(state), getAmountRegisteredOfSelectedStop(state)))
/** The driver's own words again: the payments of all orders, one for each method, or for each check. */
export const getRegisteredPaymentsByStop = createSelector(
  [getDebitPayments, getAllPaymentMethods],
  mergePayments,
)
/** By method: what the customer may still pay with it. */
export const getAmountsEnabled = createSelector(
  [getSelectedStopDebitOrders, getAllPaymentMethods, getSelectedLocationPaymentMethods, getDebitPayments],
  (orders, methods, accepted, payments) => {
    const possible = possiblePaymentMethods(orders, methods, accepted)
    return subtractPaid(maxAmountPerPaymentMethod(possible, accepted), payments)
  },
)
