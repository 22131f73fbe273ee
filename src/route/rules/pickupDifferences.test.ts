import { expect, test } from 'vitest'
import { generateReportDifferences } from './pickupDifferences'

const crate = { id: 1, key: 'CR', description: 'Crate', secondaryQty: 12 }
const units = { baseUnit: { id: 1, key: 'UN' }, secondaryUnit: { id: 2, key: 'CX' } }
const skuGroup = { id: 8, description: 'Empties' }

const row = (sku: object, expected: number, collected: number) => ({
  currentItem: { sku: { ...crate, ...sku } },
  expected,
  collected,
})
const report = (...rows: Parameters<typeof generateReportDifferences>[0]) =>
  generateReportDifferences(
    rows,
    [{ ...crate, ...units, skuGroup, secondaryQty: 6 }, crate],
    [{ CR: { price: 0 } }, { CR: { price: 1.2 } }],
  )

test('a product of its own has a row when something is missing or too much', () => {
  expect(report(row(units, 36, 9), row(units, 13, 13), row({}, 5, 10.5))).toEqual([
    {
      key: 'CR',
      description: 'Crate',
      diff: '2 CX / 3 UN ',
      labelIndicator: false,
      color: 'red',
      totalPlannedPrice: 3.6,
      totalRealPrice: 0.9,
      totalDiffPrice: -2.7,
    },
    expect.objectContaining({ diff: '5.5 ', labelIndicator: true, color: 'green', totalDiffPrice: 6.6 }),
  ])
})

test('the products of a group make up for each other', () => {
  const missing = row({ ...units, skuGroup }, 24, 12)
  const tooMuch = row({ ...units, skuGroup }, 0, 12)
  expect(report(missing, tooMuch)).toEqual([])
  expect(report(missing)).toMatchObject([{ key: 8, description: 'Empties', diff: '2 CX / 0 UN ' }])
})
