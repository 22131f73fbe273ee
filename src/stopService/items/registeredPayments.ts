import { deliveryDetailActions, resetDataToChangePayments } from '../../route/actions'
import type { ItemCheckingRow } from '../../route/itemChecking/rows'
import { changePaymentMethodToOrders, resetPaymentMethodToOrder } from '../../route/paymentMethod/actions'
import { getPaymentMethodsChangedToOrder } from '../../route/paymentMethod/selectors'
import type { Id } from '../../route/records'
import { isStopPending } from '../../route/rules/stopStatus'
import {
  getAmountRemainingAsEdited,
  getAmountRemainingOfSelectedStop,
  getCorrectedPayments,
  getDistribute,
  type getOrderPaymentsByOrder,
  getOrderPaymentsOfTypeDebitFromSelectedStop,
  getPossiblePaymentMethodsByOrder,
  getRegisteredPaymentsByStop,
  getSelectedStopId,
  hasSplitPayments,
} from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { fixAmountsPopup, pushNavigation } from '../../ui/actions'
import { getSelectedStopsUnmerged } from '../selectors'

// What customers pay may change after the driver has registered how: then the payments have to fit it again.

/** Leads to where payments are registered: those of all orders of the stop, or of the one that the row is about. */
export const openPayments = (row?: ItemCheckingRow): Sendable => [
  resetDataToChangePayments(),
  row
    ? deliveryDetailActions.changeItemBeingEdited(row)
    : deliveryDetailActions.resetItemBeingEditedOrCanceled(),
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
  return isPaid(state, [orderId]) && ![0, getAmountRemainingOfSelectedStop(state)].includes(remaining)
}

type PaidOrders = ReturnType<typeof getOrderPaymentsByOrder>['orders']
/** Takes the place of all that was registered for the orders that are paid now. */
export const setPayments =
  (orders: PaidOrders) =>
  ({ state }: Now): Sendable => [
    getPossiblePaymentMethodsByOrder(state).map(({ id }) => resetPaymentMethodToOrder(id)),
    changePaymentMethodToOrders(getSelectedStopId(state) ?? 0, orders),
  ]

/** Nothing is registered but what the driver has said. Of a check that also paid for an order that is gone that isn't true. */
const isAsSaid = (before: RootState, after: RootState): boolean =>
  getRegisteredPaymentsByStop(after).every(({ paymentId, amount, documentKey }) =>
    getRegisteredPaymentsByStop(before).some(
      said => said.paymentId === paymentId && said.amount === amount && said.documentKey === documentKey,
    ),
  )

/** The customer still pays the same way, as far as it fits, and the driver is asked to look at it. */
function correct(state: RootState, open = getAmountRemainingOfSelectedStop(state), orderId?: Id): Sendable {
  const { orderPayments = [] } = getCorrectedPayments(state, open)
  const { orders } = getDistribute(state)(orderPayments)
  return [setPayments(orders), fixAmountsPopup.savePopUpData({ isVisible: true, orderId })]
}

/** Changes orders. What was typed before about payments, and not registered, was about other amounts. */
export const changeOrders =
  (orderIds: readonly Id[], change: Sendable) =>
  ({ state: before }: Now): Sendable => {
    const open = getAmountRemainingOfSelectedStop(before)
    const payAnew = ({ state }: Now): Sendable => [
      orderIds.map(resetPaymentMethodToOrder),
      ({ state: after }) =>
        getAmountRemainingOfSelectedStop(after) === open && isAsSaid(before, after)
          ? []
          : correct(state, open, orderIds[0]),
    ]
    return [
      change,
      ({ state }) =>
        isPaid(before, orderIds) && getAmountRemainingOfSelectedStop(state) !== open
          ? [deliveryDetailActions.resetItemBeingEditedOrCanceled(), resetDataToChangePayments(), payAnew]
          : [],
    ]
  }

/** An order is gone. What was paid for it goes to another one first: then the driver's amounts are whole when they're corrected. */
export const payAfterDeletion =
  (orderId: Id, stopId: Id) =>
  ({ state }: Now): Sendable => {
    // The answer may come when the driver has gone on to the next customer.
    const isHere = getSelectedStopsUnmerged(state).some(stop => stop.id === stopId && isStopPending(stop))
    if (!isHere) return []
    const changes = getPaymentMethodsChangedToOrder(state)
    const [heir] = Object.keys(getOrderPaymentsOfTypeDebitFromSelectedStop(state)).map(Number)
    if (!heir || !hasSplitPayments(state)) return resetPaymentMethodToOrder(orderId)
    const orderPayments = [heir, orderId].flatMap(id => changes[id]?.orderPayments ?? [])
    return [
      changePaymentMethodToOrders(getSelectedStopId(state) ?? 0, { [heir]: { id: heir, orderPayments } }),
      resetPaymentMethodToOrder(orderId),
      resetDataToChangePayments(),
      now => (getAmountRemainingOfSelectedStop(now.state) === 0 ? [] : correct(now.state)),
    ]
  }
