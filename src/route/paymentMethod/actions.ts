import { createPlainActions } from '../../fragments/plainActions'
import { createAnswers } from '../../server/callSet'
import type { Id, OrderPaymentRecord, Table } from '../../server/records'

const answers = createAnswers('paymentMethod')
const define = createPlainActions('paymentMethod')

export const FETCH_PAYMENT_METHOD = answers('FETCH_PAYMENT_METHOD')

interface PaidOrder {
  readonly id: Id
  readonly orderPayments: readonly OrderPaymentRecord[]
}
/** The driver has split the totals of a stop's orders between payment methods. */
export const [CHANGED_PAYMENT_METHOD_TO_ORDERS, changePaymentMethodToOrders] = define(
  'CHANGED_PAYMENT_METHOD_TO_ORDERS',
  (stopId: Id, orders: Table<PaidOrder>) => ({ stopId, orders }),
)
export const [RESET_CHANGED_PAYMENT_METHOD_BY_ORDER, resetPaymentMethodToOrder] = define(
  'RESET_CHANGED_PAYMENT_METHOD_BY_ORDER',
  (orderId: Id) => ({ orderId }),
)
