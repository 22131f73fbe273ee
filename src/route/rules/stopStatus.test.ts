import { expect, test } from 'vitest'
import { mapReasonCodeKeysToIds } from './reasonCodes'
import { getStopStatusInfo, isStopInProgress, isStopPending } from './stopStatus'

const code = { id: 1 }

test.each([
  [{}, 'Projected', '', 'pending'],
  [{ plannedArrival: '1', projectedArrival: '2' }, 'Projected', '2', 'pending'],
  [{ plannedArrival: '1', actualArrival: '3' }, 'Arrived', '3', 'in progress'],
  [{ actualArrival: '3', undeliverableCode: code }, 'Undeliverable', '3', 'in progress'],
  [{ actualArrival: '3', actualDeparture: '4' }, 'Departed', '4', 'done'],
  [{ actualDeparture: '4', cancelCode: code }, 'Canceled', '4', 'done'],
  [{ actualArrival: '3', actualCancel: '5', cancelCode: code }, 'Canceled', '5', 'done'],
])('%j is %s', (stop, status, time, progress) => {
  expect(getStopStatusInfo(stop)).toMatchObject({ status, time })
  expect([isStopPending(stop), isStopInProgress(stop)]).toEqual([
    progress !== 'done',
    progress === 'in progress',
  ])
})

test('reasons of other apps get their ids, by key or description', () => {
  const reasonCodes = [
    { id: 4, key: 'BROKEN' },
    { id: 5, key: 'X', description: 'Too late' },
  ]
  const order = {
    id: 1,
    shortReasonCode: { key: 'Too late' },
    overReasonCode: { id: 9 },
    lineItems: [{ id: 2, damagedReasonCode: { key: 'BROKEN' }, pickupReasonCode: { key: 'unknown' } }],
  }
  expect(mapReasonCodeKeysToIds(order, reasonCodes)).toEqual({
    id: 1,
    shortReasonCode: { id: 5 },
    overReasonCode: { id: 9 },
    lineItems: [{ id: 2, damagedReasonCode: { id: 4 } }],
  })
})
