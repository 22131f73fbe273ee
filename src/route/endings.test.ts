import { expect, test } from 'vitest'
import type { Action } from '../store/action'
import { CHECK_PAUSED_REQUESTS, planEndings, REQUEST_APPROVAL } from './actions'
import { getTimeLeft } from './endings'
import { endingsReducer } from './endingsReducer'
import { act } from './testRecords'

const NOON = Date.parse('2030-05-06T12:00:00.000Z')
const at = (seconds: number, action: Action): Action => ({ ...action, at: NOON + 1000 * seconds })
const planned = planEndings([
  { id: 'E', action: 'CANCEL_ONE_STOP', reasonId: 1, stopKeys: ['S1'], waitingTime: 600 },
])
const payload = { action: 'CANCEL_ONE_STOP', route: { id: 1 }, driver: { id: 2 }, status: 'PENDING' } as const
const asked = (data: { readonly timePassed?: number; readonly resumeDate?: string }) =>
  act(REQUEST_APPROVAL.SUCCEEDED, { args: { payload, endingId: 'E' }, data: { id: 7, ...data } })
const checked = (status: string) =>
  act(CHECK_PAUSED_REQUESTS.SUCCEEDED, { args: { requestId: 7 }, data: [{ status }] })

test.each<[string, readonly Action[], boolean, number]>([
  ['has not begun before the server has answered', [], true, 600],
  ['runs without a network', [], false, 500],
  ['goes on from what the server says', [at(10, asked({ timePassed: 120_000 }))], true, 390],
  ['goes on from the last pause', [at(10, asked({ resumeDate: '2030-05-06T12:00:04.000Z' }))], true, 504],
  [
    "began with the request, also by a phone that is ahead of the server's clock",
    [at(10, asked({ resumeDate: '2030-05-06T11:30:00.000Z' }))],
    true,
    500,
  ],
  [
    'stands still while a manager looks into it',
    [at(10, asked({})), at(40, checked('PAUSED')), at(60, checked('PAUSED')), at(80, checked('PENDING'))],
    true,
    550,
  ],
  ['runs on when the answer can no longer come', [at(10, asked({})), at(40, checked('PAUSED'))], false, 510],
  ['is never less than none', [at(10, asked({ timePassed: 900_000 }))], true, 0],
])('the time for an answer %s', (_, actions, isConnected, left) => {
  const [ending] = [at(0, planned), ...actions].reduce(endingsReducer, [])
  expect(ending && getTimeLeft(ending, NOON + 100_000, isConnected)).toBe(left)
})
