import { expect, test } from 'vitest'
import { collectChildren, groupByReference, moveAndResequence, sortByKey } from './collections'

const stops = [{ id: 1, orders: [11, 12, 99] }, { id: 2, orders: [12] }, { id: 3 }]
const orders = { 11: { id: 11, stopId: 0 }, 12: { id: 12, stopId: 0 }, 13: { id: 13, stopId: 0 } }

test('children are those that the parents list, with the mark of the last one', () => {
  expect(collectChildren(stops, orders, 'orders')).toEqual({ 11: orders[11], 12: orders[12] })
  expect(collectChildren(stops, orders, 'orders', ({ id }) => ({ stopId: id }))).toEqual({
    11: { id: 11, stopId: 1 },
    12: { id: 12, stopId: 2 },
  })
})

test('items are grouped by what they refer to, as a record or by its key', () => {
  const cola = { id: 7, brand: 'Fizz' }
  const lines = [{ id: 1, sku: cola }, { id: 2, sku: cola }, { id: 1, sku: cola }, { id: 3 }]
  expect(groupByReference(lines, undefined, 'sku', 'lineItems')).toEqual({
    7: { ...cola, lineItems: [1, 2] },
  })

  const brands = { Fizz: { name: 'Fizz' } }
  const skus = [cola, { id: 8, brand: 'Unknown' }]
  expect(groupByReference(skus, brands, 'brand', 'skus')).toEqual({ Fizz: { name: 'Fizz', skus: [7] } })
})

test.each([
  [0, 3, [4, 1, 2, 3]],
  [3, 0, [2, 3, 4, 1]],
  [1, 1, [1, 2, 3, 4]],
])('moving the item at %i to %i', (from, to, numbers) => {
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
  expect(sortByKey(list, ([, key]) => key, true).map(([name]) => name)).toEqual(['b', 'a', 'c'])
  expect(list[0][0]).toBe('b')
})
