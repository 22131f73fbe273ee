import {
  deliveryDetailActions,
  resetDataToChangePayments,
  setDataToShowMultiplePaymentMethodPage,
} from '../../route/actions'
import type { ItemCheckingRow } from '../../route/itemChecking/rows'
import { resetPaymentMethodToOrder } from '../../route/paymentMethod/actions'
import type { Id } from '../../route/records'
import {
  getAmountRemainingAsEdited,
  getAmountRemainingOfSelectedStop,
  getCorrectedPayments,
  getOrderPaymentsOfTypeDebitFromSelectedStop,
  hasSplitPayments,
  isPaidAs,
} from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { fixAmountsPopup, pushNavigation } from '../../ui/actions'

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

/** A check that pays other orders too is void as a whole. */
export const voidPayments =
  (orderIds: readonly Id[]) =>
  ({ state }: Now): Sendable => {
    const changes = getOrderPaymentsOfTypeDebitFromSelectedStop(state)
    const getDocuments = (id: Id) =>
      changes[id]?.orderPayments.flatMap(({ documentKey }) => documentKey || []) ?? []
    const documents = orderIds.flatMap(getDocuments)
    const paidTogether = Object.keys(changes)
      .map(Number)
      .filter(id => getDocuments(id).some(document => documents.includes(document)))
    return [...new Set([...orderIds, ...paidTogether])].map(resetPaymentMethodToOrder)
  }

const askForPayments = (orderId?: Id) => fixAmountsPopup.savePopUpData({ isVisible: true, orderId })

/** Proposes the payments that were registered, as far as they fit. What is left may be just them. */
const payAnew =
  (orderIds: readonly Id[], openBefore: number) =>
  ({ state: before }: Now): Sendable => {
    const proposed = getCorrectedPayments(before, openBefore)
    return [
      voidPayments(orderIds),
      ({ state }) =>
        isPaidAs(state, proposed)
          ? []
          : [setDataToShowMultiplePaymentMethodPage(proposed), askForPayments(orderIds[0])],
    ]
  }

/**
 * Changes orders. Where they no longer cost what was paid, their payments are void, and the driver is asked for new ones.
 * What was typed before, and not registered, was about other amounts.
 */
export const changeOrders =
  (orderIds: readonly Id[], change: Sendable) =>
  ({ state: before }: Now): Sendable => {
    const openBefore = getAmountRemainingOfSelectedStop(before)
    return [
      change,
      ({ state }) =>
        isPaid(before, orderIds) && getAmountRemainingOfSelectedStop(state) !== openBefore
          ? [
              deliveryDetailActions.resetItemBeingEditedOrCanceled(),
              resetDataToChangePayments(),
              payAnew(orderIds, openBefore),
            ]
          : [],
    ]
  }

/** An order is gone for which the customer had to pay. */
export const askAfterDeletion = ({ state }: Now): Sendable =>
  hasSplitPayments(state) && getAmountRemainingOfSelectedStop(state) !== 0
    ? [resetDataToChangePayments(), askForPayments()]
    : []
