import { createSelector } from 'reselect'
import { getAllowMultiplePaymentMethods } from '../../../configuration/selectors'
import type { Id, OrderPaymentRecord } from '../../../server/records'
import type { RootState } from '../../../store/state'
import { sortByKey } from '../../../util/collections'
import { roundAmount, subtract, sum } from '../../../util/decimal'
import { findPaidWith, findSame } from '../../paymentMethod/pageRows'
import {
  assignPayments,
  distributePayments,
  getLimits,
  getPaymentsOfOrders,
  maxAmountPerPaymentMethod,
  possiblePaymentMethods,
  subtractPaid,
  sumPayments,
  toWholeCents,
} from '../../paymentMethod/rules'
import { getAllPaymentMethods } from '../../paymentMethod/selectors'
import { isDebit } from '../../rules/billingRules'
import { getSelectedStopLocation } from '../places/selectedLocation'
import { getDataToChangePaymentMethods, getNewPricesTemporaryState } from '../tables/stopFields'
import {
  getAmountRegisteredOfSelectedStop,
  getAmountRemainingOfSelectedStop,
  getCreditValueToOrder,
  getOrderPaymentsOfTypeDebitFromSelectedStop,
  getOrdersPaidWithMethods,
  getRegisteredPaymentsByStop,
  getSelectedStopDebitOrders,
  sumOrders,
} from './selectedStopPayments'

// The page on which the driver splits what the customer pays between payment methods.

const getOrderPaidAlone = (state: RootState): Id | undefined => getDataToChangePaymentMethods(state).orderId
/** Tells whether an order is paid now: it's all of the stop, or one alone. */
export const getIsPaidNow = createSelector(
  [getOrderPaidAlone],
  alone => (id: Id) => alone === undefined || id === alone,
)

/** With the totals that they will have once the edits are accepted that wait for their payments. */
const getOrdersAsEdited = createSelector(
  [getOrdersPaidWithMethods, getNewPricesTemporaryState],
  (orders, newPrices) =>
    orders.map(order => {
      const { newOrderTotalPrice } = newPrices[order.id] ?? {}
      return newOrderTotalPrice === undefined ? order : { ...order, totalPrice: newOrderTotalPrice }
    }),
)
const getAmountToPayAsEdited = createSelector([getOrdersAsEdited], sumOrders)
export const getAmountRemainingAsEdited = (state: RootState): number =>
  roundAmount(subtract(getAmountToPayAsEdited(state), getAmountRegisteredOfSelectedStop(state)))

/** Of the orders that no payment was registered for. */
const getAmountOfUnpaidOrders = createSelector(
  [getSelectedStopDebitOrders, getOrderPaymentsOfTypeDebitFromSelectedStop],
  (orders, changes) => sumOrders(orders.filter(({ id }) => !(id in changes))),
)
/**
 * What stays open when the orders change. Who can't pay all gives goods back: they're taken off what is open of the orders
 * that were paid, and only then off the payments.
 */
export const getAmountStillOpen = (
  state: RootState,
  openBefore = getAmountRemainingOfSelectedStop(state),
): number =>
  Math.max(
    0,
    Math.min(openBefore, Math.max(getAmountOfUnpaidOrders(state), getAmountRemainingAsEdited(state))),
  )

const getOrdersToPay = createSelector([getOrdersAsEdited, getIsPaidNow], (orders, isPaidNow) =>
  toWholeCents(orders.filter(isDebit)).filter(({ id }) => isPaidNow(id)),
)

