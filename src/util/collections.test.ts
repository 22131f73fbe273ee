/*
 * Checks the renumbering after a move, and sorting by key in both directions.
 */
import { expect, test } from 'vitest'
import { moveAndResequence, sortByKey } from './collections'

test.each([
  [0, 3, [4, 1, 2, 3]],
  [3, 0, [2, 3, 4, 1]],
  [1, 1, [1, 2, 3, 4]],
])('moving the item at %i to %i', (from, to, numbers) => {
  // `numbers` follows the old order: moving 50 to the end makes it number 4.
  const items = [50, 40, 30, 20].map(id => ({ id }))
  const moved = moveAndResequence(items, from, to)
  expect(items.map(({ id }) => moved[id]?.plannedSequenceNum)).toEqual(numbers)
})

test('sorting leaves the list alone and keeps equals in their order', () => {
  const list = [
    ['b', 1],
    ['a', 1],
    ['c', 0],
  ] as const
  expect(sortByKey(list, ([, key]) => key).map(([name]) => name)).toEqual(['c', 'b', 'a'])
  // Reversing the ascending result would put `a` before `b`.
  expect(sortByKey(list, ([, key]) => key, true).map(([name]) => name)).toEqual(['b', 'a', 'c'])
  expect(list[0][0]).toBe('b')
})
