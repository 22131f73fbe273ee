import { createSelector } from 'reselect'
import { getAllowMultiplePaymentMethods } from '../../configuration/selectors'
import type { Table } from '../../server/records'
import type { RootState } from '../../store/state'
import { sortByKey } from '../../util/collections'
import type { OrderPaymentsChange } from './reducer'

export const getAllPaymentMethods = ({ paymentMethod }: RootState) => paymentMethod.paymentMethods
export const getPaymentMethodsChangedToOrder = ({ paymentMethod }: RootState) =>
  paymentMethod.paymentMethodsChangedToOrder
const NONE: Table<OrderPaymentsChange> = {}
/** By order: its parts. Where the company wants one method for each order, it's only another method for all of it. */
export const getSplitPayments = (state: RootState): Table<OrderPaymentsChange> =>
  getAllowMultiplePaymentMethods(state) ? getPaymentMethodsChangedToOrder(state) : NONE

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
