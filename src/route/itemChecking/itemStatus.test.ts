import { expect, test } from 'vitest'
import type { Table } from '../../server/records'
import { calculateItemStatus, calculateMultipleItemsStatus } from './itemStatus'
import type { ItemValidation } from './rows'

const row = (id: number, more: object = {}) => ({
  entity: { plannedSize1: 10, ...more },
  rowId: `ORDER_${id}`,
})
const asPlanned = { quantity1: 10, quantity2: 0, quantity3: 0 }

test.each<[string, ItemValidation | undefined, string]>([
  ['nothing', undefined, 'UNTOUCHED'],
  ['a check', true, 'OK'],
  ['a reason of the delivery', { reason1: 12 }, 'OK'],
  ['the planned quantities', asPlanned, 'OK'],
  ['a missing quantity', { quantity1: 10 }, 'OK'],
  ['damaged goods', { ...asPlanned, damaged2: 1 }, 'EDITED'],
  ['another quantity', { ...asPlanned, quantity1: 9 }, 'EDITED'],
  ['a refusal', false, 'REMOVED'],
  ['a refusal with a reason', 12, 'REMOVED'],
])('%s makes an item %s', (_, validation, status) => {
  const validations: Table<ItemValidation> = validation === undefined ? {} : { ORDER_1: validation }
  expect(calculateItemStatus(row(1), validations)).toBe(status)
})

test('an item follows another app where the driver said nothing', () => {
  expect(calculateItemStatus(row(1, { fromIntegration: true }), {})).toBe('INTEGRATION')
})

test.each([
  [{}, 'UNTOUCHED'],
  [{ ORDER_1: true }, 'EDITED'],
  [{ ORDER_1: false, ORDER_2: 4 }, 'REMOVED'],
])('items with the checks %j are %s together', (validations, status) => {
  expect(calculateMultipleItemsStatus([row(1, { fromIntegration: true }), row(2)], validations)).toBe(status)
})

test('a group without items is untouched', () => {
  expect(calculateMultipleItemsStatus([], {})).toBe('UNTOUCHED')
})
