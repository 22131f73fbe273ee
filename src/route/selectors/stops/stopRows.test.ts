import { describe, expect, it, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { StopRecord } from '../../../server/records'
import { ARRIVE_STOP, changeTransportSelection, DEPART_STOP } from '../../actions'
import type { RouteState } from '../../reducer'
import {
  getActiveOrders,
  getDoneStops,
  getPendingStops,
  getSelectedStop,
  makeHasPendingStopsOnTransport,
} from '../../selectors'
import { act, load, makeRoute, makeStop, reduceAll, reload } from '../../testRecords'
import type { GroupedStop } from './stopRows'

const args = { routeId: 1 }
const arrive = (...stopKeys: string[]) =>
  act(ARRIVE_STOP.QUEUED, { args: { ...args, stopKeys, actualArrival: '2024-05-10T08:00:00.000Z' } })
const depart = (...stopKeys: string[]) =>
  act(DEPART_STOP.QUEUED, { args: { ...args, stopKeys, actualDeparture: '2024-05-10T08:10:00.000Z' } })

const pending = (route: RouteState) => getPendingStops(stateWith({ route }))
const keysOf = (rows: readonly GroupedStop[]) => rows.map(({ stopKeys }) => stopKeys.join('+'))

const [A, B] = [
  { id: 21, key: 'A' },
  { id: 22, key: 'B' },
]
const market = { id: 900, key: 'M' }
const atMarket = (id: number, transport?: StopRecord['transport'], fields: Partial<StopRecord> = {}) =>
  makeStop(id, { location: market, transport, ...fields })

describe('stops of one location share a row when different transports go there', () => {
  it.each<[string, readonly StopRecord[], readonly string[]]>([
    ['without transports', [atMarket(1), atMarket(2)], ['S1', 'S2']],
    ['with one transport', [atMarket(1, A), atMarket(2, A)], ['S1', 'S2']],
    ['with two', [atMarket(1, A), makeStop(2), atMarket(3, A), atMarket(4, B)], ['S1+S3+S4', 'S2']],
    [
      'but for a second visit',
      [atMarket(1, A), atMarket(2, B, { redeliveryStop: { id: 5 } }), atMarket(3, B)],
      ['S1+S3', 'S2'],
    ],
    [
      'in the order in which they are done and planned',
      [
        makeStop(1),
        makeStop(2, { plannedSequenceNum: 0 }),
        makeStop(3, { actualSequenceNum: 1 }),
        atMarket(4),
      ],
      ['S2', 'S1', 'S3', 'S4'],
    ],
  ])('%s', (_, stops, keys) => {
    expect(keysOf(pending(reduceAll(undefined, load(makeRoute(stops)))))).toEqual(keys)
  })

  test('with the orders, papers and quantities of all', () => {
    const stops = [A, B].map((transport, index) =>
      atMarket(index + 1, transport, { stopDocuments: [{ id: 50 }, { id: 51 + index }] }),
    )
    const [row] = pending(reduceAll(undefined, load(makeRoute(stops))))
    const ofAll = { orders: [10, 20], stopDocuments: [50, 51, 52], plannedSize1: 20 }
    expect(row).toMatchObject({ id: 1, transportKey: 'A', ...ofAll })
  })

  test('unless the driver works on one of the transports only', () => {
    const route = reduceAll(
      undefined,
      load(makeRoute([atMarket(1, A), atMarket(2, B), makeStop(3)])),
      changeTransportSelection(1, B.id, true),
    )
    expect(keysOf(pending(route))).toEqual(['S2', 'S3'])
  })
})

test('the driver is still at a market when the office puts goods of another transport before the visit', () => {
  const stops = [atMarket(1, A), atMarket(2, B, { plannedSequenceNum: 0 })]
  const [row] = pending(reduceAll(undefined, load(makeRoute(stops)), arrive('S1')))
  expect(row).toMatchObject({ stopKeys: ['S1', 'S2'], actualArrival: '2024-05-10T08:00:00.000Z' })
})

test('an arrival makes one row anew, and prices nothing', () => {
  const stops = [atMarket(1, A), atMarket(2, B), makeStop(3), makeStop(4)]
  const loaded = reduceAll(undefined, load(makeRoute(stops)))
  const [before, after] = [loaded, reduceAll(loaded, arrive('S3'))].map(route => stateWith({ route }))
  if (!before || !after) throw new Error()

  const [rows, orders] = [getPendingStops(before), getActiveOrders(before)]
  const newRows = getPendingStops(after)
  expect(newRows.map(row => rows.includes(row))).toEqual([true, false, true])
  expect(getActiveOrders(after)).toBe(orders)
  expect(getDoneStops(after)).toBe(getDoneStops(before))
})

test('a reload with the same values changes no list', () => {
  const loaded = reduceAll(undefined, load(makeRoute()))
  const rows = pending(loaded)
  expect(pending(reduceAll(loaded, reload(makeRoute())))).toBe(rows)
})

test('the selected stop stays selected when it becomes part of the row of another one', () => {
  const loaded = reduceAll(
    undefined,
    load(makeRoute([atMarket(1, A), atMarket(2, B)])),
    depart('S1'),
    depart('S2'),
  )
  const route = { ...loaded, stop: { ...loaded.stop, selectedStop: 2, selectedStopKey: 'S2' } }
  expect(getSelectedStop(stateWith({ route })).stopKeys).toEqual(['S1', 'S2'])
})

it('a transport stays chosen from the first arrival on, and not because the office canceled a stop', () => {
  const stops = [makeStop(1, { transport: A }), makeStop(2, { transport: A, cancelCode: { id: 1 } })]
  const chosen = reduceAll(undefined, load(makeRoute(stops)), changeTransportSelection(1, A.id, true))
  const canChange = (route: RouteState) =>
    makeHasPendingStopsOnTransport()(stateWith({ route }), { transport: A })
  expect([canChange(chosen), canChange(reduceAll(chosen, arrive('S1')))]).toEqual([true, false])
})
