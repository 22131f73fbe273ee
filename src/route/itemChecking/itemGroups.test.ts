import { expect, test } from 'vitest'
import { type ItemCheckingArguments, startItemChecking } from './itemGroups'

const cola = { id: 7, key: 'COLA', brand: 'Fizz' }
const beer = { id: 8, key: 'BEER', brand: 'Unlisted' }
const tables = {
  route: { id: 1, plannedSize1: 99 },
  stops: { 5: { id: 5, orders: [11, 12, 99] } },
  orders: { 11: { id: 11, lineItems: [101, 102] }, 12: { id: 12, lineItems: [103, 99] } },
  lineItems: {
    101: { id: 101, sku: cola, plannedSize1: 5, actualSize1: 5 },
    102: { id: 102, sku: beer, plannedSize1: 3, actualPickupSize1: 2 },
    103: { id: 103, plannedSize1: 4 },
  },
  manifests: { 201: { id: 201, sku: cola } },
  brands: { Fizz: { id: 'Fizz', description: 'Fizz & Co' } },
  transports: { 3: { id: 3, stops: [5], orders: [11], lineItems: [101], manifests: [201] } },
}

/** The groups with their items. */
const group = (option: string, given: ItemCheckingArguments) => {
  const groups = startItemChecking({ ...given, groupOptions: [option] })[option]?.groups ?? {}
  return Object.fromEntries(Object.values(groups).map(({ rowId, items }) => [rowId, Object.keys(items)]))
}

test.each<[string, ItemCheckingArguments['detailLevel'], object]>([
  ['ORDER', 'LINE_ITEM', { ORDER_11: ['LINE_ITEM_101', 'LINE_ITEM_102'], ORDER_12: ['LINE_ITEM_103'] }],
  ['STOP', 'LINE_ITEM', { STOP_5: ['LINE_ITEM_101', 'LINE_ITEM_102', 'LINE_ITEM_103'] }],
  ['STOP', 'ORDER', { STOP_5: ['ORDER_11', 'ORDER_12'] }],
  ['SKU', 'LINE_ITEM', { SKU_7: ['LINE_ITEM_101'], SKU_8: ['LINE_ITEM_102'], 'SKU_N/A': ['LINE_ITEM_103'] }],
  ['BRAND', 'MANIFEST', { BRAND_Fizz: ['MANIFEST_201'] }],
  ['TRANSPORT', 'STOP', { TRANSPORT_3: ['STOP_5'] }],
  ['TRANSPORT', 'MANIFEST', { TRANSPORT_3: ['MANIFEST_201'] }],
  ['ORDER', 'ORDER', { ROUTE_1: ['ORDER_11', 'ORDER_12'] }],
  ['SKU', 'STOP', { ROUTE_1: ['STOP_5'] }],
])('%s groups of %s', (option, detailLevel, expected) => {
  expect(group(option, { ...tables, detailLevel })).toEqual(expected)
})

test('there are no groups without a route, or without what they are made of', () => {
  expect(startItemChecking({ ...tables, groupOptions: [] })).toEqual({})
  expect(group('ORDER', { ...tables, route: undefined })).toEqual({})
  expect(group('TRANSPORT', { ...tables, transports: undefined })).toEqual({})
})

test('a group sums what is planned; nothing counts as delivered yet', () => {
  const groupings = startItemChecking({ ...tables, groupOptions: ['ORDER', 'BRAND'] })
  expect(groupings.ORDER?.groups.ORDER_11).toMatchObject({
    type: 'ORDER',
    entity: { id: 11, plannedSize1: 8, actualSize1: 0, actualPickupSize1: 2 },
    items: { LINE_ITEM_101: { entity: tables.lineItems[101], groupRowId: 'ORDER_11', type: 'LINE_ITEM' } },
  })
  expect(groupings.BRAND?.groups.BRAND_Fizz?.entity).toMatchObject({
    description: 'Fizz & Co',
    plannedSize1: 5,
  })
  expect(groupings.BRAND?.groups.BRAND_Unlisted?.entity.id).toBe('N/A')
})
