import { expect, test } from 'vitest'
import type { RouteRecord } from './records'
import { normalizeOrder, normalizePaymentMethods, normalizeRoute } from './schemas'

const shop = { id: 1, key: 'SHOP', consignees: [{ id: 5, name: 'Jo' }] }

const route: RouteRecord = {
  id: 9,
  stops: [
    {
      id: 11,
      key: 'A',
      location: shop,
      orders: [
        {
          id: 21,
          number: 'N1',
          paymentMethod: { id: 3 },
          orderClass: { id: 2 },
          lineItems: [{ id: 31, sku: { id: 41, key: 'COLA' }, size1AliasConfig: { id: 51, key: 'CASE' } }],
        },
        { id: 22, lineItems: [{ id: 32, sku: { id: 41, brand: 'Fizz' } }] },
      ],
    },
    {
      id: 12,
      key: 'B',
      location: {
        id: 2,
        consignees: [{ id: 5, jobTitle: 'Clerk' }],
        timeWindowType: { id: 6, enabled: true, timeWindowTypeDays: [{ id: 61, monday: true }] },
      },
      stopEtaListeners: [
        { id: 71, route: { id: 99, driverAssignments: [{ id: 81, driver: { id: 91, name: 'Bo' } }] } },
      ],
    },
  ],
  origin: { id: 1, description: 'Shop and depot' },
  helperAssignments: [{ id: 82, helper: { id: 92, name: 'Cy' } }],
}

test('a route in tables', () => {
  expect(normalizeRoute(route)).toEqual({
    result: 9,
    entities: {
      routes: {
        9: { id: 9, stops: [11, 12], origin: 1, helperAssignments: [82] },
        99: { id: 99, driverAssignments: [81], etaRoute: true },
      },
      stops: {
        11: { id: 11, key: 'A', location: 1, orders: [21, 22] },
        12: { id: 12, key: 'B', location: 2, stopEtaListeners: [71] },
      },
      orders: {
        21: { id: 21, number: 'N1', paymentMethod: 3, orderClass: { id: 2 }, lineItems: [31], stopId: 11 },
        22: { id: 22, lineItems: [32], stopId: 11 },
      },
      lineItems: {
        31: { id: 31, sku: 41, size1AliasConfig: 51, orderId: 21, orderClassId: 2, orderNumber: 'N1' },
        32: { id: 32, sku: 41, orderId: 22 },
      },
      skus: { 41: { id: 41, key: 'COLA', brand: 'Fizz' } },
      sizeAliases: { 51: { id: 51, key: 'CASE' } },
      locations: {
        1: { id: 1, key: 'SHOP', description: 'Shop and depot', consignees: [5] },
        2: { id: 2, consignees: [5], timeWindowType: { id: 6, enabled: true, timeWindowTypeDays: [61] } },
      },
      consignees: { 5: { id: 5, name: 'Jo', jobTitle: 'Clerk', locations: [1, 2] } },
      timeWindows: { 61: { id: 61, monday: true } },
      stopEtaListeners: { 71: { id: 71, route: 99 } },
      driverAssignments: { 81: { id: 81, driver: 91 } },
      helperAssignments: { 82: { id: 82, helper: 92 } },
      drivers: { 91: { id: 91, name: 'Bo' }, 92: { id: 92, name: 'Cy', helperAssignment: 82 } },
    },
  })
})

test('what was sent stays as it was', () => {
  const before = structuredClone(route)
  normalizeRoute(route)
  expect(route).toEqual(before)
})

test('records without an id are left out, empty relations stay', () => {
  const answer = { additionalMaterials: [{ sizeAlias: { preferredSize: 1 } }], origin: null }
  expect(normalizeRoute({ id: 9, ...answer } as unknown as RouteRecord)).toEqual({
    result: 9,
    entities: { routes: { 9: { id: 9, additionalMaterials: [], origin: null } } },
  })
  expect(normalizeRoute({} as RouteRecord)).toEqual({ result: undefined, entities: {} })
})

test('a customer who comes again with less keeps what was told before', () => {
  const bare = { id: 1, locationPaymentMethods: [], timeWindowType: { id: 6 } }
  const full = {
    id: 1,
    locationPaymentMethods: [{ id: 3, limit: 5000 }],
    timeWindowType: { id: 6, enabled: true },
  }
  const stops = [bare, full, bare].map((location, id) => ({ id, key: `S${id}`, location }))
  const { entities } = normalizeRoute({ id: 9, stops } as unknown as RouteRecord)
  expect(entities.locations).toEqual({ 1: full })
})

test('an order that is in tables already', () => {
  const order = { id: 21, stopId: 11, paymentMethod: 3, lineItems: [31] }
  expect(normalizeOrder(order as never).entities.orders).toEqual({ 21: order })
})

test('payment methods that lead to each other', () => {
  const methods = [
    { id: 1, key: 'CASH', paymentMethodsTo: [{ id: 2 }] },
    { id: 2, key: 'CHECK' },
  ]
  expect(normalizePaymentMethods(methods)).toEqual({
    result: [1, 2],
    entities: {
      paymentMethods: { 1: { id: 1, key: 'CASH', paymentMethodsTo: [2] }, 2: { id: 2, key: 'CHECK' } },
    },
  })
})

test('ids that every record has a field for', () => {
  const named = (id: string) => ({ id, key: id })
  for (const id of ['__proto__', 'constructor', 'toString']) {
    const order = { id: 21, lineItems: [{ id: 31, sku: named(id) }] }
    const { skus } = normalizeOrder(order as never).entities
    expect(Object.entries(skus ?? {})).toEqual([[id, named(id)]])
  }
  expect('key' in {}).toBe(false)
})
