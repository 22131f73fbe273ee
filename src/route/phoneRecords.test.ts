import { describe, expect, it, test } from 'vitest'
import type { NewOrder } from '../server/operations/orders'
import type { OrderRecord } from '../server/records'
import { normalizeOrder, normalizeStop } from '../server/schemas'
import {
  ADD_ORDER,
  ADD_ORDER_INVOICES,
  ADD_STOP,
  CLONE_STOP,
  DELETE_ORDER,
  FETCH_ROUTE_DETAILS,
  payPendingCredit,
  RESOLVE_CONSIGNED_SKU,
  RESOLVE_PENDING_PAYMENT,
  receivedConsignedSKU,
  SEND_ORDER_LIST,
  updateEntities,
} from './actions'
import { assignOfflineOrderIds } from './entities/phoneRecords'
import type { RouteState } from './reducer'
import { act, load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll, reload } from './testRecords'

const args = { routeId: 1, stopId: 1, stopKey: 'S1' }
const tablesOf = ({ entities }: RouteState) => entities.entities
const start = reduceAll(undefined, load(makeRoute()))
const newOrder = (fields: Partial<NewOrder> = {}): NewOrder => ({
  number: 'new',
  key: 'new',
  plannedSize1: 4,
  lineItems: [
    { key: 'a', sku: { id: 7 }, plannedSize1: 1 },
    { key: 'b', sku: { id: 7 }, plannedSize1: 3 },
  ],
  ...fields,
})
const queue = (order: NewOrder) =>
  act(ADD_ORDER.QUEUED, { args: { ...args, orderWithKeyEnabled: true, order } })

describe('a new order', () => {
  it('gets free ids, which stay the same when it takes effect', () => {
    expect(assignOfflineOrderIds(reduceAll(undefined).entities, [newOrder()])).toMatchObject([
      { id: 10_001, lineItems: [{ id: 10_001 }, { id: 10_002 }] },
    ])
    const made = assignOfflineOrderIds(start.entities, [newOrder(), newOrder({ key: 'other' })])
    const { orders, lineItems } = tablesOf(reduceAll(start, ...made.map(queue)))
    expect(made.map(({ id = 0 }) => orders[id])).toMatchObject([
      { key: 'new', lineItems: [301, 302] },
      { key: 'other', lineItems: [303, 304] },
    ])
    expect(lineItems[302]).toMatchObject({ key: 'b', isNew: true, orderId: 31 })
  })

  it('counts as delivered, also in the sizes of its stop', () => {
    const { stops, orders, lineItems } = tablesOf(reduceAll(start, queue(newOrder())))
    expect(stops[1]).toMatchObject({ plannedSize1: 14, actualSize1: 4, orders: [10, 31] })
    expect([orders[31]?.actualSize1, lineItems[302]?.actualSize1]).toEqual([4, 3])
  })

  it('keeps what was really collected when nothing was planned', () => {
    const collected = newOrder({
      plannedSize1: 0,
      actualSize1: 5,
      lineItems: [{ sku: { id: 7 }, actualSize1: 5 }],
    })
    const { orders, lineItems } = tablesOf(reduceAll(start, queue(collected)))
    expect([orders[31]?.actualSize1, lineItems[301]?.actualSize1]).toEqual([5, 5])
  })

  it('is added once, whether it counts from the queue or from the answer', () => {
    const data = normalizeOrder(makeOrder(70, { key: 'new' }))
    const answer = (orderWithKeyEnabled: boolean) =>
      act(ADD_ORDER.SUCCEEDED, { args: { ...args, orderWithKeyEnabled, order: newOrder() }, data })
    expect(Object.keys(tablesOf(reduceAll(start, queue(newOrder()), answer(true))).orders)).toHaveLength(4)
    const online = reduceAll(start, answer(false), answer(false))
    expect(tablesOf(online).stops[1]).toMatchObject({ plannedSize1: 20, orders: [10, 70] })
  })

  it("can be deleted again, under the server's id", () => {
    const sent = { ...args, orderWithKeyEnabled: true, order: newOrder() }
    const state = reduceAll(
      start,
      queue(newOrder()),
      act(ADD_ORDER.SUCCEEDED, { args: sent, data: normalizeOrder(makeOrder(70, { key: 'new' })) }),
      act(DELETE_ORDER.SUCCEEDED, { args: { orderId: 70 }, data: {} }),
    )
    expect(tablesOf(state).orders).toEqual(tablesOf(start).orders)
    expect(tablesOf(state).lineItems).toEqual(tablesOf(start).lineItems)
    expect(tablesOf(state).stops[1]).toMatchObject({ orders: [10], plannedSize1: 10, actualSize1: 0 })
  })

  it('counts at its stop in the slot that has its unit, until it is deleted', () => {
    const bags = { id: 4, key: 'BAG' }
    const lineItems = [makeLineItem(100, { plannedSize2: 3, size2AliasConfig: bags })]
    const planned = load(makeRoute([makeStop(1, { orders: [makeOrder(10, { lineItems })] })]))
    const sold = reduceAll(undefined, planned, queue(newOrder({ size1AliasConfig: bags })))
    expect(tablesOf(sold).stops[1]).toMatchObject({ plannedSize1: 10, plannedSize2: 7, actualSize2: 4 })
    const deleted = reduceAll(sold, act(DELETE_ORDER.SUCCEEDED, { args: { orderId: 11 }, data: {} }))
    expect(tablesOf(deleted).stops[1]).toMatchObject({ plannedSize1: 10, plannedSize2: 3, actualSize2: 0 })
  })
})

