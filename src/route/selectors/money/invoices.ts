import type { RecordOf } from '../../records'
import { toInvoiceRow } from '../../rules/pendingPayments'

/** What a customer owes from an earlier delivery. */
export type Invoice = ReturnType<typeof toInvoice>
export const toInvoice = (payment: RecordOf<'locationPendingPayments'>, today: number) => ({
  ...toInvoiceRow(payment, today),
  invoiceAmount: payment.amount ?? 0,
})
