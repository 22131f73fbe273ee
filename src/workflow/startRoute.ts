import { startGps } from '../calls/phone/actions'
import { getSimplifiedVlDriverWorkflow, getStartHosOnStartRoute } from '../configuration/selectors'
import { changeDriverStatus } from '../driver/actions'
import { ON_DUTY } from '../driver/constants'
import { ARRIVE_DESTINATION, COMPLETE_ROUTE, DEPART_ORIGIN, START_ROUTE } from '../route/actions'
import { COMPLETED, STARTED } from '../route/routeStatus'
import { getActiveRouteId, getActiveRouteStatus } from '../route/selectors'
import { updateRouteViewStatus } from '../routeView/actions'
import { proactiveRouteOptEnabled } from '../session/featureToggle/selectors'
import { isLoggedIn, isSessionStarting } from '../session/security/selectors'
import { until } from '../store/effects'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import { latest, type Routine } from '../store/watch'
import { startRouteOrLeaveOrigin } from './countdown'
import { fetchSuggestionRules } from './load/fetchAtLoad'

/** The driver can go: what belongs to being on the road begins. */
export function* beginDriving() {
  yield* until((state: RootState) => isLoggedIn(state) && !isSessionStarting(state))
  return ({ state }: Now): Sendable => {
    const routeId = getActiveRouteId(state)
    const status = getActiveRouteStatus(state)
    if (routeId === undefined || status === COMPLETED) return []
    return [
      proactiveRouteOptEnabled(state) ? fetchSuggestionRules(routeId) : [],
      getStartHosOnStartRoute(state) ? changeDriverStatus(ON_DUTY) : [],
      startGps(),
      getSimplifiedVlDriverWorkflow(state) && status === STARTED ? startRouteOrLeaveOrigin() : [],
    ]
  }
}

/** In the list of routes the one under way gets its new status. */
const updateRouteView = ({ state }: Now) => {
  const routeId = getActiveRouteId(state)
  return routeId === undefined ? undefined : updateRouteViewStatus(routeId, getActiveRouteStatus(state))
}

export const startRouteRoutine = [
  latest(
    [START_ROUTE, DEPART_ORIGIN, ARRIVE_DESTINATION, COMPLETE_ROUTE].map(({ SUCCEEDED }) => SUCCEEDED),
    () => updateRouteView,
  ),
] satisfies Routine
