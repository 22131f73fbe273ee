import { expect, test } from 'vitest'
import type { SizeAliasRecord, SizeSlot } from '../../server/records'
import { getSizesText, hasSingleUnit, resolveEntitySizeAliases, toSlotUnits } from './units'

const unit = (id: number, preferredSize: SizeSlot): SizeAliasRecord => ({ id, key: `U${id}`, preferredSize })
const inText = { ...unit(4, 1), preferredSize: '1' as unknown as SizeSlot }

test('the units of a product lie in their slots', () => {
  const sku = { baseUnit: unit(1, 2), secondaryUnit: unit(2, 1), tertiaryUnit: unit(3, 3) }
  expect(toSlotUnits(sku)).toEqual({
    size1AliasConfig: unit(2, 1),
    size2AliasConfig: unit(1, 2),
    size3AliasConfig: unit(3, 3),
  })
  expect(toSlotUnits({ secondaryUnit: unit(2, 3), tertiaryUnit: unit(3, 3) })).toEqual({
    size3AliasConfig: unit(2, 3),
  })
  expect(toSlotUnits({ baseUnit: inText })).toEqual({ size1AliasConfig: inText })
  expect(hasSingleUnit({ baseUnit: unit(1, 1), secondaryUnit: {} as SizeAliasRecord })).toBe(true)
})

test('a record without a known unit has those of the company', () => {
  const tables = { 1: unit(1, 1) }
  const company = { 1: unit(7, 1), 2: unit(8, 2) }
  expect(resolveEntitySizeAliases({ size1Alias: 1, size2Alias: 99 }, tables, company, 'Config')).toEqual({
    size1AliasConfig: unit(1, 1),
  })
  expect(resolveEntitySizeAliases({ size1AliasConfig: 99 }, tables, company)).toEqual({
    size1Alias: unit(7, 1),
    size2Alias: unit(8, 2),
  })
})

test('quantities are written in the order of the slots', () => {
  const sku = { baseUnit: unit(1, 3), secondaryUnit: unit(2, 1), tertiaryUnit: unit(3, 2) }
  expect(getSizesText({ plannedSize1: 5, plannedSize3: 2 }, sku)).toBe('5/0/2')
  expect(getSizesText({ actualPickupSize1: 4, plannedPickupSize1: 9 }, sku, 'actual')).toBe('4/0/0')
  expect(getSizesText({ plannedSize1: 5 }, {})).toBe('')
})
