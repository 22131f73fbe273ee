import { pushItem } from '../../calls/queue/actions'
import { stopDelayReasonsActions } from '../../configuration/actions'
import { DELAY_TYPE } from '../../configuration/constants'
import {
  getArriveStopDelayMinutesToAsk,
  getStopDelayTypes,
  stopDelayReasonsSelector,
} from '../../configuration/selectors'
import { ARRIVE_STOP, SEND_ROUTE_DELAY } from '../../route/actions'
import { getActiveRouteId, getSelectedStop, getSelectedStopServerId } from '../../route/selectors'
import type { Now, RootState } from '../../store/state'
import { every, latest, type Routine } from '../../store/watch'
import { popNavigation, pushNavigation } from '../../ui/actions'
import { getDiffBetweenDatesInMinutes } from '../../util/dates'

function getDelayMinutes(state: RootState): number {
  const { plannedArrival, actualArrival } = getSelectedStop(state)
  return getDiffBetweenDatesInMinutes(plannedArrival, actualArrival)
}

/** From the question there's no way back: it's asked only when there are answers to pick. */
function askForDelayReason({ state }: Now) {
  const limit = getArriveStopDelayMinutesToAsk(state)
  const mustAsk = limit > 0 && getDelayMinutes(state) > limit && getStopDelayTypes(state).length > 0
  return mustAsk ? pushNavigation('StopDelayReasonSelectionPage') : undefined
}

function sendDelay({ state }: Now) {
  const routeId = getActiveRouteId(state)
  const delayReasonId = stopDelayReasonsSelector.getSelectedItemId(state)
  if (routeId === undefined || delayReasonId === undefined) return
  return pushItem(
    'sendRouteDelay',
    {
      routeId,
      // Of a stop that was made on the phone the server may not know yet: then it hears only of the route.
      stopId: getSelectedStopServerId(state),
      delayReasonId,
      delayMinutes: getDelayMinutes(state),
      delayType: DELAY_TYPE.STOP,
    },
    SEND_ROUTE_DELAY,
  )
}

/** Has the driver say why the arrival is late, if it is. */
export const arrivalDelayRoutine = [
  every(ARRIVE_STOP.QUEUED, () => askForDelayReason),
  latest(stopDelayReasonsActions.FINISH_ITEM_SELECTING, () => [
    sendDelay,
    popNavigation(),
    stopDelayReasonsActions.resetReducerState(),
  ]),
] satisfies Routine
