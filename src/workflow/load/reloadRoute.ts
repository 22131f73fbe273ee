import { SERVER_ON } from '../../calls/connectivity/actions'
import { RESUME_APP } from '../../calls/phone/actions'
import { RESET_QUEUE_REDUCER_STATE } from '../../calls/queue/actions'
import { hasFetchRouteDetailsInQueue } from '../../calls/queue/selectors'
import { fetchDriverStatus } from '../../hours/hosEvents'
import { LOAD } from '../../persistence/actions'
import { getPushKey } from '../../plugins/pushNotification/selectors'
import { FETCH_ROUTE_DETAILS, SYNC_ROUTE_BY_NOTIFICATION, SYNC_ROUTE_REQUESTED } from '../../route/actions'
import {
  getActiveRouteId,
  getLastSyncDate,
  getLoadOutcome,
  getRouteIdToLoad,
  isFetchingRouteDetails,
  isRouteDoubtful,
  isRouteLeftOver,
  isRouteUpToDate,
} from '../../route/selectors'
import { isLoggedIn, isSessionStarting } from '../../session/security/selectors'
import { wait } from '../../store/effects'
import type { Now, RootState } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { ALL_NAVIGATION_ACTION_TYPES } from '../../ui/actions'
import { isOnPage } from '../../ui/selectors'
import { getToday } from '../../ui/today'
import { requestRouteDetails } from './requestRouteDetails'

/** Not while the driver looks at a route that may be loaded next. */
const isLoadedRouteShown = (state: RootState) => {
  const routeId = getActiveRouteId(state)
  return routeId !== undefined && routeId === getRouteIdToLoad(state)
}

/** The phone was away overnight, and the route and the duty may have ended on another one. */
const isOfEarlierDay = (state: RootState) => Date.parse(getLastSyncDate(state) ?? '') < getToday(state)

const reloadRoute = (syncOnQueue: boolean) => (now: Now) =>
  isLoadedRouteShown(now.state)
    ? [
        isOfEarlierDay(now.state) ? fetchDriverStatus : [],
        requestRouteDetails(syncOnQueue, { preventNavigationOnSuccess: true }),
      ]
    : undefined

/** Phones that get the office's news by push need no reload. That a company uses push doesn't mean that this one does. */
const isOld = ({ state, now }: Now) =>
  isOnPage(state, 'StopListPage') && getPushKey(state) === undefined && !isRouteUpToDate(state, now)

const isReloadDue = ({ state }: Now) =>
  isLoggedIn(state) && !isFetchingRouteDetails(state) && !hasFetchRouteDetailsInQueue(state)

/** The login brought no route, and the driver went on without the server with the one that was there. */
const goesOnWithOldRoute = (state: RootState) => isRouteLeftOver(state) && !isSessionStarting(state)

/**
 * The reload that was to settle something has failed, or came before the office knew all that the driver did. Until
 * another one comes, the driver goes by a guess.
 */
const settleDoubt = (now: Now) =>
  [isRouteDoubtful, goesOnWithOldRoute, isOfEarlierDay].some(isGuess => isGuess(now.state)) &&
  isReloadDue(now)
    ? reloadRoute(true)
    : undefined

/** Keeps the loaded route like the server's, and the driver on the page. */
export const reloadRouteRoutine = [
  latest(SYNC_ROUTE_REQUESTED, function* ({ payload }) {
    // First let the reducers and routines finish with the call whose conflict asked for this reload.
    yield* wait(0)
    return reloadRoute(payload.syncOnQueue)
  }),
  latest(
    ALL_NAVIGATION_ACTION_TYPES,
    () => (now: Now) => (isOld(now) && isReloadDue(now) ? reloadRoute(true) : settleDoubt),
  ),
  latest([SERVER_ON, RESUME_APP, LOAD, RESET_QUEUE_REDUCER_STATE], () => settleDoubt),
  latest(
    [FETCH_ROUTE_DETAILS.SUCCEEDED, SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED],
    () => (now: Now) => (getLoadOutcome(now.state) === 'news' ? settleDoubt : undefined),
  ),
] satisfies Routine
