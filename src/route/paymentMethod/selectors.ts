import { createSelector } from 'reselect'
import type { RootState } from '../../store/state'
import { sortByKey } from '../../util/collections'

export const getAllPaymentMethods = ({ paymentMethod }: RootState) => paymentMethod.paymentMethods
export const getPaymentMethodsChangedToOrder = ({ paymentMethod }: RootState) =>
  paymentMethod.paymentMethodsChangedToOrder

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
