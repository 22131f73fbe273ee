import { expect, test } from 'vitest'
import { isAmountAllowed, putPayment, removePayment } from './pageRows'

const CASH = { sequence: 1, amount: 60, paymentMethod: { id: 1 } }
const CARD = { sequence: 2, amount: 30, paymentMethod: { id: 2 } }
const CHECK = { sequence: 3, amount: 10, paymentMethod: { id: 3 } }

test('rows are numbered without gaps', () => {
  const rows = [CASH, CARD, CHECK]
  expect(removePayment(rows, CARD)).toEqual([CASH, { ...CHECK, sequence: 2 }])
  expect(putPayment(rows, { ...CARD, amount: 5 })).toEqual([CASH, { ...CARD, amount: 5 }, CHECK])
  expect(putPayment([CASH], { amount: 7 })).toEqual([CASH, { amount: 7, sequence: 2 }])
})

// 60 in cash and 30 by card.
test.each([
  ['up to what is to be paid', 70, 100, 100, true],
  ['not above it', 70.01, 100, 100, false],
  ['not above what the method may take', 70, 69, 100, false],
  ['less, although the rest is too much already', 50, 100, 40, true],
  ['nothing, while it is typed anew', 0, 0, 0, true],
])('an amount can be typed %s', (_, amount, limit, totalAmount, isAllowed) => {
  expect(isAmountAllowed([CASH, CARD], CASH, amount, { limit, totalAmount })).toBe(isAllowed)
})
