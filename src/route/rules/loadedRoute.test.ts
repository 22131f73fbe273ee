import { expect, test } from 'vitest'
import type { LineItemRecord, StopRecord } from '../../server/records'
import { normalizeLoadedRoute } from './loadedRoute'

const line = (id: number, fields: Partial<LineItemRecord> = {}): LineItemRecord => ({
  id,
  plannedSize1: 10,
  actualSize1: 8,
  damagedSize1: 1,
  totalPrice: 0.1,
  ...fields,
})
const stop = (id: number, fields: Partial<StopRecord>): StopRecord => ({
  key: `S${id}`,
  id,
  actualSize1: 99,
  orders: [
    { id: id * 10, actualSize1: 99, lineItems: [line(id * 100), line(id * 100 + 1, { totalPrice: 0.2 })] },
  ],
  ...fields,
})

/** Planned and delivered quantities of the stop, its first order and that order's first line item. */
const quantities = ({ plannedSize1, actualSize1, orders }: StopRecord) => {
  const order = orders?.[0]
  const item = order?.lineItems?.[0]
  return [plannedSize1, actualSize1, order?.plannedSize1, order?.actualSize1, item?.actualSize1]
}

test('orders, stops and the route get their sizes and prices from the line items', () => {
  const arrived = { actualArrival: '2024-05-10T10:00:00.000Z' }
  const route = {
    id: 1,
    stops: [
      stop(1, {}),
      stop(2, { canceled: true }),
      stop(3, { orders: [{ id: 30, shortReasonCode: { id: 4 }, lineItems: [line(300)] }] }),
      stop(4, arrived),
      stop(5, { orders: [], returned: true }),
      // Whoever checks orders as a whole delivers a part of one, for a reason.
      stop(6, {
        orders: [
          { id: 60, actualSize1: 7, shortReasonCode: { id: 4 }, lineItems: [line(600, { actualSize1: 0 })] },
        ],
      }),
      // Nobody has asked for more than the reason.
      stop(7, { cancelCode: { id: 5 } }),
      stop(8, { undeliverableCode: { id: 6 } }),
    ],
  }
  const before = structuredClone(route)

  const loaded = normalizeLoadedRoute(route)
  expect(loaded.stops?.map(quantities)).toEqual([
    [20, 16, 20, 16, 8],
    [20, 0, 20, 0, 0],
    [10, 0, 10, 0, 0],
    [20, 16, 20, 16, 8],
    [undefined, 0, undefined, undefined, undefined],
    [10, 7, 10, 7, 0],
    [20, 0, 20, 0, 0],
    [20, 0, 20, 0, 0],
  ])
  expect(loaded).toMatchObject({ plannedSize1: 120, actualSize1: 39 })
  expect(loaded.stops?.[0]?.orders?.[0]?.totalPrice).toBe(0.3)

  expect(route).toEqual(before)
  // Also a stored route passes through here: doing it again changes nothing.
  expect(normalizeLoadedRoute(loaded)).toEqual(loaded)
})
