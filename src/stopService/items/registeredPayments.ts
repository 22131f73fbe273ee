import { resetDataToChangePayments, setDataToShowMultiplePaymentMethodPage } from '../../route/actions'
import { changePaymentMethodToOrders, resetPaymentMethodToOrder } from '../../route/paymentMethod/actions'
import { findSame } from '../../route/paymentMethod/pageRows'
import type { Id } from '../../route/records'
import {
  getAmountRemainingAsEdited,
  getAmountRemainingOfSelectedStop,
  getAmountStillOpen,
  getCorrectedPayments,
  getDistribute,
  getIsPaidNow,
  type getOrderPaymentsByOrder,
  getOrderPaymentsOfTypeDebitFromSelectedStop,
  getPaymentsOfGoneOrders,
  getRegisteredPaymentsByStop,
  getSelectedStopId,
  hasSplitPayments,
  isDetails,
} from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { fixAmountsPopup, pushNavigation } from '../../ui/actions'

// What customers pay may change after the driver has registered how: then the payments have to fit it again.

/** Leads to where payments are registered: those of one order, or of all of the stop. */
export const openPayments = (orderId?: Id): Sendable => [
  resetDataToChangePayments(),
  setDataToShowMultiplePaymentMethodPage({ orderId }),
  pushNavigation('MultiplePaymentMethodsPage'),
]

/** Of a stop that is only partly paid, orders that aren't can still change. */
const isPaid = (state: RootState, orderIds: readonly Id[]): boolean =>
  hasSplitPayments(state) &&
  (getAmountRemainingOfSelectedStop(state) === 0 ||
    orderIds.some(id => id in getOrderPaymentsOfTypeDebitFromSelectedStop(state)))

/** The order can't cost what the edit says before the payments are changed too. */
export function mustPaymentsFollow(state: RootState, orderId: Id): boolean {
  const remaining = getAmountRemainingAsEdited(state)
  return isPaid(state, [orderId]) && ![0, getAmountStillOpen(state)].includes(remaining)
}

type PaidOrders = ReturnType<typeof getOrderPaymentsByOrder>['orders']
/** Takes the place of all that was registered for what is paid now. */
export const setPayments =
  (orders: PaidOrders) =>
  ({ state }: Now): Sendable => [
    Object.keys(getOrderPaymentsOfTypeDebitFromSelectedStop(state))
      .map(Number)
      .filter(getIsPaidNow(state))
      .map(resetPaymentMethodToOrder),
    changePaymentMethodToOrders(getSelectedStopId(state) ?? 0, orders),
  ]

/**
 * The orders cost something else now, or are gone. Either their payments go with them, or the customer still pays the same
 * way, as far as it fits. Then the driver is asked to look at it where it's another amount, or needs another check.
 */
const payAnew = (orderIds: readonly Id[], openBefore?: number): Sendable => [
  // What was typed before about payments, and not registered, was about other amounts.
  resetDataToChangePayments(),
  ({ state: before }) => [
    orderIds.map(resetPaymentMethodToOrder),
    ({ state }) => {
      const said = getRegisteredPaymentsByStop(before)
      const areSaid = (payments: typeof said) =>
        payments.every(payment => {
          const ofSameCheck = said.filter(({ documentKey }) => documentKey === payment.documentKey)
          return findSame(ofSameCheck, payment)
        })
      const remaining = getAmountRemainingOfSelectedStop(state)
      const open = getAmountStillOpen(before, openBefore ?? remaining)
      if (remaining === open && areSaid(getRegisteredPaymentsByStop(state))) return []
      const payments = getCorrectedPayments(before, open)
      return [
        setPayments(getDistribute(before)(payments).orders),
        payments.length === said.length && areSaid(payments) ? [] : fixAmountsPopup.showPopUp(),
      ]
    },
  ],
]

export const changeOrders =
  (orderIds: readonly Id[], change: Sendable) =>
  ({ state: before }: Now): Sendable => {
    const open = getAmountRemainingOfSelectedStop(before)
    return [
      change,
      ({ state }) =>
        isPaid(before, orderIds) && getAmountRemainingOfSelectedStop(state) !== open
          ? payAnew(orderIds, open)
          : [],
    ]
  }

/** The driver has deleted a sale, or the office has taken an order away. What was paid for it may stand with another one. */
export const payWithoutGone = ({ state }: Now): Sendable => {
  // The driver may have left meanwhile.
  if (isDetails(state)) return []
  const gone = Object.keys(getPaymentsOfGoneOrders(state)).map(Number)
  if (!hasSplitPayments(state)) return gone.map(resetPaymentMethodToOrder)
  return gone.length > 0 || getAmountRemainingOfSelectedStop(state) < 0 ? payAnew(gone) : []
}
