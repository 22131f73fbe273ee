import { expect, test } from 'vitest'
import { stateWith } from '../app/testState'
import { PAY_PENDING_CREDIT } from '../route/actions'
import type { PendingCredit } from '../route/selectors'
import { submitPayment } from './payCredit'

const credit = { id: 1, settledAmount: 0 } as PendingCredit

test.each<[string, boolean, number, number?, string?, string?]>([
  ['without a document', true, 0],
  ['with a number that is too short', false, 1, 6, '12345'],
  ['with a number of the right length', true, 1, 6, '123456'],
  ['with any number where the office knows no length', true, 1, 0, '77'],
  ['with no number', false, 1, 0, ''],
  ['with a check whose numbers differ', false, 2, 0, '12', '13'],
  ['with a check', true, 2, 0, '12', '12'],
])('an old invoice is paid %s: %s', (_, isPaid, showPaymentDocument, documentSize, ...numbers) => {
  const [paymentDocument, paymentDocumentCheck] = numbers
  const { ui } = stateWith({})
  const partialPaymentDialogData = {
    transactionId: 1,
    amount: 10,
    showPaymentDocument: String(showPaymentDocument),
    documentSize,
    paymentDocument,
    paymentDocumentCheck,
  }
  const state = stateWith({ ui: { ...ui, partialPaymentDialogData } })
  const sent = submitPayment(credit)({ state, now: '' })
  expect(JSON.stringify(sent).includes(PAY_PENDING_CREDIT)).toBe(isPaid)
})
