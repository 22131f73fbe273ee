import { requestApiCall } from '../calls/connectivity/actions'
import { startGps } from '../calls/phone/actions'
import { getSimplifiedVlDriverWorkflow, getStartHosOnStartRoute } from '../configuration/selectors'
import { changeDriverStatus } from '../driver/actions'
import { ON_DUTY } from '../driver/constants'
import { ARRIVE_DESTINATION, COMPLETE_ROUTE, DEPART_ORIGIN, START_ROUTE } from '../route/actions'
import { getActiveRouteId, getActiveRouteStatus } from '../route/selectors'
import { updateRouteViewStatus } from '../routeView/actions'
import { proactiveRouteOptEnabled } from '../session/featureToggle/selectors'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import { latest, type Routine } from '../store/watch'
import { fetchSuggestionRules } from './load/fetchAtLoad'
import { askForDelayReason } from './routeDelay'

function* onRouteStarted() {
  yield* askForDelayReason('ROUTE_START')
  return beginDriving
}

const beginDriving = ({ state, now }: Now): Sendable<RootState> => {
  const routeId = getActiveRouteId(state)
  if (routeId === undefined) return []
  return [
    proactiveRouteOptEnabled(state) ? fetchSuggestionRules(routeId) : [],
    getStartHosOnStartRoute(state) ? changeDriverStatus(ON_DUTY) : [],
    startGps(),
    getSimplifiedVlDriverWorkflow(state)
      ? requestApiCall('departOrigin', { routeId, actualDeparture: now }, DEPART_ORIGIN)
      : [],
  ]
}

/** In the list of routes the one under way gets its new status. */
const updateRouteView = ({ state }: Now) => {
  const routeId = getActiveRouteId(state)
  return routeId === undefined ? undefined : updateRouteViewStatus(routeId, getActiveRouteStatus(state))
}

export const startRouteRoutine = [
  latest(START_ROUTE.SUCCEEDED, onRouteStarted),
  latest(
    [START_ROUTE, DEPART_ORIGIN, ARRIVE_DESTINATION, COMPLETE_ROUTE].map(({ SUCCEEDED }) => SUCCEEDED),
    () => updateRouteView,
  ),
] satisfies Routine
