import { expect, test } from 'vitest'
import { fillDateFormat } from './fillDateFormat'

test.each([
  ['1', '1'],
  ['12', '12'],
  ['123', '12/3'],
  ['12/3', '12/3'],
  // The 3 was deleted.
  ['12/', '12'],
  ['12.31.2030', '12/31/2030'],
  ['12/31/20304', '12/31/2030'],
  ['abc', ''],
])('%j is shown as %j', (typed, shown) => {
  expect(fillDateFormat('MM/dd/yyyy', typed)).toBe(shown)
})
