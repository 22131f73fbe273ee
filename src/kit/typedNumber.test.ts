import { expect, test } from 'vitest'
import { findCaret, formatTyped, readPasted, readTyped } from './typedNumber'

/** Types into a text in which "|" is the caret, and shows what follows. */
function type(shown: string, key: string, locale: string, decimals = 2) {
  const caret = shown.indexOf('|')
  const [before, behind] = [shown.slice(0, caret), shown.slice(caret + 1)]
  const left = key === 'back' ? before.slice(0, -1) : before + (key === 'delete' ? '' : key)
  const text = left + (key === 'delete' ? behind.slice(1) : behind)
  const typed = readTyped(text, left.length, decimals)
  if (!typed) return shown
  const next = formatTyped(typed.value, decimals, locale).replace(/\s/g, ' ')
  const place = findCaret(next, typed.digitsBehind, key === 'delete')
  return `${next.slice(0, place)}|${next.slice(place)}`
}

test.each([
  ['12.30|', '5', 'en', '123.05|'],
  ['12.30|', 'back', 'en', '1.23|'],
  ['0.00|', '7', 'en', '0.07|'],
  ['0.05|', 'back', 'en', '0.00|'],
  // In the middle: the digit is put where the caret stands, and the caret stays behind it.
  ['|9.99', '1', 'en', '1|9.99'],
  ['999|.99', '1', 'en', '9,991|.99'],
  ['1,2|34.50', 'back', 'en', '1|34.50'],
  ['1.2|34,50', '9', 'de', '12.9|34,50'],
  ['1 234|,50', 'back', 'ru', '123|,50'],
  // A separator can't be deleted; the caret passes it.
  ['12.|34', 'back', 'en', '12|.34'],
  ['12|.34', 'delete', 'en', '12.|34'],
  ['12.30|', '-', 'en', '12.30|'],
  ['12.30|', ',', 'de', '12,30|'],
  // More than a number can hold exactly.
  ['90,000,000,000,000.00|', '1', 'en', '90,000,000,000,000.00|'],
])('%s and the key "%s" (%s) give %s', (shown, key, locale, next) => {
  expect(type(shown, key, locale)).toBe(next)
})

test.each([
  ['12', 'en', 12],
  ['12.5', 'en', 12.5],
  ['12.5', 'de', 12.5],
  ['1,234.50', 'de', 1234.5],
  ['1.234,50', 'en', 1234.5],
  ['1 234,50 €', 'ru', 1234.5],
  ["CHF 1'234.50", 'de', 1234.5],
  ['1.234.567', 'en', 1234567],
  ['1,234', 'en', 1234],
  ['1.234', 'de', 1234],
  // Three decimals don't fit.
  ['1.234', 'en', undefined],
  ['10.500', 'en', 10.5],
  [',50', 'de', undefined],
  ['1.234.50', 'de', undefined],
  ['-20.00', 'en', undefined],
  ['Invoice 4711 of 5', 'en', undefined],
  ['', 'en', undefined],
])('%j pasted (%s) is %s', (text, locale, value) => {
  expect(readPasted(text, 2, locale)).toBe(value)
})