/** While one order is paid, the others of the stop stay as they were registered. */
const getPaymentsOfOthers = createSelector(
  [getOrderPaymentsOfTypeDebitFromSelectedStop, getIsPaidNow],
  (changes, isPaidNow) =>
    Object.entries(changes).flatMap(([id, { orderPayments }]) =>
      isPaidNow(Number(id)) ? [] : orderPayments,
    ),
)
/** What was sold, and isn't paid with a method yet, would count beside a payment of another order that covers it. */
const getSoldBeside = createSelector(
  [getOrdersAsEdited, getOrderPaymentsOfTypeDebitFromSelectedStop, getIsPaidNow],
  (orders, changes, isPaidNow) =>
    sum(
      orders
        .filter(order => isDebit(order) && order.newOrder && !order.paymentMethod)
        .filter(({ id }) => !isPaidNow(id) && !(id in changes))
        .map(({ totalPrice }) => totalPrice),
    ),
)
export const getTotalAmountOfOrders = createSelector(
  [getOrdersToPay, getAmountToPayAsEdited, getPaymentsOfOthers, getSoldBeside],
  (ordersToPay, amount, ofOthers, soldBeside) => {
    const left = subtract(subtract(amount, soldBeside), sumPayments(ofOthers))
    return Math.max(0, roundAmount(Math.min(left, sum(ordersToPay.map(({ totalPrice }) => totalPrice)))))
  },
)
/** What the office allows holds for all that is paid at the stop. */
const getOpenLimits = createSelector(
  [getSelectedStopLocation, getAmountToPayAsEdited, getPaymentsOfOthers],
  (location, amountToPay, ofOthers) => subtractPaid(getLimits(location, amountToPay), ofOthers),
)

const getPossiblePaymentMethodsByOrder = createSelector(
  [getOrdersToPay, getAllPaymentMethods, getOpenLimits],
  possiblePaymentMethods,
)
export const getMaxValuesToPaymentMethodsByOrder = createSelector(
  [getPossiblePaymentMethodsByOrder, getOpenLimits],
  maxAmountPerPaymentMethod,
)

/**
 * What follows from the orders alone. Where amounts can't be typed, nobody could pay a rest: limits cut nothing, and an
 * order without a method gets the first one that it may have.
 */
const getPaymentsFromOrders = createSelector(
  [
    getOrdersToPay,
    getPossiblePaymentMethodsByOrder,
    getAllPaymentMethods,
    getTotalAmountOfOrders,
    getCreditValueToOrder,
    getMaxValuesToPaymentMethodsByOrder,
    getAllowMultiplePaymentMethods,
  ],
  (orders, possibleMethods, methods, totalAmount, credits, limits, allowsSplit) =>
    getPaymentsOfOrders(
      allowsSplit
        ? orders
        : possibleMethods.map(order => ({ ...order, paymentMethod: order.possiblePaymentMethods[0] })),
      methods,
      { totalAmount, credits, limits: allowsSplit ? limits : {} },
    ),
)
/** The amount goes to the payments in turn. The last one takes the difference. */
function followAmount(
  amountToPay: number,
  registered: readonly OrderPaymentRecord[],
  inTurn: readonly OrderPaymentRecord[],
): readonly OrderPaymentRecord[] {
  let open = amountToPay
  const amounts = new Map<OrderPaymentRecord, number>()
  for (const payment of inTurn) {
    const amount = payment === inTurn.at(-1) ? open : Math.min(open, payment.amount ?? 0)
    amounts.set(payment, amount)
    open = subtract(open, amount)
  }
  return registered
    .filter(payment => amounts.get(payment))
    .map((payment, index) => ({
      // A check is for one amount.
      ...(amounts.get(payment) === payment.amount ? payment : { paymentMethod: payment.paymentMethod }),
      sequence: index + 1,
      amount: amounts.get(payment),
    }))
}

/**
 * The driver has said how the customer pays, and that stays as far as it can; else all follows from the orders. A check
 * stays the same as long as it's for the same amount.
 */
export const getCorrectedPayments = createSelector(
  [
    getTotalAmountOfOrders,
    getPaymentsFromOrders,
    getRegisteredPaymentsByStop,
    getPossiblePaymentMethodsByOrder,
    getMaxValuesToPaymentMethodsByOrder,
    getAllowMultiplePaymentMethods,
    getAmountStillOpen,
  ],
  (totalAmount, fromOrders, registered, orders, limits, allowsSplit, open): readonly OrderPaymentRecord[] => {
    const isPossible = (payments: readonly OrderPaymentRecord[]) =>
      payments.every(({ amount = 0, paymentMethod }) => amount <= (limits[paymentMethod?.id ?? ''] ?? 0)) &&
      distributePayments(payments, orders).isAmountValid
    // A check is written, so it stays first, then what the orders would have anyway. A method at its limit leaves the
    // difference to another one.
    const inTurn = sortByKey(registered, payment =>
      payment.documentKey ? 0 : findSame(fromOrders, payment) ? 1 : 2,
    )
    // What none of them can take is paid with a method that an order has.
    const others = fromOrders.filter(({ paymentMethod }) => !findPaidWith(registered, paymentMethod?.id ?? 0))
    const lasts = registered.length > 0 ? [...inTurn.toReversed(), ...others] : []
    const ways = lasts.map(last => {
      const before = inTurn.filter(payment => payment !== last)
      return followAmount(subtract(totalAmount, open), [...registered, ...others], [...before, last])
    })
    const isAllPaid = sumPayments(registered) === totalAmount
    return (
      (allowsSplit ? ways.find(isPossible) : isAllPaid && registered) ||
      fromOrders.map(payment => ({ ...findSame(registered, payment), ...payment }))
    )
  },
)

