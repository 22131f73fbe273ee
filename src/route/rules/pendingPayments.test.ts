import { expect, test } from 'vitest'
import { sumPaidAmounts, toInvoiceRow } from './pendingPayments'

const NOW = new Date(2024, 4, 10, 9).getTime()

test.each([
  ['2024-05-10', false, 0],
  ['2024-05-07', true, 3],
  ['2024-06-13', false, 34],
  [undefined, false, 0],
])('an invoice due on %s', (dueDate, invoiceExpired, invoiceExpirationDays) => {
  expect(toInvoiceRow({ id: 1, invoice: 'F-1', dueDate }, NOW)).toMatchObject({
    invoiceNumber: 'F-1',
    invoiceDateValue: '',
    invoiceExpired,
    invoiceExpirationDays,
  })
})

test('paid amounts are summed to the cent', () => {
  expect(sumPaidAmounts([{ amountPayed: 10.1 }, { paidAmount: 0.2 }, {}])).toBe(10.3)
})
