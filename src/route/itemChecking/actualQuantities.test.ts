import { describe, expect, test } from 'vitest'
import { updateEntityActuals } from './actualQuantities'
import type { ItemValidation } from './rows'

const reasons = [
  { id: 4, shorts: true },
  { id: 5, over: true, damaged: true },
  { id: 6, delivery: true },
  { id: 7, pickup: true },
]
const piece = { id: 1, key: 'UN' }

const toItems = (entities: readonly { readonly id: number }[], type = 'LINE_ITEM') =>
  Object.fromEntries(
    entities.map(entity => [`${type}_${entity.id}`, { entity, type, rowId: `${type}_${entity.id}` }]),
  )

const update = (entities: readonly { readonly id: number }[], given: object = {}) =>
  updateEntityActuals({
    selectedStops: [],
    selectedStopOrders: {},
    items: toItems(entities),
    validations: {},
    reasons,
    detailLevel: 'LINE_ITEM',
    mustConfirmDeliveries: false,
    ...given,
  })

/** What's left of a row without what is 0, null or known before. */
const outcome = (row: object = {}) =>
  Object.fromEntries(Object.entries(row).filter(([field, value]) => value && !/^(id|planned)/.test(field)))

describe('what was really done with an item', () => {
  const delivery = { id: 1, plannedSize1: 10, actualSize1: 1, shortReasonCode: { id: 9 } }
  const pickup = { id: 1, plannedPickupSize1: 10 }
  const both = { id: 1, plannedSize1: 10, plannedPickupSize1: 2 }
  const edit = (quantity1: number, more: object = {}) => ({ quantity1, quantity2: 0, quantity3: 0, ...more })

  test.each<[string, object, ItemValidation | undefined, object]>([
    ['unchecked, so as planned', { plannedSize1: 10 }, undefined, { actualSize1: 10, byPlan: true }],
    ['checked', delivery, true, { actualSize1: 10, byPlan: true }],
    ['checked with a reason', delivery, { reason1: 6 }, { actualSize1: 10, deliveryReasonCode: { id: 6 } }],
    [
      'picked up with a reason',
      pickup,
      { reason1: 7 },
      { actualPickupSize1: 10, pickupReasonCode: { id: 7 } },
    ],
    ['checked, but never planned', { actualSize1: 3 }, true, { actualSize1: 3 }],
    [
      'checked with a reason, but never planned',
      { actualSize1: 3 },
      { reason1: 6 },
      { actualSize1: 3, deliveryReasonCode: { id: 6 } },
    ],
    ['fewer', delivery, edit(8, { reason1: 4 }), { actualSize1: 8, shortReasonCode: { id: 4 } }],
    ['more, with a reason for fewer', delivery, edit(12, { reason1: 4 }), { actualSize1: 12 }],
    [
      'some damaged',
      delivery,
      edit(10, { damaged1: 3, reason2: 5 }),
      { actualSize1: 10, damagedSize1: 3, damagedReasonCode: { id: 5 } },
    ],
    ['fewer picked up', pickup, edit(8), { actualPickupSize1: 8 }],
    [
      'all damaged',
      { ...pickup, allDamaged: true },
      true,
      { actualPickupSize1: 10, damagedSize1: 10, byPlan: true },
    ],
    ['refused', delivery, false, {}],
    ['refused with a reason', delivery, 4, { shortReasonCode: { id: 4 } }],
    ['refused with a reason for something else', delivery, 5, {}],
    ['delivered and picked up', both, true, { actualSize1: 10, actualPickupSize1: 2, byPlan: true }],
    ['delivered short, and picked up', both, edit(9), { actualSize1: 9, actualPickupSize1: 2 }],
  ])('%s', (_, entity, validation, expected) => {
    const validations = validation === undefined ? {} : { LINE_ITEM_1: validation }
    const unreportedChecks = Object.keys(validations)
    const { lineItems } = update([{ id: 1, ...entity }], { validations, unreportedChecks }).update
    expect(outcome(lineItems?.[1])).toEqual(expected)
  })

  test.each([
    ['unchecked where each delivery must be confirmed', {}, { mustConfirmDeliveries: true }],
    ['delivered through another app', { fromIntegration: true }, {}],
    ['counted on another phone', {}, {}],
    ['refused on another phone', { actualSize1: 0 }, {}],
    ['checked, which the office has heard', {}, { validations: { LINE_ITEM_1: true } }],
  ])('%s: it keeps what it has', (_, more, given) => {
    const done = { actualSize1: 3, damagedSize1: 1, shortReasonCode: { id: 9 } }
    const { lineItems } = update([{ ...delivery, ...done, ...more }], given).update
    expect(outcome(lineItems?.[1])).toEqual(outcome({ ...done, ...more }))
  })
})

test('orders and each stop of the row have the sums of their own', () => {
  const lines = [
    { id: 101, plannedSize2: 4, size2AliasConfig: piece },
    { id: 102, plannedSize1: 6, size1AliasConfig: piece },
    { id: 201, plannedSize1: 5, size1AliasConfig: piece },
  ]
  const selectedStops = [
    { id: 1, orders: [10, 11] },
    { id: 2, orders: [20] },
  ]
  const selectedStopOrders = {
    10: { id: 10, lineItems: [101, 102], shortReasonCode: { id: 9 }, damagedSize1: 1 },
    11: { id: 11, plannedSize1: 3, size1AliasConfig: piece },
    20: { id: 20, lineItems: [201] },
  }
  const {
    update: { stops, orders, lineItems },
  } = update(lines, {
    selectedStops,
    selectedStopOrders,
    validations: { LINE_ITEM_102: false },
  })
  expect(stops).toMatchObject({
    1: { plannedSize1: 13, actualSize1: 4, size1AliasConfig: 1 },
    2: { plannedSize1: 5, actualSize1: 5 },
  })
  expect(orders).toMatchObject({
    10: { plannedSize1: 10, actualSize1: 4, damagedSize1: 1 },
    // Nothing of it can be checked: it isn't planned any less for that.
    11: { plannedSize1: 3, actualSize1: 0 },
    20: { actualSize1: 5 },
  })
  expect(orders?.[10]).not.toHaveProperty('shortReasonCode')
  expect(lineItems?.[101]).toMatchObject({ actualSize2: 4, size2AliasConfig: 1, shortReasonCode: null })
})

test('orders can be checked as a whole, and so can stops', () => {
  const entities = [{ id: 10, key: 'K', plannedSize1: 4 }]
  const byOrder = update(entities, {
    items: toItems(entities, 'ORDER'),
    detailLevel: 'ORDER',
    selectedStops: [{ id: 1, orders: [10] }],
    validations: { ORDER_10: 4 },
  })
  expect(byOrder.update).toMatchObject({ stops: { 1: { plannedSize1: 4, actualSize1: 0 } } })
  expect(Object.keys(byOrder.update)).toEqual(['stops', 'orders'])
  const byStop = update(entities, { detailLevel: 'STOP' })
  expect([Object.keys(byStop.update), byStop.deliveryDetails]).toEqual([['stops'], []])

  const [sent] = byOrder.deliveryDetails
  expect(sent).toMatchObject({
    id: 10,
    key: 'K',
    plannedSize1: 4,
    actualSize1: 0,
    shortReasonCode: { id: 4 },
  })
  expect(Object.keys(sent ?? {}).filter(field => /Alias|over|damagedReason/.test(field))).toEqual([])
})
