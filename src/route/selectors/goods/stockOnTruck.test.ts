import { expect, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import { updateEntities } from '../../actions'
import { load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../testRecords'
import { convertStockUnits } from './stock'
import { getStockFromActiveLineItems, getStockFromStopsDeliveredOrInProgress } from './stockOnTruck'

const CS = { id: 1, key: 'CS', preferredSize: 1 } as const
const UN = { id: 2, key: 'UN', preferredSize: 2 } as const

test('packages are opened when loose units run out, and made as far as there are crates', () => {
  const units = { baseUnit: UN, secondaryUnit: CS, secondaryQty: 12 }
  const crate = { id: 9, baseUnit: { id: 3, preferredSize: 1 } } as const
  const bottles = { ...units, secondaryCompound: crate, secondaryCompoundQty: 1 }
  const stock = [
    { id: 1, ...units, stockSize1: 4, stockSize2: -5 },
    { id: 2, ...bottles, stockSize1: 0, stockSize2: 40 },
    { ...crate, stockSize1: 2 },
  ]
  expect(convertStockUnits(stock, new Map())).toMatchObject([
    { id: 1, stockSize1: 3, stockSize2: 7 },
    { id: 2, stockSize1: 2, stockSize2: 16 },
    { id: 9, stockSize1: 0 },
  ])
})

test.each([
  [
    'crates that nobody counts',
    { baseUnit: UN, secondaryUnit: CS, secondaryQty: 12, secondaryCompound: { id: 9 } },
    5,
  ],
  ['pieces that come in no packages', { baseUnit: CS, secondaryQty: 1 }, -3],
])('packages stay as they are: %s', (_, sku, stockSize1) => {
  const entry = { id: 1, ...sku, stockSize1, stockSize2: 0 }
  expect(convertStockUnits([entry], new Map())).toEqual([entry])
})

test('a delivery changes only the products of its stop', () => {
  const stops = [1, 2].map(id =>
    makeStop(id, {
      orders: [makeOrder(id, { lineItems: [makeLineItem(id, { sku: { id, key: `${id}` } })] })],
    }),
  )
  const before = reduceAll(undefined, load(makeRoute(stops)))
  const after = reduceAll(before, updateEntities({ lineItems: { 1: { actualSize1: 4 } } }))
  const [first, second] = getStockFromActiveLineItems(stateWith({ route: before }))
  const [changed, same] = getStockFromActiveLineItems(stateWith({ route: after }))
  expect([first?.stockSize1, changed?.stockSize1]).toEqual([10, 6])
  expect(same).toBe(second)
})

test('what lies beside the orders is for sale only where the company allows it', () => {
  const sku = { id: 7, key: '0007', baseUnit: CS }
  const left = makeStop(1, {
    actualDeparture: '2024-05-10T08:00:00.000Z',
    orders: [makeOrder(10, { lineItems: [makeLineItem(100, { sku, actualSize1: 6 })] })],
  })
  const additionalMaterials = [{ id: 1, sku, sizeAlias: CS, quantity: 5 }]
  const route = reduceAll(undefined, load(makeRoute([left], { additionalMaterials })))
  const { configuration } = stateWith({})
  const countLeft = (allowAdditionalMaterial: boolean) => {
    const deliverySkuAvailability = { allowAdditionalMaterial }
    const state = stateWith({ configuration: { ...configuration, deliverySkuAvailability }, route })
    return getStockFromStopsDeliveredOrInProgress(state).map(({ stockSize1 }) => stockSize1)
  }
  expect([countLeft(false), countLeft(true)]).toEqual([[4], [9]])
})
