import type { Id, OrderPaymentRecord } from '../../server/records'

// The rows of the page on which payments are typed, numbered from 1.

type Payments = readonly OrderPaymentRecord[]

const others = (payments: Payments, { sequence }: OrderPaymentRecord): Payments =>
  payments.filter(payment => payment.sequence !== sequence)

/** In its row, or after the others when it has none yet. */
export const putPayment = (payments: Payments, payment: OrderPaymentRecord): Payments =>
  payment.sequence === undefined
    ? [...payments, { ...payment, sequence: payments.length + 1 }]
    : payments.map(other => (other.sequence === payment.sequence ? payment : other))

export const removePayment = (payments: Payments, payment: OrderPaymentRecord): Payments =>
  others(payments, payment).map((other, index) => ({ ...other, sequence: index + 1 }))

export const findPaidWith = (payments: Payments, methodId: Id): OrderPaymentRecord | undefined =>
  payments.find(({ paymentMethod }) => paymentMethod?.id === methodId)

/** With the same method, and for the same amount. */
export const findSame = (
  payments: Payments,
  { amount, paymentMethod }: OrderPaymentRecord,
): OrderPaymentRecord | undefined =>
  payments.find(other => other.amount === amount && other.paymentMethod?.id === paymentMethod?.id)