test('a stop that the server made is added once, and the next one can be added after any answer', () => {
  const request = { routeId: 1, locationId: 509, stopKey: 'S9', stopTypeId: 5 }
  const data = normalizeStop(makeStop(9, { orders: [] }))
  const asked = reduceAll(start, act(ADD_STOP.REQUESTED, { args: request }))
  expect(asked.entities.isAddingStop).toBe(true)
  const added = reduceAll(
    asked,
    act(ADD_STOP.SUCCEEDED, { args: request, data }),
    act(ADD_STOP.SUCCEEDED, { args: request, data }),
  )
  expect(tablesOf(added).routes[1]).toMatchObject({ stops: [1, 2, 3, 9], totalStops: 4 })
  const odd = reduceAll(
    asked,
    act(ADD_STOP.SUCCEEDED, { args: request, data: { entities: {}, result: undefined } }),
  )
  expect(odd.entities.isAddingStop).toBe(false)
})

test('a clone takes the orders over, with nothing done', () => {
  const clone = makeStop(9, { orders: [{ id: 10, lineItems: [{ id: 100 }] }] })
  const { stops, orders, lineItems, routes } = tablesOf(
    reduceAll(
      start,
      updateEntities({ lineItems: { 100: { actualSize1: 5 } } }),
      act(CLONE_STOP.SUCCEEDED, { args: { routeId: 1, originalStopKey: 'S1' }, data: normalizeStop(clone) }),
    ),
  )
  expect(stops[1]).toMatchObject({ orders: [], plannedSize1: 0, actualSize1: 0 })
  expect(stops[9]).toMatchObject({ orders: [10], plannedSize1: 10, actualSize1: 0 })
  expect(orders[10]).toMatchObject({ number: 'N10', stopId: 9 })
  expect(lineItems[100]).toMatchObject({ plannedSize1: 10, actualSize1: 0 })
  expect(routes[1]?.stops).toEqual([1, 2, 3, 9])
})

test.each<[string, OrderRecord]>([
  ['by their ids', { id: 70 }],
  ['whole', makeOrder(70, { key: 'new' })],
])('a clone takes over what was sold at the first visit, with orders that come %s', (_, sold) => {
  const sent = { ...args, orderWithKeyEnabled: true, order: newOrder() }
  const { stops, orders } = tablesOf(
    reduceAll(
      start,
      queue(newOrder()),
      act(ADD_ORDER.SUCCEEDED, { args: sent, data: normalizeOrder(makeOrder(70, { key: 'new' })) }),
      act(CLONE_STOP.SUCCEEDED, {
        args: { routeId: 1, originalStopKey: 'S1' },
        data: normalizeStop(makeStop(9, { orders: [{ id: 10 }, sold] })),
      }),
    ),
  )
  expect([stops[1]?.orders, stops[9]?.orders, orders[31]?.stopId]).toEqual([[], [10, 31], 9])
})

