import { describe, expect, it, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { LineItemRecord } from '../../../server/records'
import { confirmPickupOrderDetailsWithMultipleUnits, selectStop, updateEntities } from '../../actions'
import {
  getImplicitItemsFromStopLineItems,
  getNewPickupOrderDetailsWithMultipleUnits,
  getPickupDifferencesForReport,
  getPickupLineItemsDifferencesGrouped,
} from '../../selectors'
import { load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../testRecords'

const [crates, units] = [
  { id: 1, key: 'CR', preferredSize: 1 },
  { id: 2, key: 'UN', preferredSize: 2 },
] as const
const water = { id: 7, key: '7' }
/** It comes back in crates of twelve. */
const bottle = {
  id: 8,
  key: '8',
  description: 'Bottle',
  baseUnit: units,
  secondaryUnit: crates,
  secondaryQty: 12,
}

/** With each water come four bottles, and one more. */
function atStop(lines: readonly Partial<LineItemRecord>[]) {
  const lineItems = lines.map((line, index) => makeLineItem(100 + index, { sku: water, ...line }))
  const others = [makeLineItem(200, { sku: bottle })]
  const route = reduceAll(
    undefined,
    load(
      makeRoute([
        makeStop(1, { orders: [makeOrder(10, { lineItems })] }),
        makeStop(2, { orders: [makeOrder(20, { lineItems: others })] }),
      ]),
    ),
    selectStop({ id: 1, key: 'S1' }),
  )
  const conversion = { sku: 7, skuChild: 8, sizeAlias: 2 }
  const skuSizeConversions = { 1: { id: 1, qty: 4, ...conversion }, 2: { id: 2, qty: 1, ...conversion } }
  return {
    ...route,
    entities: {
      ...route.entities,
      skuPrices: { 8: { price: 6, appliedTax: 0, tax: 0 } },
      entities: { ...route.entities.entities, skuSizeConversions },
    },
  }
}

describe('packaging that should come back', () => {
  it.each<[string, readonly Partial<LineItemRecord>[], crates: number | undefined, loose?: number]>([
    ['for what was delivered', [{ actualSize1: 3 }, { actualSize1: 2 }], 2, 1],
    ['none when nothing was', [{ actualSize1: 0 }, { actualSize2: 5 }], undefined],
    ['less what the customer got of it', [{ actualSize1: 5 }, { actualSize1: 1, sku: bottle }], 1, 1],
    ['none when they got more', [{ actualSize1: 1 }, { actualSize1: 1, sku: bottle }], undefined],
  ])('%s', (_, lines, plannedSize1, plannedSize2) => {
    expect(getImplicitItemsFromStopLineItems(stateWith({ route: atStop(lines) }))).toMatchObject(
      plannedSize1 === undefined ? [] : [{ id: 8, plannedSize1, plannedSize2, size1Alias: crates }],
    )
  })
})

describe('what the driver counts', () => {
  const arrived = atStop([{ actualSize1: 5 }])
  const count = (firstQuantity: number, secondQuantity: number) =>
    confirmPickupOrderDetailsWithMultipleUnits({ 8: { firstQuantity, secondQuantity } })

  test('is as expected until something is counted, also when more was delivered meanwhile', () => {
    const none = { exceedingItems: [], missingItems: [] }
    expect(getPickupLineItemsDifferencesGrouped(stateWith({ route: arrived }))).toEqual(none)
    const more = stateWith({
      route: reduceAll(arrived, updateEntities({ lineItems: { 100: { actualSize1: 9 } } })),
    })
    expect(getNewPickupOrderDetailsWithMultipleUnits(more)).toMatchObject([
      { firstQuantity: 3, secondQuantity: 9 },
    ])
    expect(getPickupLineItemsDifferencesGrouped(more)).toEqual(none)
  })

  test('is counted anew when something else was delivered than was expected then', () => {
    const counted = { firstQuantity: 1, secondQuantity: 1 }
    const route = reduceAll(
      arrived,
      confirmPickupOrderDetailsWithMultipleUnits({ 8: { ...counted, expected: 25 } }),
    )
    expect(getNewPickupOrderDetailsWithMultipleUnits(stateWith({ route }))).toMatchObject([counted])
    const more = reduceAll(route, updateEntities({ lineItems: { 100: { actualSize1: 9 } } }))
    expect(getNewPickupOrderDetailsWithMultipleUnits(stateWith({ route: more }))).toMatchObject([
      { firstQuantity: 3, secondQuantity: 9 },
    ])
  })

  test('otherwise is a difference, in loose pieces and in money', () => {
    const state = stateWith({ route: reduceAll(arrived, count(1, 1)) })
    expect(getPickupLineItemsDifferencesGrouped(state)).toMatchObject({
      exceedingItems: [],
      missingItems: [{ expected: 25, collected: 13 }],
    })
    expect(getPickupDifferencesForReport(state)).toMatchObject({
      plannedMaterials: [
        { key: '8', plannedSize1: 2, collectedSize1: 1, collectedSize2: 1, totalPrice: 6.5 },
      ],
      differences: [{ description: 'Bottle' }],
      sumTotalPricePlanned: 12.5,
      sumTotalPriceColected: 6.5,
    })
  })
})