/** What the driver has typed on the page. Only an order for which nothing is registered yet is paid alone. */
export const getOrderPayments = (state: RootState): readonly OrderPaymentRecord[] =>
  getDataToChangePaymentMethods(state).orderPayments ??
  (getOrderPaidAlone(state) ? getPaymentsFromOrders(state) : getCorrectedPayments(state))
export const getAmountRemaining = (state: RootState): number =>
  roundAmount(subtract(getTotalAmountOfOrders(state), sumPayments(getOrderPayments(state))))

/** Spreads payments over the orders. */
export const getDistribute = createSelector(
  [getPossiblePaymentMethodsByOrder, getAllowMultiplePaymentMethods],
  (possibleMethods, allowsSplit) => (payments: readonly OrderPaymentRecord[]) =>
    (allowsSplit ? distributePayments : assignPayments)(payments, possibleMethods),
)
export const getOrderPaymentsByOrder = createSelector(
  [getDistribute, getOrderPayments],
  (distribute, payments) => distribute(payments),
)
/**
 * Finds how much of a payment can be paid with a method: no more than its limit, and no more than the orders cost that
 * may be paid so, beside the other payments. What was sold and can't be paid so needs a payment of its own: without one it
 * would count beside these.
 */
export const getPayablePart = createSelector(
  [
    getDistribute,
    getOrderPayments,
    getTotalAmountOfOrders,
    getMaxValuesToPaymentMethodsByOrder,
    getPossiblePaymentMethodsByOrder,
  ],
  (distribute, payments, totalAmount, limits, possibleMethods) =>
    ({ sequence, amount = 0 }: OrderPaymentRecord, methodId: Id): number => {
      const others = payments.filter(other => other.sequence !== sequence)
      const paid = sumPayments(others)
      const limit = subtractPaid(limits, others)[methodId] ?? 0
      const paidBeside = distribute(others).orders
      const openSales = possibleMethods
        .filter(({ isPaidFirst, possiblePaymentMethods: ids }) => isPaidFirst && !ids.includes(methodId))
        .map(({ id, totalPrice }) => subtract(totalPrice, paidBeside[id]?.totalPaid))
      const atMost = Math.min(amount, limit, subtract(totalAmount, sum([paid, ...openSales])))
      const { orders } = distribute([...others, { amount: atMost, paymentMethod: { id: methodId } }])
      return Math.max(0, subtract(sum(Object.values(orders).map(({ totalPaid }) => totalPaid)), paid))
    },
)

/**
 * Finds the methods that a payment may be changed to, or that can be added: those that no other payment has, and that
 * can take something. Where amounts can't be typed, it's those that can take all of it, also together with another one.
 */
export const getRelatedPaymentMethods = createSelector(
  [
    getPossiblePaymentMethodsByOrder,
    getOrderPayments,
    getAllPaymentMethods,
    getPayablePart,
    getAllowMultiplePaymentMethods,
  ],
  (orders, payments, methods, getPart, allowsSplit) => (payment: OrderPaymentRecord) => {
    const isOffered = (id: Id) =>
      allowsSplit
        ? !findPaidWith(payments, id) && getPart({ ...payment, amount: Number.POSITIVE_INFINITY }, id) > 0
        : id !== payment.paymentMethod?.id && getPart(payment, id) === payment.amount
    return [...new Set(orders.flatMap(({ possiblePaymentMethods }) => possiblePaymentMethods))]
      .filter(isOffered)
      .map(id => ({ label: methods[id]?.description, value: id }))
  },
)
