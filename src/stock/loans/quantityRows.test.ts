import { expect, it } from 'vitest'
import type { ConsignedSkuInWork } from '../../route/records'
import { getLentRows, getReturnedRows } from './quantityRows'

const [cases, units, pallets] = [
  { id: 1, key: 'CS' },
  { id: 2, key: 'UN' },
  { id: 3, key: 'PL' },
] as const
const ALL = [cases, units, pallets]
type Loan = Partial<ConsignedSkuInWork>

it.each<[string, loan: Loan, inCart: Loan, entered: Loan, rows: readonly string[]]>([
  ['each unit once, first that of the packaging', { size1Alias: units }, {}, {}, ['0 UN', '0 CS', '0 PL']],
  [
    'also when one is taken from below',
    { size1Alias: units },
    {},
    { size1Alias: cases },
    ['0 CS', '0 UN', '0 PL'],
  ],
  [
    'what is lent already, in its unit',
    { size1Alias: units },
    { actualSize1: 3, size1Alias: cases },
    { actualSize2: 5 },
    ['3 CS', '5 UN', '0 PL'],
  ],
])('lending offers %s', (_, loan, inCart, entered, rows) => {
  const lent = getLentRows(loan, inCart, entered, ALL)
  expect(lent.map(({ quantity, unit }) => `${quantity} ${unit?.key}`)).toEqual(rows)
})

it('offers of an earlier loan only what was lent', () => {
  const loan = { plannedSize1: 10, plannedSize2: 0, size1Alias: units, actualSize1: 4 }
  expect(getReturnedRows(loan, {})).toEqual([{ slot: 1, quantity: 4, unit: units, max: 10 }])
})
