import { flushQueueBeforeRouteAction } from '../../calls/queue/flush'
import { now } from '../../calls/services'
import { FETCH_ROUTE_DETAILS } from '../../route/actions'
import { getActiveRouteId, isRouteUpToDate } from '../../route/selectors'
import { getActiveRouteViewId } from '../../routeView/selectors'
import { hasValidSession } from '../../session/security/selectors'
import { is } from '../../store/action'
import { ask, read, send } from '../../store/effects'
import type { Now } from '../../store/state'
import { pushNavigation } from '../../ui/actions'
import { isOnPage } from '../../ui/selectors'
import { requestRouteDetails } from '../load/requestRouteDetails'

// What must be so before the driver arrives at the destination or completes the route: the server has all that
// happened before, and the phone knows what the office changed.

const openLogin = ({ state }: Now) => (isOnPage(state, 'LoginPage') ? undefined : pushNavigation('LoginPage'))

/** Tells whether the route can be reported. If not, the driver sees why. */
export function* requireSessionForRouteAction() {
  // A reload may have taken the route away at the moment of the tap.
  if ((yield* read(getActiveRouteId)) === undefined) return false
  if (yield* read(hasValidSession)) return yield* flushQueueBeforeRouteAction()
  yield* send(openLogin)
  return false
}

/** Loads the route again when it's too old. Tells whether it's up to date. */
export function* ensureRouteUpToDate() {
  if (yield* read(isRouteUpToDate, yield* now())) return true
  if (!(yield* read(getActiveRouteViewId))) return false
  const answer = yield* ask(requestRouteDetails(), FETCH_ROUTE_DETAILS.SUCCEEDED, FETCH_ROUTE_DETAILS.FAILED)
  return is(answer, FETCH_ROUTE_DETAILS.SUCCEEDED)
}
