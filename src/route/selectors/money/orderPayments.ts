import { createSelector } from 'reselect'
import type { OrderPaymentsChange } from '../../paymentMethod/reducer'
import { getPaymentMethodsChangedToOrder } from '../../paymentMethod/selectors'
import type { Table } from '../../records'
import { getRawBanks, getRawOrders } from '../tables/tables'

/** By order: the payments with which it came, or those into which the driver split it. */
export const getOrderPaymentsRegisteredByOrder = createSelector(
  [getRawOrders, getPaymentMethodsChangedToOrder],
  (orders, changes): Table<OrderPaymentsChange> => ({
    ...Object.fromEntries(
      Object.values(orders).flatMap(({ id, orderPayments = [], stopId }) =>
        orderPayments.length > 0 ? [[id, { orderPayments, stopId }]] : [],
      ),
    ),
    ...changes,
  }),
)
export const getBankListOptions = createSelector([getRawBanks], banks =>
  Object.values(banks).map(({ id, key, description }) => ({ value: id, key, label: description })),
)
