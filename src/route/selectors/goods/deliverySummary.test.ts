import { describe, expect, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { StopRecord } from '../../../server/records'
import {
  canceledProductsSelectors,
  getFullyDeliveredSize,
  getFullyDeliveredStops,
  getShortDeliveredLineItems,
  getShortDeliveredLineItemsSize,
  getShortDeliveredOrders,
  getShortDeliveredStops,
  hasAvailableItems,
} from '../../selectors'
import { load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../testRecords'

/** Ten cases were planned. */
const doneStop = (id: number, actualSize1: number, fields: Partial<StopRecord> = {}) =>
  makeStop(id, {
    actualDeparture: '2024-05-10T08:00:00.000Z',
    orders: [makeOrder(id * 10, { lineItems: [makeLineItem(id * 100, { actualSize1 })] })],
    ...fields,
  })
const routeOf = (...stops: readonly StopRecord[]) =>
  stateWith({ route: reduceAll(undefined, load(makeRoute(stops))) })
const idsOf = (items: readonly { readonly id: number }[]) => items.map(({ id }) => id)

describe('what became of the goods', () => {
  const state = routeOf(
    doneStop(1, 10),
    doneStop(2, 7),
    doneStop(3, 0, { redeliveryStop: { id: 9 } }),
    makeStop(4),
  )

  test('a stop that is visited again, or is still to come, is not short', () => {
    expect(idsOf(getShortDeliveredStops(state))).toEqual([2])
    expect(idsOf(getShortDeliveredOrders(state))).toEqual([20])
    expect(idsOf(getShortDeliveredLineItems(state))).toEqual([200])
    expect(idsOf(getFullyDeliveredStops(state))).toEqual([1, 3])
  })

  test('the quantities are those of the line items', () => {
    expect(getShortDeliveredLineItemsSize(state)).toBe(3)
    expect(getFullyDeliveredSize(state)).toBe(10)
    expect(hasAvailableItems(state)).toBe(true)
  })

  test('the list of missing goods can be grouped by what it has', () => {
    expect(canceledProductsSelectors.getICGroupOptions(state)).toEqual(['ORDER', 'BRAND', 'SKU', 'STOP'])
    expect(canceledProductsSelectors.getICTables(state)).toMatchObject({ lineItems: { 200: { id: 200 } } })
  })

  test('bags are missing also where pallets, packs and pieces take all three slots of the order', () => {
    const unit = (id: number, key: string, preferredSize: 1 | 2 | 3) => ({ id, key, preferredSize })
    const bricks = {
      ...{ plannedSize1: 1, plannedSize2: 2, plannedSize3: 50 },
      ...{ actualSize1: 1, actualSize2: 2, actualSize3: 50 },
      size1AliasConfig: unit(1, 'PAL', 1),
      size2AliasConfig: unit(2, 'PK', 2),
      size3AliasConfig: unit(3, 'PC', 3),
    }
    const bags = { plannedSize1: 0, plannedSize2: 12, actualSize2: 0, size2AliasConfig: unit(4, 'BAG', 2) }
    const lineItems = [makeLineItem(100, bricks), makeLineItem(101, { ...bags, size1AliasConfig: undefined })]
    const state = routeOf(doneStop(1, 1, { ...bricks, orders: [makeOrder(10, { ...bricks, lineItems })] }))
    expect(idsOf(getShortDeliveredStops(state))).toEqual([1])
    expect(idsOf(getShortDeliveredLineItems(state))).toEqual([101])
    expect(hasAvailableItems(state)).toBe(true)
  })

  test('a case of one product is missing also where one more of another came', () => {
    const lineItems = [makeLineItem(100, { actualSize1: 11 }), makeLineItem(101, { actualSize1: 9 })]
    const state = routeOf(doneStop(1, 20, { orders: [makeOrder(10, { lineItems })] }))
    expect(idsOf(getShortDeliveredLineItems(state))).toEqual([101])
  })

  test('nothing is missing when all was delivered', () => {
    const full = routeOf(doneStop(1, 10))
    expect([getShortDeliveredLineItemsSize(full), hasAvailableItems(full)]).toEqual([0, false])
  })
})
