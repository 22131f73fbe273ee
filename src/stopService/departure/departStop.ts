import { pushMultipleItems } from '../../calls/queue/actions'
import {
  arriveDestinationIfPossible,
  CANCEL_STOP,
  clearSentEmails,
  DEPART_STOP,
  DEPART_STOP_ANNOUNCED,
  REDELIVER_STOP,
  selectStop,
  UNDELIVER_STOP,
  UPDATE_ENTITY_ACTUALS,
} from '../../route/actions'
import { isStopInProgress } from '../../route/rules/stopStatus'
import { getSelectedStop, isLoadingDeliver, wasLastStopDestination } from '../../route/selectors'
import { ask, read, send, until, wait } from '../../store/effects'
import type { Now, RootState } from '../../store/state'
import { every, latest, leading, type Routine } from '../../store/watch'
import { showPage } from '../../ui/actions'
import { updateActuals } from '../items/updateActuals'
import { deliveryDetailSelectors, getSelectedStopItems } from '../selectors'
import type { Departure, Leaving, Obstacle, StopWrite } from './departure'

/** The driver leaves without having delivered in one go, or changed something after that. */
const hasChecksToReport = (state: RootState) =>
  isStopInProgress(getSelectedStop(state)) &&
  getSelectedStopItems(state).some(({ rowId }) => deliveryDetailSelectors.isUnreported(state, rowId))

const findObstacle = (state: RootState, obstacles: readonly Obstacle[]) =>
  obstacles.find(({ isInTheWay }) => isInTheWay(state))

const queueAll =
  <Args extends readonly unknown[]>(writes: readonly StopWrite<Args>[], ...args: Args) =>
  ({ state }: Now) => {
    const items = writes.flatMap(write => write(state, ...args))
    return items.length > 0 ? pushMultipleItems(items) : undefined
  }

/** With the time of the tap, and in the order in which the office must hear of it. */
function* depart({ obstacles, writes }: Departure, leaving: Leaving) {
  // What was delivered a moment ago goes first. Only once everybody has heard of it is it known what's left to tell.
  if (yield* read(isLoadingDeliver)) {
    yield* until((state: RootState) => !isLoadingDeliver(state))
    yield* wait(0)
  }
  if (yield* read(hasChecksToReport)) {
    yield* ask(updateActuals(true), UPDATE_ENTITY_ACTUALS.SUCCEEDED, UPDATE_ENTITY_ACTUALS.FAILED)
  }
  const obstacle = yield* read(findObstacle, obstacles)
  return obstacle?.tell ?? queueAll(writes, leaving)
}

const arriveDestinationWhenDone = ({ state }: Now) =>
  wasLastStopDestination(state) ? arriveDestinationIfPossible() : undefined

/** The next stop comes. One by one: others may still want to know which stop was selected. */
const leaveStop = () =>
  send(showPage('StopListPage'), clearSentEmails(), selectStop(), arriveDestinationWhenDone)

/** The driver may still owe the customer something, and is back at the stop to see to it. */
function* endStop({ afterwards }: Departure) {
  const obstacle = yield* read(findObstacle, afterwards)
  if (obstacle) yield* send(showPage('StopArrivalDetailsPage'), obstacle.tell)
  else yield* leaveStop()
}

const endings = [REDELIVER_STOP.QUEUED, UNDELIVER_STOP.QUEUED, CANCEL_STOP.QUEUED] as const

export const createDepartureRoutine = (departure: Departure): Routine => [
  leading(DEPART_STOP_ANNOUNCED, ({ payload }) => depart(departure, payload)),
  every(endings, () => queueAll(departure.settlements)),
  latest(DEPART_STOP.QUEUED, leaveStop),
  latest(endings, () => endStop(departure)),
]
