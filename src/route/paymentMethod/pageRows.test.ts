import { expect, test } from 'vitest'
import { putPayment, removePayment } from './pageRows'

const CASH = { sequence: 1, amount: 60, paymentMethod: { id: 1 } }
const CARD = { sequence: 2, amount: 30, paymentMethod: { id: 2 } }
const CHECK = { sequence: 3, amount: 10, paymentMethod: { id: 3 } }

test('rows are numbered without gaps', () => {
  const rows = [CASH, CARD, CHECK]
  expect(removePayment(rows, CARD)).toEqual([CASH, { ...CHECK, sequence: 2 }])
  expect(putPayment(rows, { ...CARD, amount: 5 })).toEqual([CASH, { ...CARD, amount: 5 }, CHECK])
  expect(putPayment([CASH], { amount: 7 })).toEqual([CASH, { amount: 7, sequence: 2 }])
})
