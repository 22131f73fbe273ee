import { describe, expect, it, test } from 'vitest'
import type { SizeSlot, SkuRecord } from '../../../server/records'
import type { JoinedConversion } from '../tables/joined'
import {
  addMissingItems,
  calculateStock,
  countNewPackages,
  getStockFromLineItems,
  makePackages,
  type StockEntry,
} from './stock'

const [crates, units] = [
  { id: 1, key: 'CR', preferredSize: 1 },
  { id: 2, key: 'UN', preferredSize: 2 },
] as const
const packed = { baseUnit: units, secondaryUnit: crates, secondaryQty: 12 } satisfies Partial<SkuRecord>
const water = { id: 7, key: '7', ...packed }
const bottle = { id: 8, key: '8', ...packed }

type Item = Parameters<typeof getStockFromLineItems>[0][number]

describe('a line item leaves on the truck', () => {
  it.each<[string, Item, object | undefined]>([
    [
      'what was not delivered',
      { plannedSize2: 10, actualSize2: 3 },
      { stockSize2: 7, plannedSize2: 10, actualSize2: 3 },
    ],
    [
      'less than nothing when it was sold',
      { actualSize2: 4, isNew: true },
      { stockSize2: -4, plannedSize2: 0 },
    ],
    [
      'what came back, damaged pieces apart',
      { plannedPickupSize2: 5, actualPickupSize2: 5, damagedSize2: 2 },
      { stockSize2: 3, actualPickupSize2: 3, damagedSize2: 2 },
    ],
    ['nothing of a pickup that is still to come', { plannedPickupSize2: 5 }, undefined],
    ['nothing of what is no stock', { plannedSize2: 5, disregardInStock: true }, undefined],
  ])('%s', (_, item, entry) => {
    expect(getStockFromLineItems([{ ...item, sku: water }])).toMatchObject(
      entry ? [{ id: 7, size1AliasConfig: crates, size2AliasConfig: units, ...entry }] : [],
    )
  })
})

test('two lines of one product make one entry', () => {
  const items = [{ plannedSize2: 10 }, { plannedSize2: 5, actualSize2: 5 }].map(item => ({
    ...item,
    sku: water,
  }))
  expect(getStockFromLineItems(items)).toMatchObject([{ stockSize2: 10, plannedSize2: 15 }])
})

test('empty bottles come back for full ones, from crates and one by one', () => {
  const conversion: JoinedConversion = {
    id: 1,
    sku: water,
    skuChild: bottle,
    qty: 12,
    sizeAlias: units,
    parentSkuSizeAlias: crates,
  }
  const delivered = { plannedSize1: 2, actualSize1: 2, plannedSize2: 3, actualSize2: 3, sku: water }
  const stock = calculateStock(getStockFromLineItems([delivered]), [], new Map([[7, [conversion]]]))
  expect(stock.find(({ id }) => id === 8)).toMatchObject({ stockSize2: 27, isImplicit: true })
})

test('for a keg one empty keg comes back', () => {
  const keg = { id: 7, key: '7', baseUnit: units }
  const conversion = {
    id: 1,
    sku: keg,
    skuChild: bottle,
    qty: 1,
    sizeAlias: units,
    parentSkuSizeAlias: units,
  }
  const stock = calculateStock(
    getStockFromLineItems([{ plannedSize2: 2, actualSize2: 2, sku: keg }]),
    [],
    new Map([[7, [conversion]]]),
  )
  expect(stock.find(({ id }) => id === 8)).toMatchObject({ stockSize2: 2 })
})

test('what was never loaded is missing', () => {
  const entry: StockEntry = { id: 7, size1AliasConfig: crates, size2AliasConfig: units, stockSize1: 10 }
  const notLoaded = [{ id: 1, sku: 7, sizeAlias: 1, quantity: 4 }]
  expect(addMissingItems([entry], notLoaded)).toMatchObject([
    { stockSize1: 6, missingSize1: 4, missingSize2: 0 },
  ])
})

test('packages in crates are counted one by one, and the crates as a product', () => {
  const crate = { id: 9, key: '9', baseUnit: { id: 3, key: 'PC', preferredSize: 3 } }
  const sku = { ...water, secondaryCompound: crate, secondaryCompoundQty: 1 }
  const stock = calculateStock(
    getStockFromLineItems([{ plannedSize1: 2, plannedSize2: 1, sku }]),
    [],
    new Map([[7, []]]),
  )
  expect(stock).toMatchObject([
    { id: 7, stockSize1: 0, stockSize2: 25 },
    { id: 9, stockSize3: 2 },
  ])
})

test.each<[loose: SizeSlot, packages: SizeSlot]>([
  [2, 1],
  [1, 2],
  [1, 3],
])('12 pieces make a package, and missing ones come out of one: slots %d and %d', (loose, packages) => {
  const sku = {
    id: 7,
    secondaryQty: 12,
    baseUnit: { id: 2, preferredSize: loose },
    secondaryUnit: { id: 1, preferredSize: packages },
  }
  const pack = (packed: number, pieces: number) => {
    const entry: StockEntry = { ...sku, [`stockSize${packages}`]: packed, [`stockSize${loose}`]: pieces }
    const { [`stockSize${packages}` as const]: left, [`stockSize${loose}` as const]: rest } = makePackages(
      entry,
      countNewPackages(entry),
    )
    return [left, rest]
  }
  expect([pack(1, 30), pack(20, -5)]).toEqual([
    [3, 6],
    [19, 7],
  ])
})
