import { expect, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import { updateEntities } from '../../actions'
import { load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../testRecords'
import { getStockFromActiveLineItems, getStockFromStopsDeliveredOrInProgress } from './stockOnTruck'

const CS = { id: 1, key: 'CS', preferredSize: 1 } as const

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
