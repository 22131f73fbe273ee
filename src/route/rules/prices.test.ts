import { describe, expect, test } from 'vitest'
import { getPlannedPrice, getProportionalPrice, isShort, type PricedItem } from './prices'

type Item = PricedItem & Parameters<typeof getPlannedPrice>[0]
const priceOf = (item: Item, isFinal = true) =>
  getProportionalPrice({ ...item, plannedPrice: getPlannedPrice(item) }, isFinal)

/** Four pieces for 20, which cost 6 each when they're sold singly. */
const line = { plannedSize1: 4, totalPrice: 20, unitPrice: 6 }
const { unitPrice: _, ...byTotal } = line
const shortReasonCode = { id: 1 }

/** Ten cases at 5 and two pallets: 50 and 600. */
const withPallets = { plannedSize1: 10, plannedSize3: 2, unitPrice: 5, totalPrice: 650 }
/** Ten cases of twelve bottles and six more: 126 bottles at 2. */
const withBottles = {
  plannedSize1: 10,
  plannedSize2: 6,
  totalPrice: 252,
  sku: {
    baseUnit: { id: 2, preferredSize: 2 },
    secondaryUnit: { id: 1, preferredSize: 1 },
    secondaryQty: 12,
  },
} satisfies Item

/** A pallet of twelve cases at 210, four more, and five of the fifteen pieces of another. */
const palletFirst = {
  plannedSize1: 1,
  plannedSize2: 4,
  plannedSize3: 5,
  unitPrice: 2520,
  totalPrice: 3430,
  sku: {
    baseUnit: { id: 3, preferredSize: 3 },
    secondaryUnit: { id: 2, preferredSize: 2 },
    tertiaryUnit: { id: 1, preferredSize: 1 },
    secondaryQty: 15,
  },
} satisfies Item

/** Ten cases and a dozen more bottles, for less than the 264 that they cost singly. */
const cheaper = { ...withBottles, plannedSize2: 12, unitPrice: 24, totalPrice: 250 }

describe('what was done with an item costs', () => {
  test.each<[string, Item, number]>([
    ['as planned: the total', { ...line, actualSize1: 4 }, 20],
    ['short: the unit price', { ...line, actualSize1: 3 }, 18],
    ['short, without a unit price: a part of the total', { ...byTotal, actualSize1: 3 }, 15],
    ['more: as much as what was planned of it', { ...line, actualSize1: 6 }, 30],
    // By the total, which is 82.176 in whole cents, it would be 85.47.
    [
      'more, by weight: to the cent',
      { plannedSize1: 6, actualSize1: 6.24, unitPrice: 13.696, totalPrice: 82.18 },
      85.46,
    ],
    [
      'short of what is cheaper together: no more than all of it',
      { ...line, actualSize1: 3, totalPrice: 17 },
      17,
    ],
    ['with a reason for less: no more than that either', { ...line, actualSize1: 4, shortReasonCode }, 20],
    // 70.5 cases with the pallet, less half a one.
    [
      'three units, short of the loose bottles',
      { ...withBottles, plannedSize3: 1, unitPrice: 24, totalPrice: 1692, actualSize1: 10, actualSize3: 1 },
      1680,
    ],
    ['a part, in whole cents', { ...byTotal, plannedSize1: 3, actualSize1: 1 }, 6.67],
    ['refused', { ...line, actualSize1: 0 }, 0],
    ['picked up', { plannedPickupSize1: 2, actualPickupSize1: 1, totalPrice: 5 }, 2.5],
    [
      'picked up, with an amount below 0',
      { plannedPickupSize1: 4, actualPickupSize1: 3, totalPrice: -20 },
      -15,
    ],
    ['never planned', { actualSize1: 3, totalPrice: 20 }, 20],

    ['without a total, as planned', { plannedSize1: 4, actualSize1: 4, unitPrice: 6 }, 24],
    [
      'without a total, in whole cents',
      { ...withBottles, totalPrice: undefined, unitPrice: 20.01, actualSize1: 10, actualSize2: 6 },
      210.11,
    ],
    ['without a total, short', { plannedSize1: 4, actualSize1: 3, unitPrice: 6 }, 18],
    ['a gift that comes short', { ...line, actualSize1: 3, totalPrice: 0 }, 0],
    ['more than a gift: what comes on top', { ...line, actualSize1: 5, totalPrice: 0 }, 6],
    ['a gift without a total', { plannedSize1: 4, actualSize1: 3, unitPrice: 6, bonusKey: 'B' }, 0],

    ['two units, short of the first', { ...withPallets, actualSize1: 8, actualSize3: 2 }, 640],
    ['two units, short of the other', { ...withPallets, actualSize1: 10, actualSize3: 1 }, 350],
    ['two units, one refused', { ...withPallets, actualSize1: 10, actualSize3: 0 }, 50],
    ['two units that hold the same, short', { ...withBottles, actualSize1: 9, actualSize2: 6 }, 228],
    ['two units that hold the same, one refused', { ...withBottles, actualSize1: 0, actualSize2: 6 }, 12],
    // 24 a case: 11 cases would be 264, and 9 with the bottles 228.
    ['a case in place of bottles: the total', { ...cheaper, actualSize1: 11, actualSize2: 0 }, 250],
    [
      'less, though more cases: no more than all of it',
      { ...cheaper, actualSize1: 10, actualSize2: 11 },
      250,
    ],
    ['two cheaper units, short of one', { ...cheaper, actualSize1: 9, actualSize2: 6 }, 228],
    [
      'two cheaper units, and a case more: its share',
      { ...cheaper, actualSize1: 11, actualSize2: 12 },
      272.73,
    ],
    [
      'a pallet that is counted first, and more cases',
      { ...palletFirst, actualSize1: 1, actualSize2: 6, actualSize3: 5 },
      3850,
    ],
    [
      'a pallet that is counted first, and fewer cases',
      { ...palletFirst, actualSize1: 1, actualSize2: 2, actualSize3: 5 },
      3010,
    ],
    [
      'two units that nobody can compare: the first decides',
      { ...withPallets, unitPrice: undefined, actualSize1: 5, actualSize3: 2 },
      325,
    ],
  ])('%s', (_, item, price) => {
    expect(priceOf(item)).toBe(price)
  })
})

