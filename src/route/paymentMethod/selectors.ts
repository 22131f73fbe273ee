import { createSelector } from 'reselect'
import { getAllowMultiplePaymentMethods } from '../../configuration/selectors'
import type { Table } from '../../server/records'
import type { RootState } from '../../store/state'
import { sortByKey } from '../../util/collections'
import type { OrderPaymentsChange } from './reducer'

export const getAllPaymentMethods = ({ paymentMethod }: RootState) => paymentMethod.paymentMethods
export const getPaymentMethodsChangedToOrder = ({ paymentMethod }: RootState) =>
  paymentMethod.paymentMethodsChangedToOrder
/**
 * By order: its parts, whose amounts count. Where the company wants one method for each order, the driver only chose
 * another one for all of it. But a check, or what else has a number, is for one amount, and with it all that's paid at
 * the stop.
 */
export const getSplitPayments = createSelector(
  [getAllowMultiplePaymentMethods, getPaymentMethodsChangedToOrder],
  (allowsSplit, changes): Table<OrderPaymentsChange> => {
    const withDocument = Object.values(changes).filter(({ orderPayments }) =>
      orderPayments.some(({ documentKey }) => documentKey),
    )
    const stopIds = new Set(withDocument.map(({ stopId }) => stopId))
    return allowsSplit
      ? changes
      : Object.fromEntries(Object.entries(changes).filter(([, { stopId }]) => stopIds.has(stopId)))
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
