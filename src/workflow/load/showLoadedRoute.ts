import { getUserConfiguration, shouldNotifyNoHosTypeError } from '../../configuration/selectors'
import { RESUMED_ROUTE } from '../../login/actions'
import {
  arriveDestinationIfPossible,
  FETCH_ROUTE_DETAILS,
  INFORM_NEXT_STOP,
  SYNC_ROUTE_BY_NOTIFICATION,
} from '../../route/actions'
import {
  getLastStopIsDestination,
  getLastSyncDate,
  getProactiveRouteOptApplied,
  hasDepartedOrigin,
  hasPendingStops,
  isArrivingDestinationOrCompletingRoute,
} from '../../route/selectors'
import { isLoggedIn } from '../../session/security/selectors'
import type { ActionOf } from '../../store/action'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { forroPopupActions } from '../../ui/actions'
import { restoreRouteNavigation } from './pagesOfLoadedRoute'

type Loaded = ActionOf<typeof FETCH_ROUTE_DETAILS.SUCCEEDED | typeof SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED>

/** The last visit was the destination itself. */
const isAtDestination = (state: RootState) =>
  getLastStopIsDestination(state) && hasDepartedOrigin(state) && !hasPendingStops(state)

/** Otherwise no page of the route opens, and `login/startSession` tells the driver what is missing. */
const isReady = (state: RootState) =>
  isLoggedIn(state) &&
  !shouldNotifyNoHosTypeError(state) &&
  Object.keys(getUserConfiguration(state)).length > 0

const openRoute =
  ({ payload: { args } }: Loaded) =>
  ({ state }: Now): Sendable<RootState> => {
    const mustArrive = isAtDestination(state)
    const canOpenPages = !args.preventNavigationOnSuccess && isReady(state)
    // A route that was open already stays as it is until the arrival is reported.
    const mustOpenPages = canOpenPages && !(mustArrive && args.hasLoadedRouteBefore)
    return [
      mustOpenPages ? restoreRouteNavigation(args.cameFromNotification) : [],
      // The arrival itself may have asked for this load.
      mustArrive && !isArrivingDestinationOrCompletingRoute(state) ? arriveDestinationIfPossible() : [],
    ]
  }

/** What the driver sees when the route has come. */
export const showLoadedRouteRoutine = [
  latest([FETCH_ROUTE_DETAILS.SUCCEEDED, SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED], openRoute),
  latest(RESUMED_ROUTE, () => restoreRouteNavigation()),
  // For the answer to the next suggestion, which tells the server how new the route on the phone was.
  latest(
    INFORM_NEXT_STOP.QUEUED,
    () =>
      ({ state }: Now) =>
        forroPopupActions.savePopUpData({
          proactiveRouteOptApplied: getProactiveRouteOptApplied(state),
          lastSyncDate: getLastSyncDate(state),
        }),
  ),
] satisfies Routine
