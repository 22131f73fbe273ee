import { expect, test } from 'vitest'
import { maskNumber } from './maskNumber'

test.each([
  ['123', 2, 'en', 1.23, '1.23'],
  ['5', 2, 'de', 0.05, '0,05'],
  ['007', 0, 'en', 7, '7'],
  ['no digits', 0, 'en', 0, '0'],
  ['', 2, 'en', 0, '0.00'],
  ['1.5', 2, 'en', 0.15, '0.15'],
  ['1,234.50', 1, 'es', 12345, '12345,0'],
])('%s with %i decimals in %s', (text, decimals, locale, value, maskedValue) => {
  expect(maskNumber(text, decimals, locale)).toEqual({ value, maskedValue })
})
