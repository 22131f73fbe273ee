import type { OrderPaymentRecord } from '../../server/records'
import { add, sum } from '../../util/decimal'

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

/** Neither more than the method may take, nor more than is to be paid. Less is always possible. */
export const isAmountAllowed = (
  payments: Payments,
  payment: OrderPaymentRecord,
  amount: number,
  { limit = 0, totalAmount }: { readonly limit?: number; readonly totalAmount: number },
): boolean =>
  amount <= (payment.amount ?? 0) ||
  (amount <= limit && add(sum(others(payments, payment).map(other => other.amount)), amount) <= totalAmount)
