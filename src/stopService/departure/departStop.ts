import { pushItem } from '../../calls/queue/actions'
import {
  arriveDestinationIfPossible,
  CANCEL_STOP,
  DEPART_STOP,
  DEPART_STOP_ANNOUNCED,
  REDELIVER_STOP,
  selectStop,
  UNDELIVER_STOP,
  UPDATE_ENTITY_ACTUALS,
} from '../../route/actions'
import { isStopInProgress } from '../../route/rules/stopStatus'
import {
  getActiveRouteId,
  getLastStopIsDestination,
  getSelectedStop,
  hasPendingStops,
} from '../../route/selectors'
import type { ActionOf } from '../../store/action'
import { ask, read, send, until, wait } from '../../store/effects'
import type { Now, RootState } from '../../store/state'
import { every, latest, leading, type Routine } from '../../store/watch'
import { showPage } from '../../ui/actions'
import { updateActuals } from '../items/updateActuals'
import { deliveryDetailSelectors } from '../selectors'
import { sendAllRecorded, sendSettlements } from './recordedAtStop'

const isDelivering = ({ route }: RootState) => route.isLoadingDeliver

/** The driver leaves without having delivered in one go, or changed something after that. */
const hasChecksToReport = (state: RootState) =>
  deliveryDetailSelectors.hasUnreportedChecks(state) && isStopInProgress(getSelectedStop(state))

/** With the time of the tap, and in the order in which the office must hear of it. */
function* depart({ payload: { stopKeys, actualDeparture } }: ActionOf<typeof DEPART_STOP_ANNOUNCED>) {
  // What was delivered a moment ago goes first. Only once everybody has heard of it is it known what's left to tell.
  if (yield* read(isDelivering)) {
    yield* until((state: RootState) => !isDelivering(state))
    yield* wait(0)
  }
  if (yield* read(hasChecksToReport)) {
    yield* ask(updateActuals(true), UPDATE_ENTITY_ACTUALS.SUCCEEDED, UPDATE_ENTITY_ACTUALS.FAILED)
  }
  const routeId = yield* read(getActiveRouteId)
  if (routeId === undefined) return
  return [pushItem('departStop', { routeId, stopKeys, actualDeparture }, DEPART_STOP), sendAllRecorded]
}

/** The last stop was the destination itself. */
const arriveDestinationWhenDone = ({ state }: Now) =>
  getLastStopIsDestination(state) && !hasPendingStops(state) ? arriveDestinationIfPossible() : undefined

/** However the stop ended, the next one comes. One by one: others may still want to know which stop was selected. */
const leaveStop = () => send(showPage('StopListPage'), selectStop(), arriveDestinationWhenDone)

const endings = [REDELIVER_STOP.QUEUED, UNDELIVER_STOP.QUEUED, CANCEL_STOP.QUEUED] as const

export const departureRoutine = [
  leading(DEPART_STOP_ANNOUNCED, depart),
  every(endings, () => sendSettlements),
  latest([DEPART_STOP.QUEUED, ...endings], leaveStop),
] satisfies Routine
