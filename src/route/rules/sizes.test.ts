import { describe, expect, test } from 'vitest'
import type { Sizes } from '../../server/records'
import {
  getDeliveryStatusLabel,
  isNotDelivered,
  isPartiallyDelivered,
  isShortDelivered,
} from './deliveryOutcome'
import {
  getEntitySizes,
  getFirstActualSize,
  getFirstPlannedSize,
  getFirstPlannedSlot,
  hasNoQuantities,
} from './sizes'

const outcomes = { isShortDelivered, isPartiallyDelivered, isNotDelivered, getDeliveryStatusLabel }
const zero = { actualSize1: 0, actualSize2: 0, actualSize3: 0 }

test.each<[string, Sizes, readonly (keyof typeof outcomes)[], string]>([
  ['nothing planned', {}, [], ''],
  ['4 of 10', { plannedSize1: 10, actualSize1: 4 }, ['isShortDelivered', 'isPartiallyDelivered'], 'EDITED'],
  ['10 of 10', { plannedSize2: 10, actualSize2: 10 }, [], 'OK'],
  ['12 of 10', { plannedSize1: 10, actualSize1: 12 }, [], 'OK'],
  [
    'no cases and all bottles',
    { plannedSize1: 4, plannedSize2: 3, ...zero, actualSize2: 3 },
    ['isShortDelivered', 'isPartiallyDelivered'],
    'EDITED',
  ],
  ['0 of 10', { plannedSize1: 10, ...zero }, ['isShortDelivered', 'isNotDelivered'], ''],
  ['10, not recorded yet', { plannedSize1: 10 }, ['isShortDelivered'], ''],
  [
    'a pickup of 1 of 2',
    { plannedPickupSize1: 2, actualPickupSize1: 1, ...zero },
    ['isPartiallyDelivered'],
    '',
  ],
  [
    'a pickup of 0 of 2',
    { plannedPickupSize1: 2, actualPickupSize1: 0, actualPickupSize2: 0, actualPickupSize3: 0 },
    ['isNotDelivered'],
    '',
  ],
])('the outcome of %s', (_, item, expected, label) => {
  const { getDeliveryStatusLabel: getLabel, ...tests } = outcomes
  expect(Object.entries(tests).flatMap(([name, holds]) => (holds(item) ? [name] : []))).toEqual(expected)
  expect(getLabel(item)).toBe(label)
})

describe('the slot in use', () => {
  test.each([
    [{ plannedSize2: 5, actualSize2: 3, size2AliasConfig: 'CS' }, [5, 3, 'CS']],
    [{ plannedSize1: 1, plannedPickupSize1: 2, size1Alias: 'UN' }, [1, 0, 'UN']],
    [{ plannedPickupSize2: 4, actualPickupSize2: 4 }, [4, 4, undefined]],
    [{ actualPickupSize3: 6, size3Alias: 'UN' }, [0, 6, 'UN']],
  ])('%j', (item, expected) => {
    const { plannedSize, actualSize, sizeAlias } = getFirstPlannedSlot<string>(item)
    expect([plannedSize, actualSize, sizeAlias]).toEqual(expected)
  })

  test('what was done comes from the deliveries, then from the pickups', () => {
    const item = { actualSize3: 2, actualPickupSize1: 1 }
    expect(getFirstActualSize(item)).toBe(2)
    expect(getFirstActualSize({ ...item, actualSize3: 0 })).toBe(1)
    expect(getFirstActualSize({ ...item, actualSize3: 0 }, true)).toBe(0)
  })
})

test('sizes are those of the delivery, or else of the pickup', () => {
  const pickup = { plannedPickupSize1: 2, actualPickupSize1: 1 }
  const none = { plannedSize1: 0, plannedSize2: 0, plannedSize3: 0, ...zero }
  expect(getEntitySizes(pickup)).toEqual({ ...none, plannedSize1: 2, actualSize1: 1 })
  expect(getEntitySizes({ ...pickup, plannedSize3: 7 })).toEqual({ ...none, plannedSize3: 7 })
})

test('invoices leave out the second slot', () => {
  expect(getFirstPlannedSize({ plannedSize2: 5, plannedSize3: 1 })).toBe(1)
  expect(getFirstPlannedSize({ plannedSize1: 4, plannedPickupSize1: 3 })).toBe(3)
})

test('a row without quantities may have planned pickups and damaged goods', () => {
  expect(hasNoQuantities({ plannedPickupSize1: 3, damagedSize1: 1 })).toBe(true)
  expect(hasNoQuantities({ stockSize2: -1 })).toBe(false)
})
