import { expect, test } from 'vitest'
import { type SummedChild, sumActuals, sumChildSizes, sumLineItemsBySku } from './sizeSums'

const cases = { id: 1, key: 'CS' }
const pieces = { id: 2, key: 'UN' }
const pallets = { id: 3, key: 'PL' }
const kegs = { id: 4, key: 'KG' }

/** The sizes that aren't 0, and the keys of the units. */
const summary = (record: object) =>
  Object.fromEntries(
    Object.entries(record).flatMap(([field, value]) => (value ? [[field, value.key ?? value]] : [])),
  )

test.each<[string, SummedChild, readonly SummedChild[], object]>([
  [
    'unit by unit, wherever the children have them',
    { size2AliasConfig: cases },
    [
      { plannedSize1: 2, size1AliasConfig: cases },
      { plannedSize2: 3, actualSize2: 1, size2AliasConfig: cases, size1AliasConfig: pieces },
    ],
    { plannedSize2: 5, actualSize2: 1, size2AliasConfig: 'CS', size1AliasConfig: 'UN' },
  ],
  [
    'in free slots, in order',
    {},
    [
      { plannedSize3: 0.1, size3AliasConfig: cases },
      { plannedPickupSize2: 4, size2Alias: pieces },
      { plannedSize1: 0.2, size1AliasConfig: cases },
    ],
    { plannedSize1: 0.3, size1AliasConfig: 'CS', plannedPickupSize2: 4, size2AliasConfig: 'UN' },
  ],
  [
    'without a unit for which there is no slot',
    { size1AliasConfig: cases, size2AliasConfig: pieces, size3AliasConfig: pallets, plannedSize1: 9 },
    [{ plannedSize1: 7, size1AliasConfig: kegs }],
    { size1AliasConfig: 'CS', size2AliasConfig: 'UN', size3AliasConfig: 'PL', plannedSize1: 9 },
  ],
  [
    'slot by slot where no units are known',
    {},
    [{ plannedSize1: 2 }, { size1: 3 }, { size2Quantity: 4 }],
    { plannedSize1: 5, plannedSize2: 4 },
  ],
  ['to nothing planned without children', { plannedSize1: 4, actualSize1: 3 }, [], { actualSize1: 3 }],
])('sizes are summed %s', (_, parent, children, expected) => {
  expect(summary(sumChildSizes(parent, children))).toEqual(expected)
})

test('what was handed over is summed in the slots of the whole, also where two units are counted in one slot', () => {
  const order = { size1AliasConfig: 1, size2AliasConfig: 4, actualSize1: 9 }
  const lines = [
    { size1AliasConfig: 1, actualSize1: 10 },
    { size1AliasConfig: 4, actualSize1: 2.25 },
    { actualSize1: 1 },
  ]
  expect(sumActuals(lines, order)).toMatchObject({ actualSize1: 11, actualSize2: 2.25 })
  expect(sumActuals([], order)).toMatchObject({ actualSize1: 0, actualSize2: 0 })
})

test('products come in the order of the rows, less what was taken away', () => {
  const cola = { id: 9, description: 'Cola' }
  const beer = { id: 5, description: 'Beer' }
  const rows = [
    { sku: cola, plannedSize1: 4, size1Alias: cases },
    { sku: beer, plannedSize1: 1 },
    { sku: cola, plannedSize1: 2, size1Alias: pieces },
    { sku: cola, plannedSize3: -3, size3Alias: cases },
  ]
  expect(sumLineItemsBySku(rows)).toMatchObject([
    { ...cola, plannedSize1: 1, size1AliasConfig: cases, plannedSize2: 2, size2AliasConfig: pieces },
    { ...beer, plannedSize1: 1 },
  ])
})
