import type { RecordOf } from '../../records'
import { toInvoiceRow } from '../../rules/pendingPayments'

/** When the day began on the phone's calendar: lists that count days are made anew only at midnight. */
export const getToday = (): number => new Date().setHours(0, 0, 0, 0)

/** What a customer owes from an earlier delivery. */
export type Invoice = ReturnType<typeof toInvoice>
export const toInvoice = (payment: RecordOf<'locationPendingPayments'>, today: number) => ({
  ...toInvoiceRow(payment, today),
  invoiceAmount: payment.amount ?? 0,
})
