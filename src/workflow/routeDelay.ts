import { pushItem } from '../calls/queue/actions'
import { routeDelayReasonsActions } from '../configuration/actions'
import { DELAY_TYPE } from '../configuration/constants'
import {
  getCompleteRouteDelayMinutesToAsk,
  getRouteDelayTypeReasons,
  getStartRouteDelayMinutesToAsk,
  routeDelayReasonsSelector,
} from '../configuration/selectors'
import { SEND_ROUTE_DELAY } from '../route/actions'
import {
  getActiveRouteId,
  getActualCompleteRoute,
  getActualStartRoute,
  getPlannedCompleteRoute,
  getPlannedStartRoute,
} from '../route/selectors'
import { isLoggedIn } from '../session/security/selectors'
import { read, send, until } from '../store/effects'
import type { Now, RootState } from '../store/state'
import { latest, type Routine } from '../store/watch'
import { popNavigation, showPage } from '../ui/actions'
import { isPageOpen } from '../ui/selectors'
import { getDiffBetweenDatesInMinutes } from '../util/dates'

const { ROUTE_START, ROUTE_END } = DELAY_TYPE
type DelayType = typeof ROUTE_START | typeof ROUTE_END

const delays = {
  [ROUTE_START]: {
    getLimit: getStartRouteDelayMinutesToAsk,
    getPlanned: getPlannedStartRoute,
    getActual: getActualStartRoute,
  },
  [ROUTE_END]: {
    getLimit: getCompleteRouteDelayMinutesToAsk,
    getPlanned: getPlannedCompleteRoute,
    getActual: getActualCompleteRoute,
  },
} as const

function getDelayMinutes(state: RootState, type: DelayType): number {
  const { getPlanned, getActual } = delays[type]
  return getDiffBetweenDatesInMinutes(getPlanned(state), getActual(state))
}

/** A question without an answer to pick would keep the driver for ever. */
const mustExplainDelay = (state: RootState, type: DelayType): boolean => {
  const limit = delays[type].getLimit(state)
  return limit > 0 && getDelayMinutes(state, type) > limit && getRouteDelayTypeReasons(state).length > 0
}

/** Has the driver say why the route is late, if it is. Whoever signs out instead isn't asked again. */
export function* askForDelayReason(type: DelayType) {
  if (!(yield* read(isLoggedIn)) || !(yield* read(mustExplainDelay, type))) return
  yield* send(showPage('RouteDelayReasonSelectionPage'))
  yield* until((state: RootState) => !isPageOpen(state, 'RouteDelayReasonSelectionPage'))
}

function sendDelay({ state }: Now) {
  const routeId = getActiveRouteId(state)
  const delayReasonId = routeDelayReasonsSelector.getSelectedItemId(state)
  if (routeId === undefined || delayReasonId === undefined) return
  const delayType = getActualCompleteRoute(state) ? ROUTE_END : ROUTE_START
  const delayMinutes = getDelayMinutes(state, delayType)
  return pushItem('sendRouteDelay', { routeId, delayReasonId, delayMinutes, delayType }, SEND_ROUTE_DELAY)
}

export const routeDelayRoutine = [
  latest(routeDelayReasonsActions.FINISH_ITEM_SELECTING, () => [
    sendDelay,
    popNavigation(),
    routeDelayReasonsActions.resetReducerState(),
  ]),
] satisfies Routine