test('an order that is counted as a whole, in a unit of its own, costs its share of all lines', () => {
  const parts = [{ plannedSize2: 4, plannedPrice: 20 }, { plannedPrice: 4 }]
  const order = { plannedSize1: 4, actualSize1: 3, plannedPrice: 24, parts }
  expect(getProportionalPrice(order, true)).toBe(18)
})

test('it has a slot for each unit, also where two units of its lines share one', () => {
  const [cases, kilos] = [{ id: 1 }, { id: 4 }]
  const parts = [
    { plannedSize1: 2, size1AliasConfig: cases, plannedPrice: 20 },
    { plannedSize1: 5, size1AliasConfig: kilos, plannedPrice: 50 },
  ]
  const plan = { plannedSize1: 2, size1AliasConfig: cases, plannedSize2: 5, size2AliasConfig: kilos }
  const order = { ...plan, actualSize1: 2, actualSize2: 4, plannedPrice: 70, parts }
  expect(getProportionalPrice(order, true)).toBe(60)
})

test.each<[string, Item, boolean]>([
  ['bottles, though there is a case for them', { ...cheaper, actualSize1: 11, actualSize2: 0 }, false],
  ['bottles, though there is a case for some', { ...cheaper, actualSize1: 10, actualSize2: 11 }, true],
  ['a pallet, in spite of one more case', { ...withPallets, actualSize1: 11, actualSize3: 1 }, true],
  [
    'a pallet that is counted first',
    { ...palletFirst, actualSize1: 0, actualSize2: 9, actualSize3: 5 },
    true,
  ],
])('whether something is missing: %s', (_, item, isMissing) => {
  expect(isShort(item)).toBe(isMissing)
})

test('as long as nobody has counted, the plan is charged', () => {
  expect(priceOf({ ...line, actualSize1: 0 }, false)).toBe(20)
  expect(priceOf({ plannedSize1: 4, unitPrice: 6 }, false)).toBe(24)
  expect(priceOf({ ...line, actualSize1: 0, shortReasonCode }, false)).toBe(0)
  expect(priceOf({ ...line, actualSize1: 3 }, false)).toBe(18)
})
