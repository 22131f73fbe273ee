import { isConnected } from '../../calls/connectivity/selectors'
import { flushQueueBeforeRouteAction } from '../../calls/queue/flush'
import { now } from '../../calls/services'
import { logInSilently, readCredentials } from '../../login/silentLogin'
import { getActiveRouteId, isRouteUpToDate } from '../../route/selectors'
import { hasValidSession } from '../../session/security/selectors'
import { read, send } from '../../store/effects'
import type { Now } from '../../store/state'
import { pushNavigation } from '../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import { isOnPage } from '../../ui/selectors'
import { loadRouteAgain } from '../load/requestRouteDetails'

// What must be so before the driver arrives at the destination or completes the route: the server has all that
// happened before, and the phone knows what the office changed.

const openLogin = ({ state }: Now) => (isOnPage(state, 'LoginPage') ? undefined : pushNavigation('LoginPage'))

/** Tells whether the route can be reported. If not, the driver sees why. */
export function* requireSessionForRouteAction() {
  // A reload may have taken the route away at the moment of the tap.
  if ((yield* read(getActiveRouteId)) === undefined) return false
  if ((yield* read(hasValidSession)) || (yield* logInSilently())) return yield* flushQueueBeforeRouteAction()
  // A password is of no use without the server, unless the phone has lost it.
  const isWaiting = !(yield* read(isConnected)) && (yield* readCredentials())
  yield* send(isWaiting ? notice('loader.server.unreachable', NOTIFICATION_TYPE_ERROR) : openLogin)
  return false
}

/** Loads the route again when it's too old. Tells whether it's up to date. */
export function* ensureRouteUpToDate() {
  return (yield* read(isRouteUpToDate, yield* now())) || (yield* loadRouteAgain())
}
