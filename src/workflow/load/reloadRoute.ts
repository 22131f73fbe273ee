import { hasFetchRouteDetailsInQueue } from '../../calls/queue/selectors'
import { getPushNotificationEnabled } from '../../configuration/selectors'
import { SYNC_ROUTE_REQUESTED } from '../../route/actions'
import { getActiveRouteId, isRouteUpToDate } from '../../route/selectors'
import { getActiveRouteViewId } from '../../routeView/selectors'
import { wait } from '../../store/effects'
import type { Now, RootState } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { ALL_NAVIGATION_ACTION_TYPES } from '../../ui/actions'
import { isOnPage } from '../../ui/selectors'
import { requestRouteDetails } from './requestRouteDetails'

/** Not while the driver looks at a route that may be loaded next. */
const isLoadedRouteShown = (state: RootState) => {
  const routeId = getActiveRouteId(state)
  return routeId !== undefined && routeId === getActiveRouteViewId(state)
}

const reloadRoute = (syncOnQueue: boolean) => (now: Now) =>
  isLoadedRouteShown(now.state)
    ? requestRouteDetails(syncOnQueue, { preventNavigationOnSuccess: true })
    : undefined

/** Phones that get the office's news by push need no reload. */
const isStale = ({ state, now }: Now) =>
  isOnPage(state, 'StopListPage') &&
  !getPushNotificationEnabled(state) &&
  !isRouteUpToDate(state, now) &&
  !hasFetchRouteDetailsInQueue(state)

/** Keeps the loaded route like the server's, and the driver on the page. */
export const reloadRouteRoutine = [
  latest(SYNC_ROUTE_REQUESTED, function* ({ payload }) {
    // A call that ran into a conflict still has to take effect.
    yield* wait(0)
    return reloadRoute(payload.syncOnQueue)
  }),
  latest(ALL_NAVIGATION_ACTION_TYPES, () => (now: Now) => (isStale(now) ? reloadRoute(true) : undefined)),
] satisfies Routine
