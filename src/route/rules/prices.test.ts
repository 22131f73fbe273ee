import { expect, test } from 'vitest'
import { getDeliveredPrice, getProportionalPrice } from './prices'

test.each([
  ['as planned', { plannedSize1: 4, actualSize1: 4, totalPrice: 20, unitPrice: 6 }, 20],
  ['short, at the unit price', { plannedSize1: 4, actualSize1: 3, totalPrice: 20, unitPrice: 6 }, 18],
  ['short, without a unit price', { plannedSize1: 4, actualSize1: 3, totalPrice: 20 }, 15],
  ['short by a third', { plannedSize2: 3, actualSize2: 1, totalPrice: 10 }, 10 / 3],
  ['more than planned', { plannedSize1: 4, actualSize1: 6, totalPrice: 20, unitPrice: 6 }, 30],
  [
    'with a short reason',
    { plannedSize1: 4, actualSize1: 4, totalPrice: 20, unitPrice: 6, shortReasonCode: { id: 1 } },
    24,
  ],
  ['computed anew', { plannedSize1: 4, actualSize1: 3, totalPrice: 12.34, priceCalculated: true }, 12.34],
  ['picked up', { plannedPickupSize1: 2, actualPickupSize1: 1, totalPrice: 5 }, 2.5],
  [
    'in two units, short of one',
    { plannedSize1: 10, actualSize1: 8, plannedSize3: 1, actualSize3: 1, unitPrice: 5, totalPrice: 350 },
    340,
  ],
  [
    'in two units, half of one refused',
    { plannedSize1: 10, actualSize1: 10, plannedSize3: 2, actualSize3: 1, unitPrice: 5, totalPrice: 650 },
    350,
  ],
  [
    'in two units, one of them refused whole',
    { plannedSize1: 10, actualSize1: 10, plannedSize3: 2, actualSize3: 0, unitPrice: 5, totalPrice: 650 },
    50,
  ],
  ['refused', { plannedSize1: 4, actualSize1: 0, totalPrice: 20, unitPrice: 6 }, 0],
  ['never planned', { actualSize1: 3, totalPrice: 20 }, 0],
])('an item %s', (_, item, price) => {
  expect(getDeliveredPrice(item)).toBeCloseTo(price, 10)
  // A price that was reduced once must not be reduced again.
  expect(getDeliveredPrice({ ...item, totalPrice: price, priceCalculated: true })).toBe(price)
})

test('the part of the total follows the quantity', () => {
  expect(getProportionalPrice({ plannedSize1: 3, actualSize1: 1, totalPrice: 30, unitPrice: 99 })).toBe(10)
})
