import { expect, test } from 'vitest'
import { getConsigneeLabel, truncateLabel } from './consignee'

test.each([
  [undefined, '-'],
  [{ name: 'Ana' }, 'Ana'],
  [{ name: 'Ana', jobTitle: 'Chef' }, 'Ana - Chef'],
  [{ jobTitle: 'Chef' }, ' - Chef'],
  [{}, ' - '],
])('%j is labelled "%s"', (consignee, label) => {
  expect(getConsigneeLabel(consignee)).toBe(label)
})

test('labels are cut after 27 characters', () => {
  expect(truncateLabel('x'.repeat(27))).toBe('x'.repeat(27))
  expect(truncateLabel('x'.repeat(28))).toBe(`${'x'.repeat(27)}...`)
})
