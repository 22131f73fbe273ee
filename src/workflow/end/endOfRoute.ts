import { failApiCall, requestApiCall } from '../../calls/connectivity/actions'
import { isPending } from '../../calls/connectivity/selectors'
import { now, saveFirst } from '../../calls/services'
import {
  ARRIVE_DESTINATION,
  ARRIVE_DESTINATION_IF_POSSIBLE,
  COMPLETE_ROUTE,
  COMPLETE_ROUTE_IF_POSSIBLE,
} from '../../route/actions'
import { COMPLETED } from '../../route/routeStatus'
import {
  getActiveRouteId,
  getActiveRouteStatus,
  getActiveTransports,
  getReturnedValue,
  getRouteStockSnapshots,
  hasOpenStops,
} from '../../route/selectors'
import type { Id, Time } from '../../server/records'
import { getMobileDocumentsEnabled } from '../../session/featureToggle/selectors'
import { isLoggedIn } from '../../session/security/selectors'
import type { Action } from '../../store/action'
import { read } from '../../store/effects'
import type { Now, RootState } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { pendingStockReportPopupActions, showPage } from '../../ui/actions'
import { hint } from '../../ui/notification/actions'
import { timings } from '../../util/timings'
import { ensureRouteUpToDate, requireSessionForRouteAction } from './beforeRouteReport'

interface Report {
  readonly call: 'arriveDestination' | 'completeRoute'
  /** What the driver reads while there is work left. */
  readonly refusal: 'driver.cant.arrive.dc' | 'driver.cant.complete.route'
  /** `atTap` is the state before the route was loaded once more. */
  request(routeId: Id, time: Time, state: RootState, atTap: RootState): Action
  fail(time: Time, routeId?: Id): Action
}

const arrival: Report = {
  call: 'arriveDestination',
  refusal: 'driver.cant.arrive.dc',
  request(routeId, actualArrival, state, atTap) {
    const isMobileDocumentsEnabled = getMobileDocumentsEnabled(state)
    const stocks = isMobileDocumentsEnabled ? getRouteStockSnapshots(atTap)(actualArrival) : []
    const arrival = { routeId, actualArrival, stocks, isMobileDocumentsEnabled }
    return requestApiCall('arriveDestination', arrival, ARRIVE_DESTINATION, timings.longestRouteReport)
  },
  fail: (actualArrival, routeId) =>
    failApiCall<object>(ARRIVE_DESTINATION.FAILED, { routeId, actualArrival }, {}),
}

const completion: Report = {
  call: 'completeRoute',
  refusal: 'driver.cant.complete.route',
  request: (routeId, actualComplete, state) =>
    requestApiCall(
      'completeRoute',
      { routeId, actualComplete, amountReceived: getReturnedValue(state) },
      COMPLETE_ROUTE,
      timings.longestRouteReport,
    ),
  fail: (actualComplete, routeId) =>
    failApiCall<object>(COMPLETE_ROUTE.FAILED, { routeId, actualComplete }, {}),
}

/** The office may have ended the route meanwhile. */
const isOver = (state: RootState, routeId: Id | undefined) =>
  routeId === undefined || getActiveRouteId(state) !== routeId || getActiveRouteStatus(state) === COMPLETED

/** Reports once the server has all that came before, but with the time of the tap. */
function* reportIfPossible({ call, refusal, request, fail }: Report) {
  // The office would refuse a second one.
  if (yield* read(isPending, call)) return
  const time = yield* now()
  const atTap = yield* read((current: RootState) => current)
  const routeId = getActiveRouteId(atTap)
  const isReady =
    !(yield* read(isOver, routeId)) &&
    (yield* requireSessionForRouteAction()) &&
    (yield* ensureRouteUpToDate())
  // After a crash the same is reported again: the driver doesn't get to count other money than the office has heard of.
  if (isReady) yield* saveFirst()
  const state = yield* read((current: RootState) => current)
  if (!isReady || routeId === undefined || isOver(state, routeId)) return fail(time, routeId)
  if (hasOpenStops(state)) return [hint(refusal), fail(time, routeId)]
  return request(routeId, time, state, atTap)
}

/** Transports are checked at the gate before the money is settled. */
const openEndOfRoute = ({ state }: Now) =>
  isLoggedIn(state)
    ? showPage(getActiveTransports(state).length > 0 ? 'LeavingDCPage' : 'FinancialSummaryPage')
    : undefined

export const endOfRouteRoutine = [
  latest(ARRIVE_DESTINATION_IF_POSSIBLE, () => reportIfPossible(arrival)),
  latest(ARRIVE_DESTINATION.SUCCEEDED, () => openEndOfRoute),
  latest(COMPLETE_ROUTE_IF_POSSIBLE, () => pendingStockReportPopupActions.closePopUp()),
  latest(COMPLETE_ROUTE_IF_POSSIBLE, () => reportIfPossible(completion)),
] satisfies Routine
