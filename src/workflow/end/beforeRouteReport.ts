import { isConnected } from '../../calls/connectivity/selectors'
import { PROCESS_QUEUE, processQueue, RESET_QUEUE_REDUCER_STATE } from '../../calls/queue/actions'
import { hasItemInQueue } from '../../calls/queue/selectors'
import { now } from '../../calls/services'
import { FETCH_ROUTE_DETAILS } from '../../route/actions'
import { getActiveRouteId, isRouteUpToDate } from '../../route/selectors'
import { getActiveRouteViewId } from '../../routeView/selectors'
import { hasValidSession } from '../../session/security/selectors'
import { is } from '../../store/action'
import { ask, read, send } from '../../store/effects'
import type { Now } from '../../store/state'
import { pushNavigation, requestLoadingErrorPopupActions } from '../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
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

/** Sends what waits. Tells whether nothing does any more. */
export function* sendQueue() {
  while (yield* read(hasItemInQueue)) {
    const answer = yield* ask(
      processQueue(),
      PROCESS_QUEUE.SUCCEEDED,
      PROCESS_QUEUE.FAILED,
      RESET_QUEUE_REDUCER_STATE,
    )
    // Without a connection a run leaves out what needs no order, and succeeds.
    if (is(answer, PROCESS_QUEUE.FAILED) || !(yield* read(isConnected))) return false
  }
  return true
}

/** Sends what waits, and tells the driver when that fails: by a notice, or by a dialog. */
export function* flushQueueBeforeRouteAction(withNotice = true) {
  const isSent = yield* sendQueue()
  if (!isSent) {
    yield* send(
      withNotice
        ? notice('driver.queue.sync.failed', NOTIFICATION_TYPE_ERROR)
        : requestLoadingErrorPopupActions.showPopUp(),
    )
  }
  return isSent
}

/** Loads the route again when it's too old. Tells whether it's up to date. */
export function* ensureRouteUpToDate() {
  if (yield* read(isRouteUpToDate, yield* now())) return true
  if (!(yield* read(getActiveRouteViewId))) return false
  const answer = yield* ask(requestRouteDetails(), FETCH_ROUTE_DETAILS.SUCCEEDED, FETCH_ROUTE_DETAILS.FAILED)
  return is(answer, FETCH_ROUTE_DETAILS.SUCCEEDED)
}
