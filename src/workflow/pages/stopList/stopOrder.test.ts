import { expect, it } from 'vitest'
import { stateWith } from '../../../app/testState'
import { PUSH_ITEM } from '../../../calls/queue/actions'
import { reducer } from '../../../route/reducer'
import { load, makeRoute, makeStop } from '../../../route/testRecords'
import type { Action } from '../../../store/action'
import { sendAll } from '../../../store/sendable'
import type { RootState } from '../../../store/state'
import { moveStop, saveOrder } from './stopOrder'

const done = (id: number, place: number) =>
  makeStop(id, { actualSequenceNum: place, actualDeparture: '2030-05-06T09:00:00Z' })

const start = (): RootState =>
  stateWith({
    route: reducer(
      undefined,
      load(makeRoute([done(1, 2), makeStop(2), done(3, 1), makeStop(4), makeStop(5), makeStop(6)])),
    ),
  })

it('numbers the stops in the order into which the driver moved them, behind those that are done', () => {
  let state = start()
  const sent: Action[] = []
  const send = (sendable: typeof saveOrder) =>
    sendAll(
      sendable,
      () => ({ state, now: '2030-05-06T10:00:00.000Z' }),
      action => {
        sent.push(action)
        state = { ...state, route: reducer(state.route, action) }
      },
    )

  send(saveOrder)
  expect(sent.some(({ type }) => type === PUSH_ITEM)).toBe(false)

  send(moveStop(0, 3))
  send(moveStop(2, 1))
  send(saveOrder)
  const queued = sent.find(({ type }) => type === PUSH_ITEM)
  expect(queued?.payload).toMatchObject({
    callName: 'sendStopsToReorder',
    args: {
      routeId: 1,
      stops: [
        { key: 'S3', plannedSequenceNum: 1 },
        { key: 'S1', plannedSequenceNum: 2 },
        { key: 'S4', plannedSequenceNum: 3 },
        { key: 'S6', plannedSequenceNum: 4 },
        { key: 'S5', plannedSequenceNum: 5 },
        { key: 'S2', plannedSequenceNum: 6 },
      ],
    },
  })
})
