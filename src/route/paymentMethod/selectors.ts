import { createSelector } from 'reselect'
import { getAllowMultiplePaymentMethods } from '../../configuration/selectors'
import type { Table } from '../../server/records'
import type { RootState } from '../../store/state'
import { sortByKey } from '../../util/collections'
import type { OrderPaymentsChange } from './reducer'

export const getAllPaymentMethods = ({ paymentMethod }: RootState) => paymentMethod.paymentMethods
export const getPaymentMethodsChangedToOrder = ({ paymentMethod }: RootState) =>
  paymentMethod.paymentMethodsChangedToOrder
/** A check, or what else has a number, is for one amount. */
export const hasDocument = ({ orderPayments }: OrderPaymentsChange): boolean =>
  orderPayments.some(({ documentKey }) => documentKey)
/**
 * By order: its parts. Where the company wants one method for each order, it's only another method for all of it, until
 * the customer of the stop pays with a document.
 */
export const getSplitPayments = createSelector(
  [getAllowMultiplePaymentMethods, getPaymentMethodsChangedToOrder],
  (allowsSplit, changes): Table<OrderPaymentsChange> => {
    if (allowsSplit) return changes
    const stopIds = Object.values(changes)
      .filter(hasDocument)
      .map(({ stopId }) => stopId)
    return Object.fromEntries(Object.entries(changes).filter(([, { stopId }]) => stopIds.includes(stopId)))
  },
)

/** With which a customer can pay what is still open from earlier. */
export const getPaymentMethodsToSelect = createSelector([getAllPaymentMethods], methods =>
  sortByKey(
    Object.values(methods).filter(({ allowPendingPayment }) => allowPendingPayment),
    ({ id }) => id,
  ).map(({ id, description, askPaymentDocument, documentSize, documentMask, numberOfDays }) => ({
    id,
    description,
    showPaymentDocument: askPaymentDocument,
    documentSize,
    documentMask,
    numberOfDays,
  })),
)
