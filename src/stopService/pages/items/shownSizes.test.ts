import { createIntl } from 'react-intl'
import { expect, test } from 'vitest'
import { getShownSizes } from './shownSizes'

test('units stand in the order in which the company counts them, in whatever slots a sum has them', () => {
  const [pallets, cases, kilos] = [
    { key: 'PL', preferredSize: 1 },
    { key: 'CS', preferredSize: 2 },
    { key: 'KG', preferredSize: 2 },
  ] as const
  const planned = { plannedSize1: 1, plannedSize2: 2, plannedSize3: 3 }
  const sums = [
    { ...planned, size1AliasConfig: pallets, size2AliasConfig: cases, size3AliasConfig: kilos },
    { ...planned, size1AliasConfig: kilos, size2AliasConfig: cases, size3AliasConfig: pallets },
  ]
  const shown = sums.map(sum => getShownSizes(createIntl({ locale: 'en' }), sum).map(({ unit }) => unit))
  expect(shown).toEqual([
    ['PL', 'CS', 'KG'],
    ['PL', 'CS', 'KG'],
  ])
})
