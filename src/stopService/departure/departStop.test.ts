import { expect, test } from 'vitest'
import { runRoutine } from '../../app/testStore'
import { PUSHED_MULTIPLE_ITEMS, pushItem } from '../../calls/queue/actions'
import { announceDepartStop, DEPART_STOP, DEPART_STOP_ANNOUNCED, START_SERVICE } from '../../route/actions'
import { openBottomMenu } from '../../ui/actions'
import { createDepartureRoutine } from './departStop'

const time = '2030-05-06T10:00:00.000Z'

test.each([
  ['once, in the order of the table', false, [PUSHED_MULTIPLE_ITEMS], ['startService', 'departStop']],
  ['not as long as something is in the way', true, [openBottomMenu().type], []],
])('the office hears of a departure %s', (_, isInTheWay, types, calls) => {
  const { send, sent, read } = runRoutine(
    createDepartureRoutine({
      obstacles: [{ isInTheWay: () => isInTheWay, tell: openBottomMenu() }],
      writes: [
        (_, { stopKeys }) => [
          pushItem('startService', { routeId: 1, stopKeys, actualService: time }, START_SERVICE),
        ],
        (_, leaving) => [pushItem('departStop', { routeId: 1, ...leaving }, DEPART_STOP)],
      ],
      writesInGroup: [],
      settlements: [],
      afterwards: [],
    }),
  )
  send(announceDepartStop(['S1'], time))
  expect(sent.map(({ type }) => type)).toEqual([DEPART_STOP_ANNOUNCED, ...types])
  const queued = read(({ queue }) => queue.normalPriorityRequests)
  expect(queued.map(item => 'callName' in item && item.callName)).toEqual(calls)
})