describe('what becomes of orders', () => {
  it('is taken into the tables in their own form', () => {
    const orderList = [{ id: 10, paymentMethod: { id: 9 }, orderPayments: [{ sequence: 1, amount: 20 }] }]
    const { orders } = tablesOf(reduceAll(start, act(SEND_ORDER_LIST.QUEUED, { args: { orderList } })))
    expect(orders[10]).toMatchObject({ paymentMethod: 9, orderPayments: [{ amount: 20 }], lineItems: [100] })
  })

  it('finds line items by key when the route was loaded anew since, and makes none', () => {
    const answered = makeRoute([
      makeStop(1, {
        orders: [makeOrder(10), makeOrder(70, { key: 'new', lineItems: [makeLineItem(700, { key: 'a' })] })],
      }),
    ])
    const counted = {
      301: { id: 301, key: 'a', actualSize1: 1 },
      999: { id: 999, key: 'gone', actualSize1: 1 },
    }
    const { lineItems } = tablesOf(
      reduceAll(undefined, load(answered), updateEntities({ lineItems: counted })),
    )
    expect(lineItems[700]).toMatchObject({ actualSize1: 1, plannedSize1: 10 })
    expect(lineItems).not.toHaveProperty('999')
  })
})

test('payments and loans move from the notes of the stop into the tables once they are queued', () => {
  const route = makeRoute(undefined, {
    locationPendingPayments: [{ id: 1, amount: 50 }],
    consignedSkus: [{ id: 2, plannedSize1: 5 }],
  })
  const noted = reduceAll(
    undefined,
    load(route),
    payPendingCredit(1, 50),
    receivedConsignedSKU({ id: 2, actualSize1: 5 }),
  )
  const { stop, entities } = reduceAll(
    noted,
    act(RESOLVE_PENDING_PAYMENT.QUEUED, { args: { paymentID: 1, amountPayed: 50 } }),
    act(RESOLVE_CONSIGNED_SKU.QUEUED, { args: { consignedSku: { id: 2, actualSize1: 5 } } }),
  )
  expect([stop.pendingCreditsStatusById, stop.loanConsignedSKUStatusById]).toEqual([{}, {}])
  expect(entities.entities.locationPendingPayments[1]).toEqual({ id: 1, amount: 50, amountPayed: 50 })
  expect(entities.entities.consignedSkus[2]).toEqual({ id: 2, plannedSize1: 5, actualSize1: 5 })
})

test('a late answer to a printed invoice never turns the numbers of the forms back', () => {
  const print = (orderId: number, form: string, next: string) => ({
    args: { orderId, generatedFormId: form, totalValue: 20, newPrePrintedNumber: next },
  })
  const printed = reduceAll(
    start,
    act(ADD_ORDER_INVOICES.QUEUED, print(10, 'A1', '00002')),
    act(ADD_ORDER_INVOICES.QUEUED, print(20, 'A2', '00003')),
    act(ADD_ORDER_INVOICES.SUCCEEDED, { ...print(10, 'A1', '00002'), data: { id: 88 } }),
    act(ADD_ORDER_INVOICES.SUCCEEDED, { ...print(10, 'A1', '00002'), data: { id: 88 } }),
  )
  expect(printed.documents).toMatchObject({
    prePrintedNumber: '00003',
    actualOrderInvoice: 'A2',
    orderInvoices: { 10: { orderInvoiceId: 88, generatedFormId: 'A1' }, 20: { generatedFormId: 'A2' } },
  })
  expect(tablesOf(printed).orders[10]?.orderInvoices).toMatchObject([{ orderInvoiceId: 88, totalValue: 20 }])

  const office = makeRoute([
    makeStop(1, { orders: [makeOrder(10, { orderInvoices: [{ id: 88, totalValue: 20 }] })] }),
  ])
  const reloaded = tablesOf(reduceAll(printed, reload(office))).orders[10]?.orderInvoices
  expect(reloaded).toEqual([expect.objectContaining({ id: 88, orderInvoiceId: 88 })])
})

test('the mark of a running load ends with every end of the load', () => {
  const running = reduceAll(start, act(FETCH_ROUTE_DETAILS.REQUESTED, { args }))
  const ends = [
    act(FETCH_ROUTE_DETAILS.FAILED, { args, error: {} }),
    act(FETCH_ROUTE_DETAILS.DEQUEUED, { args }),
    act(FETCH_ROUTE_DETAILS.SUCCEEDED, { args, data: { entities: {}, result: undefined } }),
  ]
  expect(running.entities.isFetchingRouteDetails).toBe(true)
  expect(ends.map(end => reduceAll(running, end).entities.isFetchingRouteDetails)).toEqual([
    false,
    false,
    false,
  ])
})
