import { describe, expect, it } from 'vitest'
import { mergeStored } from '../persistence/record'
import type { RouteRecord } from '../server/records'
import type { Action } from '../store/action'
import {
  ADD_ORDER,
  ADD_STOP_OFFLINE,
  ARRIVE_STOP,
  CANCEL_STOP,
  DEPART_STOP,
  FETCH_LOCATIONS_OFFLINE,
  FETCH_ROUTE_DETAILS,
  INFORM_NEXT_STOP,
  SYNC_ROUTE_BY_NOTIFICATION,
  updateEntities,
} from './actions'
import { type RouteState, reducer, toStored } from './reducer'
import { act, answerWith, load, makeRoute, makeStop, reduceAll, reload } from './testRecords'

const args = { routeId: 1 }

/** A day's work: each stop ends in another way. */
const work: readonly Action[] = [
  act(ARRIVE_STOP.QUEUED, { args: { ...args, stopKeys: ['S1'], actualArrival: '09:00' } }),
  updateEntities({
    stops: { 1: { actualSize1: 9 } },
    orders: { 10: { actualSize1: 9 } },
    lineItems: { 100: { actualSize1: 9, damagedSize1: 1, shortReasonCode: { id: 6 } } },
  }),
  act(DEPART_STOP.QUEUED, { args: { ...args, stopKeys: ['S1'], actualDeparture: '09:20' } }),
  act(CANCEL_STOP.QUEUED, {
    args: { ...args, stopsKeys: [{ key: 'S2' }], actualCancelTime: '09:30', cancelId: 8 },
  }),
  act(INFORM_NEXT_STOP.QUEUED, {
    args: { ...args, stopKey: 'S4', confirmedDate: '09:31', suggestionConfirmed: 'ACCEPTED' },
  }),
  act(ARRIVE_STOP.QUEUED, { args: { ...args, stopKeys: ['S4'], actualArrival: '09:50' } }),
  updateEntities({ lineItems: { 400: { actualSize1: 4 } } }),
  act(ADD_ORDER.QUEUED, {
    args: {
      ...args,
      stopKey: 'S4',
      orderWithKeyEnabled: true,
      order: {
        number: 'new',
        key: 'new',
        plannedSize1: 2,
        lineItems: [{ key: 'newLine', sku: { id: 7 }, plannedSize1: 2 }],
      },
    },
  }),
  act(ADD_STOP_OFFLINE.QUEUED, {
    args: { ...args, stopKey: 'added', locationId: 900, stopTypeId: 5 },
  }),
]

const seen = ({ entities: { entities } }: RouteState) => {
  const stop = (key: string) => Object.values(entities.stops).find(each => each.key === key)
  const orders = Object.values(entities.orders)
  const lines = Object.values(entities.lineItems)
  return {
    delivered: stop('S1'),
    deliveredLine: lines.find(({ key }) => key === 'L100'),
    canceled: stop('S2'),
    canceledLine: lines.find(({ key }) => key === 'L200'),
    inProgress: stop('S4'),
    countedLine: lines.find(({ key }) => key === 'L400'),
    newOrders: orders.filter(({ key }) => key === 'new'),
    addedStops: Object.values(entities.stops).filter(({ key }) => key === 'added'),
  }
}

const done = {
  delivered: { actualArrival: '09:00', actualDeparture: '09:20', actualSequenceNum: 1, actualSize1: 9 },
  deliveredLine: { actualSize1: 9, damagedSize1: 1, shortReasonCode: { id: 6 } },
  canceled: { canceled: true, cancelCode: { id: 8 }, actualDeparture: '09:30', actualSize1: 0 },
  canceledLine: { actualSize1: 0, damagedSize1: 0 },
  inProgress: { actualArrival: '09:50', plannedSequenceNum: -1 },
  countedLine: { actualSize1: 4 },
  newOrders: [{ number: 'new', actualSize1: 2 }],
  addedStops: [{ location: 900 }],
}

/** As the office knows it: nothing of the work has arrived, but there is news. */
const office = (): RouteRecord =>
  makeRoute([1, 2, 3, 4].map(id => makeStop(id, { instructions: 'Ring twice', plannedSequenceNum: id + 10 })))

const start = reduceAll(
  undefined,
  act(FETCH_LOCATIONS_OFFLINE.SUCCEEDED, {
    args: {},
    data: { 900: { id: 900, key: 'C900', organization: { id: 3 } } },
  }),
  load(makeRoute([1, 2, 3, 4].map(id => makeStop(id)))),
)

interface Moment {
  readonly before?: readonly Action[]
  readonly after: readonly Action[]
}

/** Ways in which the office's old knowledge meets the driver's new work. */
const news: Readonly<Record<string, (id: string) => Moment>> = {
  'a reload while writes wait': () => ({ after: [reload(office(), { ignoreClientSide: false })] }),
  'a first load while writes wait': () => ({ after: [load(office(), { ignoreClientSide: false })] }),
  'a reload asked for before': loadId => ({
    before: [act(FETCH_ROUTE_DETAILS.REQUESTED, { args: { ...args, ignoreClientSide: true, loadId } })],
    after: [reload(office(), { loadId })],
  }),
  'a reload queued before': queueId => ({
    before: [act(FETCH_ROUTE_DETAILS.QUEUED, { args: { ...args, ignoreClientSide: true, queueId } })],
    after: [
      act(FETCH_ROUTE_DETAILS.REQUESTED, { args: { ...args, ignoreClientSide: true, queueId } }),
      reload(office(), { queueId }),
    ],
  }),
  'a notice of the office': () => ({
    after: [act(SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED, { args, data: answerWith(office()) })],
  }),
}

const restart = (state: RouteState): RouteState =>
  mergeStored(reducer.initialState, JSON.parse(JSON.stringify(toStored(state))))

const pairs = Object.keys(news).flatMap(one => Object.keys(news).map(other => ({ one, other })))

describe("the driver's work survives", () => {
  it.each(pairs)('$one, then $other', ({ one, other }) => {
    const first = news[one]?.('first')
    const second = news[other]?.('second')
    const state = reduceAll(
      start,
      ...(first?.before ?? []),
      ...(second?.before ?? []),
      ...work,
      ...(first?.after ?? []),
      ...(second?.after ?? []),
    )
    for (const each of [state, restart(state)]) {
      expect(seen(each)).toMatchObject(done)
      expect(each.entities.entities.stops[3]).toMatchObject({ instructions: 'Ring twice' })
    }
  })
})
