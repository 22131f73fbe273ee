import { LOAD } from '../../persistence/actions'
import {
  CANCEL_STOP,
  DEPART_STOP,
  DEPART_STOP_ANNOUNCED,
  ENDINGS_REFUSED,
  PREPARE_FINISH_BULK_ARRIVE,
  REDELIVER_STOP,
  UNDELIVER_STOP,
} from '../../route/actions'
import { getSelectedStopKeys } from '../../route/selectors'
import type { PayloadOf } from '../../store/action'
import { read, send } from '../../store/effects'
import type { Now, RootState } from '../../store/state'
import { every, latest, leading, type Routine } from '../../store/watch'
import { showPage } from '../../ui/actions'
import { type Departure, findObstacle, type Leaving, queueAll } from './departure'
import { finishBulkArrival, leaveStop, resumeLeaving } from './leaveStop'
import { reportChecks } from './reportChecks'

/** With the time of the tap, and in the order in which the office must hear of it. */
function* depart({ obstacles, writes }: Departure, leaving: Leaving) {
  yield* reportChecks()
  const obstacle = yield* read(findObstacle, obstacles)
  return obstacle?.tell ?? queueAll(writes, leaving)
}

const endings = [REDELIVER_STOP.QUEUED, UNDELIVER_STOP.QUEUED, CANCEL_STOP.QUEUED] as const

const getEndedKeys = ({ args }: PayloadOf<(typeof endings)[number]>): readonly string[] =>
  'stopsKeys' in args ? args.stopsKeys.map(({ key }) => key) : args.stopKeys

/** Of stops that are canceled from the list, none is the one at which the driver recorded something. */
const isSelected = (state: RootState, endedKeys: readonly string[]) =>
  getSelectedStopKeys(state).some(key => endedKeys.includes(key))

const settle =
  ({ settlements }: Departure, endedKeys: readonly string[]) =>
  ({ state }: Now) =>
    isSelected(state, endedKeys) ? queueAll(settlements) : undefined

/** The driver may still owe the customer something, and is back at the stop to see to it. */
function* endStop(departure: Departure, endedKeys: readonly string[]) {
  const obstacle = (yield* read(isSelected, endedKeys)) && (yield* read(findObstacle, departure.afterwards))
  if (obstacle) yield* send(showPage('StopArrivalDetailsPage'), obstacle.tell)
  else yield* leaveStop(departure)
}

export const createDepartureRoutine = (departure: Departure): Routine => [
  leading(DEPART_STOP_ANNOUNCED, ({ payload }) => depart(departure, payload)),
  every(endings, ({ payload }) => settle(departure, getEndedKeys(payload))),
  latest([DEPART_STOP.QUEUED, ENDINGS_REFUSED], () => leaveStop(departure)),
  latest(endings, ({ payload }) => endStop(departure, getEndedKeys(payload))),
  latest(LOAD, () => resumeLeaving(departure)),
  leading(PREPARE_FINISH_BULK_ARRIVE, () => finishBulkArrival(departure)),
]
