import { describe, expect, it, test } from 'vitest'
import type { SizeSlot, SkuRecord } from '../../../server/records'
import type { JoinedConversion } from '../tables/joined'
import {
  addMissingItems,
  calculateStock,
  convertStockUnits,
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
  const baseUnit = { id: 2, preferredSize: loose }
  const secondaryUnit = { id: 1, preferredSize: packages }
  const holding = (cases: number, pieces: number): StockEntry => ({
    id: 7,
    baseUnit,
    secondaryUnit,
    secondaryQty: 12,
    [`stockSize${packages}`]: cases,
    [`stockSize${loose}`]: pieces,
  })
  const pack = (entry: StockEntry) => makePackages(entry, countNewPackages(entry))
  expect(pack(holding(1, 30))).toEqual(holding(3, 6))
  expect(pack(holding(20, -5))).toEqual(holding(19, 7))
})

test('packages are opened when loose units run out, and made as far as there are crates', () => {
  const crate = { id: 9, baseUnit: { id: 3, preferredSize: 1 } } as const
  const bottles = { ...packed, secondaryCompound: crate, secondaryCompoundQty: 1 }
  const stock = [
    { id: 1, ...packed, stockSize1: 4, stockSize2: -5 },
    { id: 2, ...bottles, stockSize1: 0, stockSize2: 40 },
    { ...crate, stockSize1: 2 },
  ]
  expect(convertStockUnits(stock, new Map())).toMatchObject([
    { id: 1, stockSize1: 3, stockSize2: 7 },
    { id: 2, stockSize1: 2, stockSize2: 16 },
    { id: 9, stockSize1: 0 },
  ])
})

test.each([
  ['crates that nobody counts', { ...packed, secondaryCompound: { id: 9 } }, 5],
  ['pieces that come in no packages', { baseUnit: crates, secondaryQty: 1 }, -3],
])('packages stay as they are: %s', (_, sku, stockSize1) => {
  const entry = { id: 1, ...sku, stockSize1, stockSize2: 0 }
  expect(convertStockUnits([entry], new Map())).toEqual([entry])
})
