import { expect, test } from 'vitest'
import { toStockSizes } from './stockSizes'

test.each([
  [
    '7 of 10 are left',
    { plannedSize1: 10, actualSize1: 3 },
    { plannedSize1: 10, actualSize1: 3, stockSize1: 7 },
  ],
  [
    'sold from the truck',
    { isNew: true, plannedSize1: 4, actualSize1: 4 },
    { actualSize1: 4, stockSize1: -4 },
  ],
  [
    'brought back, 2 of 5 damaged',
    { plannedPickupSize1: 5, actualPickupSize1: 5, damagedSize1: 2 },
    { actualPickupSize1: 3, damagedSize1: 2, stockSize1: 3 },
  ],
])('stock: %s', (_, item, expected) => {
  const used = Object.entries(toStockSizes(item)).filter(([, size]) => size !== 0)
  expect(Object.fromEntries(used)).toEqual(expected)
})
