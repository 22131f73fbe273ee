import { describe, expect, it, test } from 'vitest'
import type { Action } from '../store/action'
import {
  ARRIVE_DESTINATION,
  ARRIVE_STOP,
  arriveAllStops,
  CANCEL_BULK_ARRIVE,
  CANCEL_STOP,
  COMPLETE_ROUTE,
  DEPART_ORIGIN,
  DEPART_STOP,
  deliveryDetailActions,
  FETCH_ORDER_CLASS_LIST,
  FINISH_BULK_ARRIVE,
  INFORM_NEXT_STOP,
  PREPARE_BULK_ARRIVE,
  REDELIVER_STOP,
  removeStops,
  SEND_REASON_TO_NOT_SIGN_STOP,
  SEND_STOPS_TO_REORDER,
  START_ROUTE,
  START_SERVICE,
  selectDocumentDelivery,
  setNewTotalPriceToOrderAndLineItems,
  UNDELIVER_STOP,
  UPDATE_ENTITY_ACTUALS,
  updateBulkArrivalSizes,
  updateEntities,
} from './actions'
import type { RouteState } from './reducer'
import { act, load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from './testRecords'

const args = { routeId: 1 }
const start = reduceAll(undefined, load(makeRoute()))
const tablesOf = ({ entities }: RouteState) => entities.entities

/** The fields that an action changed, by table and id. */
function changesOf(before: RouteState, ...actions: readonly Action[]) {
  const [older, newer] = [tablesOf(before), tablesOf(reduceAll(before, ...actions))]
  const changes: Record<string, object> = {}
  for (const name of Object.keys(newer) as (keyof typeof newer)[]) {
    for (const [id, record] of Object.entries<object>(newer[name])) {
      const was = older[name][id] as Record<string, unknown> | undefined
      if (record === was) continue
      changes[`${name} ${id}`] = Object.fromEntries(
        Object.entries(record).filter(([field, value]) => value !== was?.[field]),
      )
    }
  }
  return changes
}

const nothingDone = { actualSize1: 0, actualPickupSize1: 0, damagedSize1: 0, damagedSize3: 0 }

describe('a stop event changes its own records at once', () => {
  const S1 = { ...args, stopKeys: ['S1'] }
  const group = { ...args, bulkArriveGroupId: 1, stops: [{ key: 'S2' }, { key: 'S1' }] }
  it.each<[string, Action, object]>([
    [
      'ARRIVE_STOP',
      act(ARRIVE_STOP.QUEUED, { args: { ...S1, actualArrival: '9' } }),
      { 'stops 1': { actualArrival: '9' } },
    ],
    [
      'ARRIVE_ALL_STOPS',
      arriveAllStops('9', ['S1', '', 'S3']),
      { 'stops 1': { actualArrival: '9' }, 'stops 3': { actualArrival: '9' } },
    ],
    [
      'START_SERVICE',
      act(START_SERVICE.QUEUED, { args: { ...S1, actualService: '9' } }),
      { 'stops 1': { actualService: '9' } },
    ],
    [
      'DEPART_STOP',
      act(DEPART_STOP.QUEUED, { args: { ...S1, actualDeparture: '9' } }),
      { 'stops 1': { actualDeparture: '9', actualSequenceNum: 1 } },
    ],
    [
      'SEND_REASON_TO_NOT_SIGN_STOP',
      act(SEND_REASON_TO_NOT_SIGN_STOP.QUEUED, { args: { ...S1, signatureReasonCodeId: 5 } }),
      { 'stops 1': { signatureReasonCode: { id: 5 } } },
    ],
    [
      'PREPARE_BULK_ARRIVE',
      act(PREPARE_BULK_ARRIVE.QUEUED, { args: group }),
      { 'stops 1': { actualSequenceNum: 2 }, 'stops 2': { actualSequenceNum: 1 } },
    ],
    [
      'FINISH_BULK_ARRIVE',
      act(FINISH_BULK_ARRIVE.QUEUED, { args: { ...group, actualStartTime: '8', actualFinishTime: '9' } }),
      {
        'stops 1': { actualArrival: '8', actualDeparture: '9' },
        'stops 2': { actualArrival: '8', actualDeparture: '9' },
      },
    ],
    [
      'SEND_STOPS_TO_REORDER',
      act(SEND_STOPS_TO_REORDER.QUEUED, { args: { ...args, stops: [{ key: 'S3', plannedSequenceNum: 7 }] } }),
      { 'stops 3': { plannedSequenceNum: 7 } },
    ],
    [
      'START_ROUTE',
      act(START_ROUTE.SUCCEEDED, { args: { ...args, actualStart: '7' }, data: {} }),
      { 'routes 1': { status: 'STARTED', actualStart: '7' } },
    ],
    [
      'DEPART_ORIGIN without a time',
      act(DEPART_ORIGIN.SUCCEEDED, { args: { ...args, actualDeparture: '' }, data: {} }),
      {},
    ],
    [
      'ARRIVE_DESTINATION',
      act(ARRIVE_DESTINATION.SUCCEEDED, { args: { ...args, actualArrival: '7' }, data: {} }),
      { 'routes 1': { status: 'ARRIVED_ORIGIN', actualArrival: '7' } },
    ],
    [
      'COMPLETE_ROUTE',
      act(COMPLETE_ROUTE.SUCCEEDED, { args: { ...args, actualComplete: '7', amountReceived: 0 }, data: {} }),
      { 'routes 1': { status: 'COMPLETED', actualComplete: '7' } },
    ],
    [
      'an event of an unknown stop',
      act(ARRIVE_STOP.QUEUED, { args: { ...S1, stopKeys: ['S9'], actualArrival: '9' } }),
      {},
    ],
  ])('%s', (_, event, expected) => {
    expect(changesOf(start, event)).toEqual(expected)
  })

  const delivered = updateEntities({
    stops: { 1: { actualSize1: 9 } },
    orders: { 10: { actualSize1: 9 } },
    lineItems: { 100: { actualSize1: 9 } },
  })
  const priced = setNewTotalPriceToOrderAndLineItems(10, 5, [{ lineItemId: 100, newLineItemTotalPrice: 5 }])
  it.each<[string, Action, object]>([
    [
      'CANCEL_STOP',
      act(CANCEL_STOP.QUEUED, {
        args: { ...args, stopsKeys: [{ key: 'S1' }], actualCancelTime: '9', cancelId: 5 },
      }),
      { actualDeparture: '9', canceled: true, cancelCode: { id: 5 } },
    ],
    [
      'UNDELIVER_STOP',
      act(UNDELIVER_STOP.QUEUED, { args: { ...S1, actualDeparture: '9', undeliverableCodeId: 5 } }),
      { actualDeparture: '9', undeliverableCode: { id: 5 } },
    ],
  ])('%s takes all quantities back', (_, event, expected) => {
    const before = reduceAll(start, delivered, priced)
    const after = reduceAll(before, event)
    expect(Object.keys(changesOf(before, event)).sort()).toEqual(['lineItems 100', 'orders 10', 'stops 1'])
    const { stops, orders, lineItems } = tablesOf(after)
    for (const record of [stops[1], orders[10], lineItems[100]]) expect(record).toMatchObject(nothingDone)
    expect(stops[1]).toMatchObject({ actualSequenceNum: 1, ...expected })
    expect(after.entities.newPrices).toEqual({ orders: {}, lineItems: {} })
    // Quantities that were being computed come too late.
    expect(changesOf(after, delivered)).toEqual({})
  })
})

test('a redelivery leaves a second visit that starts afresh', () => {
  const row = { entity: { id: 100 }, type: 'LINE_ITEM', rowId: 'LINE_ITEM_100', groupRowId: 'ORDER_10' }
  const orders = [makeOrder(10, { orderInvoices: [{ id: 6 }] })]
  const state = reduceAll(
    undefined,
    load(makeRoute([makeStop(1, { orders, stopDocuments: [{ id: 7 }] }), makeStop(2), makeStop(3)])),
    act(ARRIVE_STOP.QUEUED, { args: { ...args, stopKeys: ['S1', 'S2'], actualArrival: '9' } }),
    act(START_SERVICE.QUEUED, { args: { ...args, stopKeys: ['S1'], actualService: '9' } }),
    deliveryDetailActions.validateItem(row),
    selectDocumentDelivery('stopDocument', 7),
    selectDocumentDelivery('stopDocument', 8),
    selectDocumentDelivery('orderInvoice', 6),
    act(REDELIVER_STOP.QUEUED, {
      args: {
        ...args,
        stopKeys: ['S1', 'S2'],
        newKeys: ['again 1', 'again 2'],
        actualDeparture: '10',
        undeliverableCodeId: 5,
      },
    }),
  )
  const { stops, routes } = tablesOf(state)
  expect(stops[1]).toMatchObject({ actualDeparture: '10', redeliveryStop: { id: 5 }, actualSequenceNum: 1 })
  expect(stops[4]).toMatchObject({ key: 'again 1', location: 501, orders: [10], plannedSequenceNum: 4 })
  expect(stops[5]).toMatchObject({ key: 'again 2', location: 502, orders: [20], plannedSequenceNum: 5 })
  for (const field of [
    'actualArrival',
    'actualService',
    'actualDeparture',
    'redeliveryStop',
    'actualSequenceNum',
  ]) {
    expect(stops[4]).not.toHaveProperty(field)
  }
  expect(routes[1]?.stops).toEqual([1, 2, 3, 4, 5])
  expect(state.stop.deliveryDetail.currentValidations).toEqual({})
  expect(state.stop.documentsStatusById).toEqual({ stopDocument: { 8: 'OK' }, orderInvoice: {} })
})

test('done stops are numbered on from the highest number, wherever it comes from', () => {
  const loaded = reduceAll(
    undefined,
    load(makeRoute([makeStop(1, { actualSequenceNum: 3 }), makeStop(2), makeStop(3)])),
  )
  const group = { ...args, bulkArriveGroupId: 1, stops: [{ key: 'S2' }, { key: 'S3' }] }
  const prepared = reduceAll(loaded, act(PREPARE_BULK_ARRIVE.QUEUED, { args: group }))
  expect(Object.values(tablesOf(prepared).stops).map(stop => stop.actualSequenceNum)).toEqual([3, 4, 5])
  const canceled = reduceAll(prepared, act(CANCEL_BULK_ARRIVE.QUEUED, { args: group }))
  expect(Object.values(tablesOf(canceled).stops).map(stop => stop.actualSequenceNum)).toEqual([
    3,
    undefined,
    undefined,
  ])
  expect(canceled.entities.doneStopsCount).toBe(3)
})

test('each chosen next stop goes before those that were chosen earlier', () => {
  const choose = (stopKey: string) =>
    act(INFORM_NEXT_STOP.QUEUED, {
      args: { ...args, stopKey, confirmedDate: '9', suggestionConfirmed: 'ACCEPTED' },
    })
  const { stops } = tablesOf(reduceAll(start, choose('S3'), choose('S2')))
  expect(Object.values(stops).map(stop => stop.plannedSequenceNum)).toEqual([1, -2, -1])
})

test('a bulk arrival delivers and picks up as planned, and damages what is of a damaged class', () => {
  const pickup = makeOrder(20, {
    orderClass: { id: 6 },
    lineItems: [makeLineItem(200, { plannedSize1: 0, plannedPickupSize1: 3 })],
  })
  const state = reduceAll(
    undefined,
    load(makeRoute([makeStop(1), makeStop(2, { orders: [pickup] })])),
    act(FETCH_ORDER_CLASS_LIST.SUCCEEDED, { args: {}, data: { 6: { id: 6, allDamaged: true } } }),
    updateBulkArrivalSizes([{ id: 1 }, { id: 2 }]),
  )
  const { stops, lineItems } = tablesOf(state)
  expect(stops[1]).toMatchObject({ actualSize1: 10, actualPickupSize1: 0 })
  expect(lineItems[100]).toMatchObject({ actualSize1: 10 })
  expect(lineItems[100]).not.toHaveProperty('damagedSize1')
  expect(lineItems[200]).toMatchObject({ actualSize1: 0, actualPickupSize1: 3, damagedSize1: 3 })
})

test('what was said of an earlier visit says nothing of the next one', () => {
  const said = { shortReasonCode: { id: 4 }, fromIntegration: true }
  const items = { orders: { 10: said }, lineItems: { 100: { ...said, actualSize1: 0 } } }
  const arrive = act(ARRIVE_STOP.QUEUED, { args: { ...args, stopKeys: ['S1'], actualArrival: '9' } })
  const { orders, lineItems } = tablesOf(reduceAll(start, updateEntities(items), arrive))
  for (const item of [orders[10], lineItems[100]]) {
    expect([item?.shortReasonCode, item?.fromIntegration]).toEqual([undefined, undefined])
  }
  const served = reduceAll(start, arriveAllStops('9', ['S1']), updateEntities(items), arrive)
  expect(tablesOf(served).lineItems[100]).toMatchObject(said)
})

test('quantities that are still being computed when a group is left change nothing of it', () => {
  const left = reduceAll(
    start,
    act(FINISH_BULK_ARRIVE.QUEUED, {
      args: {
        ...args,
        bulkArriveGroupId: 1,
        stops: [{ key: 'S1' }],
        actualStartTime: '8',
        actualFinishTime: '9',
      },
    }),
    updateBulkArrivalSizes([{ id: 1 }]),
  )
  const late = act(UPDATE_ENTITY_ACTUALS.SUCCEEDED, {
    args: { selectedStops: [{ id: 1 }] } as never,
    data: { stops: { 1: { actualSize1: 0 } }, lineItems: { 100: { actualSize1: 0 } } } as never,
  })
  expect(changesOf(left, late)).toEqual({})
})

test('a stop that the office removed is nowhere left', () => {
  const { stops, routes } = tablesOf(reduceAll(start, removeStops([2])))
  expect([Object.keys(stops), routes[1]?.stops]).toEqual([
    ['1', '3'],
    [1, 3],
  ])
})
