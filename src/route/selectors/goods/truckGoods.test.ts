import { describe, expect, it, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { LineItemRecord, RouteRecord } from '../../../server/records'
import type { Action } from '../../../store/action'
import { createNewConsignedSkus } from '../../actions'
import {
  getAdditionalMaterialsData,
  getHolderMaterialsData,
  getItemsRemainingOnEquipmentBySku,
} from '../../selectors'
import { load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../testRecords'

const [cases, units] = [
  { id: 1, key: 'CS', preferredSize: 1 },
  { id: 2, key: 'UN', preferredSize: 2, icon: 'unit' },
] as const
const water = { id: 7, key: '0007', description: 'Water' }

const routeOf = (
  line: Partial<LineItemRecord>,
  fields: Partial<RouteRecord> = {},
  ...driverDid: Action[]
) => {
  const orders = [makeOrder(10, { lineItems: [makeLineItem(100, line)] })]
  return stateWith({
    route: reduceAll(undefined, load(makeRoute([makeStop(1, { orders })], fields)), ...driverDid),
  })
}

describe('what is left on the truck', () => {
  const lend = (actualSize1: number) =>
    createNewConsignedSkus(1, { 7: { id: 7, sku: water, actualSize1, size1Alias: cases } })
  const loan = { id: 70, sku: water, size1Alias: cases, plannedSize1: 6, actualSize1: 4 }
  const pickup = { plannedSize1: 0, plannedPickupSize1: 5, actualPickupSize1: 5 }

  const bothUnits = { size1AliasConfig: cases, size2AliasConfig: units }
  const packed = { ...bothUnits, sku: { ...water, baseUnit: units, secondaryUnit: cases, secondaryQty: 12 } }

  it.each<[string, ReturnType<typeof routeOf>, readonly number[]]>([
    ['was not delivered', routeOf({ actualSize1: 7 }), [3]],
    [
      'was not delivered, in each unit',
      routeOf({ ...bothUnits, actualSize1: 8, plannedSize2: 4, actualSize2: 1 }),
      [2, 3],
    ],
    ['is in an opened case', routeOf({ ...packed, plannedSize1: 5, actualSize2: 2 }), [4, 10]],
    [
      'is loose, after a case was made of the rest',
      routeOf({ ...packed, plannedSize1: 0, plannedSize2: 20, actualSize1: 1 }),
      [8],
    ],
    ['nothing when more was sold', routeOf({ ...packed, plannedSize1: 1, actualSize2: 13 }), []],
    ['came back', routeOf(pickup), [5]],
    [
      'came back, in each unit',
      routeOf({ ...bothUnits, ...pickup, plannedPickupSize2: 3, actualPickupSize2: 3 }),
      [5, 3],
    ],
    [
      'came back where something else was delivered',
      routeOf({ actualSize1: 10, plannedPickupSize1: 2, actualPickupSize1: 2 }),
      [2],
    ],
    ['came back from a loan', routeOf({ actualSize1: 10 }, { consignedSkus: [loan] }), [4]],
    [
      'not a loan of today',
      routeOf({ actualSize1: 10 }, { consignedSkus: [{ ...loan, newRouteConsignedSku: true }] }),
      [],
    ],
    ['less what was lent', routeOf({ actualSize1: 7 }, {}, lend(1)), [2]],
    ['nothing when more was lent', routeOf({ actualSize1: 7 }, {}, lend(5)), []],
  ])('%s', (_, state, quantities) => {
    const items = getItemsRemainingOnEquipmentBySku(state)
    const sizes = items.flatMap(item => [item.plannedSize1, item.plannedSize2, item.plannedSize3])
    expect(sizes.filter(Boolean)).toEqual(quantities)
  })
})

test.each([
  ['though loose bottles are counted before them', {}, { plannedSize1: 84, size1AliasConfig: units }],
  [
    'less the case that was never loaded',
    { quantity: 1, sizeAlias: cases },
    { plannedSize2: 6, size2AliasConfig: cases },
  ],
])('empties come back for full cases, %s', (_, notLoaded, left) => {
  const packed = { baseUnit: units, secondaryUnit: cases, secondaryQty: 12 }
  const line = { sku: { ...water, ...packed }, size1AliasConfig: units, plannedSize1: 3, actualSize1: 3 }
  const full = { size2AliasConfig: cases, plannedSize2: 7, actualSize2: 7 }
  const notLoadedSkus = [{ id: 1, sku: { id: 8, key: '8', ...packed }, ...notLoaded }]
  const state = routeOf({ ...line, ...full }, { notLoadedSkus })
  const { entities } = state.route.entities
  const skuSizeConversions = { 1: { id: 1, qty: 12, sku: 7, skuChild: 8, sizeAlias: 2 } }
  const route = {
    ...state.route,
    entities: { ...state.route.entities, entities: { ...entities, skuSizeConversions } },
  }
  expect(getItemsRemainingOnEquipmentBySku({ ...state, route })).toMatchObject([{ id: 8, ...left }])
})

test('materials of one product and unit make one row', () => {
  const state = routeOf(
    {},
    {
      additionalMaterials: [
        { id: 1, sku: water, sizeAlias: units, quantity: 5 },
        { id: 2, sku: water, sizeAlias: cases, quantity: 3 },
        { id: 3, sku: water, sizeAlias: cases, quantity: 1 },
      ],
    },
  )
  expect(getAdditionalMaterialsData(state)).toEqual([
    { id: '7_2', boldTitle: '7', normalTitle: 'Water', unit: 'UN', titleNumber: 5 },
    { id: '7_1', boldTitle: '7', normalTitle: 'Water', unit: 'CS', titleNumber: 4 },
  ])
})

test('packaging is listed by transport, first what has none', () => {
  const material = (id: number, key: string, transport?: string) => ({
    id,
    sku: { id: 100 + id, key },
    size1Quantity: id,
    ...(transport && { transport: { id: transport.length, key: transport } }),
  })
  const state = routeOf(
    {},
    {
      holderMaterials: [
        material(1, '9', 'TT'),
        material(2, '1', 'TT'),
        material(3, '5', 'T'),
        material(4, '8'),
      ],
    },
  )
  expect(getHolderMaterialsData(state).map(({ plannedSize1 }) => plannedSize1)).toEqual([4, 3, 2, 1])
})
