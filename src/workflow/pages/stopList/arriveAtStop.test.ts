import { expect, it } from 'vitest'
import { stateWith } from '../../../app/testState'
import { PUSH_ITEM } from '../../../calls/queue/actions'
import { FETCH_USER_CONFIGURATION } from '../../../configuration/actions'
import * as configuration from '../../../configuration/reducer'
import { getPendingStops } from '../../../route/selectors'
import { act, load, makeRoute, makeStop, reduceAll } from '../../../route/testRecords'
import type { Action } from '../../../store/action'
import { sendAll } from '../../../store/sendable'
import { PUSHED_NAVIGATION, WENT_FORWARD_TO_NAVIGATION } from '../../../ui/actions'
import { arriveAtStop } from './arriveAtStop'

const now = '2030-05-06T10:00:00.000Z'
const market = { id: 900, key: 'M' }
const [first, second] = [
  { id: 21, key: 'A' },
  { id: 22, key: 'B' },
]
const visit = makeStop(1, { location: market, transport: first })
const sameVisit = makeStop(2, { location: market, transport: second })
const pause = makeStop(1, { stopType: { id: 9, type: 'PAID_BREAK' } })

it.each([
  ['a customer, with the goods on top', [visit, sameVisit], { detailLevel: 'LINEITEM' }, true],
  ['a pause', [pause], { detailLevel: 'LINEITEM' }, false],
  [
    'a customer who is served later',
    [visit],
    { detailLevel: 'LINEITEM', driverMustDoStartService: true },
    false,
  ],
  ['a customer without details', [visit], { detailLevel: 'STOP' }, false],
])('arrives at %s', (_, stops, settings, opensGoods) => {
  let state = stateWith({
    route: reduceAll(undefined, load(makeRoute(stops))),
    configuration: configuration.reducer(
      undefined,
      act(FETCH_USER_CONFIGURATION.SUCCEEDED, { args: {}, data: settings }),
    ),
  })
  const [row] = getPendingStops(state)
  const sent: Action[] = []
  if (row)
    sendAll(
      arriveAtStop(row),
      () => ({ state, now }),
      action => {
        sent.push(action)
        state = { ...state, route: reduceAll(state.route, action) }
      },
    )

  expect(sent.map(({ type }) => type)).toContain(opensGoods ? WENT_FORWARD_TO_NAVIGATION : PUSHED_NAVIGATION)
  const queued = sent.filter(({ type }) => type === PUSH_ITEM).map(({ payload }) => payload)
  expect(queued).toMatchObject([
    { callName: 'arriveStop', args: { stopKeys: stops.map(({ key }) => key), actualArrival: now } },
  ])
})
