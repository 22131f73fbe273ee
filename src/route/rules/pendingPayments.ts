import type { LocationPendingPaymentRecord } from '../../server/records'
import { getDaysUntil } from '../../util/dates'
import { sum } from '../../util/decimal'

type PendingInvoice = Omit<LocationPendingPaymentRecord, 'location'>

/** An invoice that the customer hasn't paid yet, as lists show it. */
export function toInvoiceRow(pendingInvoice: PendingInvoice, now: number) {
  const { id, invoice, remark, amount, saleDate = '', dueDate = '' } = pendingInvoice
  const daysLeft = getDaysUntil(dueDate, now) || 0
  return {
    id,
    invoiceNumber: invoice,
    invoiceRemark: remark,
    invoiceAmount: amount,
    invoiceDateValue: saleDate,
    invoiceDueDateValue: dueDate,
    invoiceExpired: daysLeft < 0,
    /** Days until it's due, or since then. */
    invoiceExpirationDays: Math.abs(daysLeft),
  }
}

export const sumPaidAmounts = (
  payments: Iterable<{ readonly amountPayed?: number; readonly paidAmount?: number }>,
): number => sum([...payments].map(({ amountPayed, paidAmount }) => amountPayed ?? paidAmount))
