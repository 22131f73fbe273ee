import { expect, test } from 'vitest'
import { getNextInvoiceNumber, getNextPrePrintedNumber } from './numbers'

test.each([
  ['A0009', 'A0010', '0010'],
  ['AB-12', 'AB013', '013'],
  ['A999', 'A1000', '1000'],
  ['L0000412', 'L0000413', '0000413'],
  ['9007199254740993', '9007199254740994', '9007199254740994'],
  ['', '1', '1'],
])('after the invoice %s comes %s', (current, number, sequence) => {
  expect(getNextInvoiceNumber(current)).toEqual({ number, sequence })
})

test.each([
  ['00009', '000010'],
  ['A-0012', 'A-0013'],
  ['00000', '00001'],
  // The driver has to type them.
  ['12-34', '12-34'],
  ['ABC', 'ABC'],
])('under the form %s lies %s', (current, next) => {
  expect(getNextPrePrintedNumber(current)).toBe(next)
})
