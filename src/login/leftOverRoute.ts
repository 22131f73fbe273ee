import { stopGps } from '../calls/phone/actions'
import { PROCESS_QUEUE, RESET_QUEUE_REDUCER_STATE } from '../calls/queue/actions'
import { hasWorkInQueue } from '../calls/queue/selectors'
import { resetRouteReducerState, resetSelfBillingReducerState, setPrePrintedNumber } from '../route/actions'
import { getActiveRouteId, getPrePrintedNumber, isRouteLeftOver } from '../route/selectors'
import { FETCH_STARTED_ROUTE_VIEWS, resetRouteViewReducerState } from '../routeView/actions'
import { getActiveRouteViewId, isFetchingRouteViews } from '../routeView/selectors'
import { hasValidSession } from '../session/security/selectors'
import type { Now, RootState } from '../store/state'
import { latest, type Routine } from '../store/watch'
import { showPages } from '../ui/actions'
import { SETTINGS_AND_LOGIN_NAVIGATIONS } from '../ui/pages'
import { isPageOpen } from '../ui/selectors'

export const forgetRoute = ({ state }: Now) => [
  resetRouteViewReducerState(),
  resetRouteReducerState(),
  resetSelfBillingReducerState(),
  // The driver still has the same pad of pre-printed forms: their numbers go on.
  setPrePrintedNumber(getPrePrintedNumber(state)),
]

/** The server has all of the route's work, and the driver isn't on that route any more. */
const isDone = (state: RootState) =>
  isRouteLeftOver(state) &&
  hasValidSession(state) &&
  !hasWorkInQueue(state) &&
  !isFetchingRouteViews(state) &&
  getActiveRouteId(state) !== getActiveRouteViewId(state)

/** A login leaves the route on the phone until the server knows its work, and has said what the driver is to do. */
export const leftOverRouteRoutine = [
  latest(
    [FETCH_STARTED_ROUTE_VIEWS.SUCCEEDED, PROCESS_QUEUE.SUCCEEDED, RESET_QUEUE_REDUCER_STATE],
    () =>
      ({ state }: Now) =>
        isDone(state)
          ? [
              // After a login without the server the driver may have gone on with it.
              isPageOpen(state, 'RouteAtAGlancePage')
                ? showPages([...SETTINGS_AND_LOGIN_NAVIGATIONS, 'RouteLoadPage'])
                : [],
              stopGps(),
              resetRouteReducerState(),
              resetSelfBillingReducerState(),
            ]
          : undefined,
  ),
] satisfies Routine
