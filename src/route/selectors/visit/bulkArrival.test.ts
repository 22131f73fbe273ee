import { expect, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import { ARRIVE_STOP, selectBulkStop, selectStop } from '../../actions'
import {
  getBulkArriveStops,
  getBulkArriveVisits,
  getCanceledStopsDataToIntegration,
  getProductUnloadLineItems,
  getProductUnloadStops,
  hasMoreThanOneSelectedStop,
  isAnyBulkStopArrived,
  makeIsStopSelectedForBulkSelector,
} from '../../selectors'
import { act, load, makeRoute, makeStop, reduceAll } from '../../testRecords'

const loaded = reduceAll(undefined, load(makeRoute()), selectStop({ id: 3, key: 'S3' }))
const chosen = reduceAll(loaded, selectBulkStop({ stopKeys: ['S1', 'S2', 'gone'] }))
const arrived = act(ARRIVE_STOP.QUEUED, { args: { routeId: 1, stopKeys: ['S2'], actualArrival: '8' } })

test('the chosen stops are served together', () => {
  const state = stateWith({ route: reduceAll(chosen, arrived) })
  expect(getBulkArriveStops(state).map(({ key }) => key)).toEqual(['S1', 'S2'])
  expect([hasMoreThanOneSelectedStop(state), isAnyBulkStopArrived(state)]).toEqual([true, true])
  const isChosen = makeIsStopSelectedForBulkSelector()
  expect(['S2', 'S3'].map(key => isChosen(state, { stop: { key } }))).toEqual([true, false])
})

test('a customer with goods of two loads is one visit', () => {
  const stops = [1, 2].map(id => makeStop(id, { location: { id: 900 }, transport: { id, key: `T${id}` } }))
  const route = reduceAll(undefined, load(makeRoute([...stops, makeStop(3)])))
  const state = stateWith({ route: reduceAll(route, selectBulkStop({ stopKeys: ['S1', 'S2', 'S3'] })) })
  expect(getBulkArriveVisits(state).map(({ stopKeys }) => stopKeys)).toEqual([['S1', 'S2'], ['S3']])
})

test('their goods are unloaded in one list; without a choice those of the selected stop', () => {
  const itemsOf = (route: typeof loaded) =>
    getProductUnloadLineItems(stateWith({ route })).map(({ id }) => id)
  expect(itemsOf(chosen)).toEqual([100, 200])
  expect(itemsOf(loaded)).toEqual([300])
  expect(getProductUnloadStops(stateWith({ route: reduceAll(loaded, selectStop(undefined)) }))).toEqual([])
})

test('another app hears of the stops that are canceled, not of those that are chosen', () => {
  const { configuration } = stateWith({})
  const state = stateWith({
    route: chosen,
    configuration: { ...configuration, cancelReasons: { 8: { id: 8, key: 'CLOSED' } } },
  })
  expect(getCanceledStopsDataToIntegration(state, { stopsKeys: [{ key: 'S3' }], cancelId: 8 })).toEqual([
    ['S3'],
    ['C3'],
    'CLOSED',
  ])
})
