import { expect, test } from 'vitest'
import { getSwipe } from './swipe'

const from = { clientX: 200, clientY: 300 }

test('only a long move sideways leads to another view', () => {
  expect(getSwipe(from, { clientX: 100, clientY: 320 })).toBe(1)
  expect(getSwipe(from, { clientX: 300, clientY: 280 })).toBe(-1)
  expect(getSwipe(from, { clientX: 160, clientY: 300 })).toBe(0)
  expect(getSwipe(from, { clientX: 100, clientY: 100 })).toBe(0)
})
