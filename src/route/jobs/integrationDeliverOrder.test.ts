import { expect, it } from 'vitest'
import { pushMultipleItems } from '../../calls/queue/actions'
import type { Action } from '../../store/action'
import { type DetailLevel, LINE_ITEM, ORDER } from '../recordKinds'
import { integrationDeliverOrder } from './integrationDeliverOrder'

/** Two orders that number their lines alike. */
const selectedStopOrders = [
  { id: 1, number: 'A', lineItems: [11, 12] },
  { id: 2, key: 'order-2', number: 'B', lineItems: [21] },
]
const selectedStopLineItems = [
  { id: 11, lineItemID: '10', plannedSize1: 5 },
  { id: 12, lineItemID: '20', plannedSize1: 5 },
  { id: 21, key: 'line-21', lineItemID: '10', plannedSize1: 5 },
]

const lineItems = [
  { lineItemID: 10, actualSize1: 4 },
  { id: 11, lineItemID: 99, actualSize1: 1 },
]

/** What is queued for the office after a delivery of an order, else of B. */
function deliver(
  detailLevel: DetailLevel,
  orderWithKeyEnabled = false,
  order: object = { number: 'B', lineItems },
) {
  const queued: unknown[] = []
  integrationDeliverOrder(
    {
      data: { orders: JSON.stringify([order]) },
      stopId: 7,
      selectedStops: [{ id: 7, orders: [1, 2] }],
      selectedStopOrders,
      selectedStopLineItems,
      validations: {},
      reasonCodes: [],
      detailLevel,
      orderWithKeyEnabled,
    },
    ({ type, payload }: Action<unknown>) => {
      if (type === pushMultipleItems([]).type) queued.push(...(payload as unknown[]))
    },
  )
  return queued
}

it('counts at the lines of that order alone', () => {
  const line = { id: 21, lineItemID: 10, actualSize1: 4 }
  expect(deliver(LINE_ITEM)).toMatchObject([
    { payload: { args: { lineItemList: [line] } } },
    { payload: { args: { orderList: [{ id: 2, lineItems: [line, { lineItemID: 99 }] }] } } },
  ])
  expect(JSON.stringify(deliver(LINE_ITEM))).not.toContain('"id":11')
})

it('spreads a whole order over its lines also where the office names no units', () => {
  const lineItemList = [
    { id: 11, actualSize1: 5 },
    { id: 12, actualSize1: 2 },
  ]
  expect(deliver(LINE_ITEM, false, { number: 'A', actualSize1: 7 })).toMatchObject([
    { payload: { args: { lineItemList } } },
    {},
  ])
})

it('leaves the lines out where whole orders are counted', () => {
  expect(deliver(ORDER)).toMatchObject([{ payload: { args: { orderList: [{ id: 2 }] } } }])
  expect(JSON.stringify(deliver(ORDER))).not.toContain('lineItems')
})

it('names what was sold on the road by its keys', () => {
  const line = { key: 'line-21', lineItemID: 10, actualSize1: 4 }
  expect(deliver(LINE_ITEM, true)).toMatchObject([
    { payload: { args: { lineItemList: [line], orderWithKeyEnabled: true } } },
    {
      payload: {
        args: { orderList: [{ key: 'order-2', lineItems: [line, {}] }], orderWithKeyEnabled: true },
      },
    },
  ])
  expect(JSON.stringify(deliver(LINE_ITEM, true))).not.toContain('"id"')
})
