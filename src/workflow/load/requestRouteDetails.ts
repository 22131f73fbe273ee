import { requestApiCall } from '../../calls/connectivity/actions'
import { pushItem } from '../../calls/queue/actions'
import { hasWorkInQueue } from '../../calls/queue/selectors'
import { FETCH_ROUTE_DETAILS } from '../../route/actions'
import { getActiveRouteId, getRouteIdToLoad, isForroEnabled, isRouteLeftOver } from '../../route/selectors'
import {
  getBillingRulesEnabled,
  getMobileDocumentsEnabled,
  orderWithKeyEnabled,
  signatureReasonCodeEnabled,
} from '../../session/featureToggle/selectors'
import { is, type PayloadOf } from '../../store/action'
import { ask, read } from '../../store/effects'
import type { Now } from '../../store/state'
import { createId } from '../../util/id'

type RouteDetailsRequest = PayloadOf<typeof FETCH_ROUTE_DETAILS.REQUESTED>['args']

/**
 * Loads the chosen route, or loads it again: at once, or through the queue, after all that the driver did so far.
 * Without one nothing is sent.
 */
export const requestRouteDetails =
  (syncOnQueue = false, extraArgs: Partial<RouteDetailsRequest> = {}) =>
  ({ state }: Now) => {
    const routeId = getRouteIdToLoad(state)
    if (routeId === undefined) return
    const args: RouteDetailsRequest = {
      routeId,
      loadId: createId(),
      isForroEnabled: isForroEnabled(state),
      billingRulesEnabled: getBillingRulesEnabled(state),
      mobileDocumentsEnabled: getMobileDocumentsEnabled(state),
      orderWithKeyEnabled: orderWithKeyEnabled(state),
      signatureReasonCodeEnabled: signatureReasonCodeEnabled(state),
      // In the queue it comes after all that waits there now.
      ignoreClientSide: syncOnQueue || !hasWorkInQueue(state),
      hasLoadedRouteBefore: routeId === getActiveRouteId(state) && !isRouteLeftOver(state),
      ...extraArgs,
    }
    return syncOnQueue
      ? pushItem('fetchRouteDetails', args, FETCH_ROUTE_DETAILS)
      : requestApiCall('fetchRouteDetails', args, FETCH_ROUTE_DETAILS)
  }

/** Waits for the route as the server has it now: its tables, if it came. */
export function* loadRouteAgain(extraArgs: Partial<RouteDetailsRequest> = {}) {
  if (!(yield* read(getRouteIdToLoad))) return
  const answer = yield* ask(
    requestRouteDetails(false, extraArgs),
    FETCH_ROUTE_DETAILS.SUCCEEDED,
    FETCH_ROUTE_DETAILS.FAILED,
  )
  return is(answer, FETCH_ROUTE_DETAILS.SUCCEEDED) ? answer.payload.data.entities : undefined
}
