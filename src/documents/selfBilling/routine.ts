import { requestApiCall } from '../../calls/connectivity/actions'
import { services } from '../../calls/services'
import { getLocation } from '../../driver/selectors'
import { LOAD } from '../../persistence/actions'
import {
  ADD_SELF_BILLING_STOP,
  ADD_SELF_BILLING_STOP_REQUEST,
  prepareSelfBillingStop,
  syncRoute,
} from '../../route/actions'
import {
  getActiveRouteId,
  getActiveTransports,
  getSelfBillingStopType,
  isSelfBillingForwarded,
} from '../../route/selectors'
import type { Id } from '../../server/records'
import { isLoggedIn } from '../../session/security/selectors'
import { is } from '../../store/action'
import { ask, call, read, send } from '../../store/effects'
import type { Sendable } from '../../store/sendable'
import { every, leading, type Routine } from '../../store/watch'
import {
  requestBillingPopupActions,
  requestLoadingPopupActions,
  resetNavigation,
  showPage,
} from '../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import {
  getNavigationStackComponents,
  requestBillingPopupSelectors,
  requestLoadingPopupSelectors,
} from '../../ui/selectors'
import { randomText } from '../../util/randomText'
import { hasSelfBillingDocuments } from './documents'
import { getUnansweredSelfBillingStop } from './entries'
import { getOrdersToBill } from './orders'
import { pointOutChanges } from './pointOutChanges'

/** To the documents, in place of the pages on which the driver recorded what they're about. */
const checkSelfBillingDocuments: Sendable = ({ state }) => {
  const open = getNavigationStackComponents(state)
  const first = open.indexOf('SelfBillingPage')
  return [
    requestBillingPopupActions.resetReducerState(),
    hasSelfBillingDocuments(state)
      ? resetNavigation([...(first < 0 ? open : open.slice(0, first)), 'SelfBillingPrinterPage'])
      : showPage('RouteAtAGlancePage'),
  ]
}

type UnansweredStop = NonNullable<ReturnType<typeof getUnansweredSelfBillingStop>>

/** After a lost answer the stop may be there: under the same key it's made only once. */
const prepareStop: Sendable = ({ state }) => {
  const routeId = getActiveRouteId(state)
  return routeId === undefined || getUnansweredSelfBillingStop(state)?.routeId === routeId
    ? []
    : prepareSelfBillingStop(routeId, randomText(12))
}

const requestStop =
  (stop: UnansweredStop, stopTypeId: Id): Sendable =>
  ({ state, now }) =>
    requestApiCall(
      'addSelfBillingStop',
      {
        ...stop,
        stopTypeId,
        orders: getOrdersToBill(state),
        actualArrival: now,
        actualDeparture: now,
        locationId: getLocation(state).id,
        transportId: getActiveTransports(state)[0]?.id,
      },
      ADD_SELF_BILLING_STOP,
    )

function* onAddSelfBillingStopRequest() {
  if (!(yield* read(requestBillingPopupSelectors.isVisible))) return
  if (yield* read(isSelfBillingForwarded)) return [checkSelfBillingDocuments, pointOutChanges]
  const routeId = yield* read(getActiveRouteId)
  const stopTypeId = (yield* read(getSelfBillingStopType))?.id
  // An empty stop would bill nothing, and close the route for good.
  if (routeId === undefined || stopTypeId === undefined || (yield* read(getOrdersToBill)).length === 0) {
    return [
      requestBillingPopupActions.resetReducerState(),
      notice('selfBilling.error.notBillable', NOTIFICATION_TYPE_ERROR),
    ]
  }
  const wasAsked = (yield* read(getUnansweredSelfBillingStop))?.routeId === routeId
  yield* send(prepareStop)
  yield* call((yield* services()).saved)
  // Meanwhile the office may have taken the route.
  const stop = yield* read(getUnansweredSelfBillingStop)
  if (!stop) return requestBillingPopupActions.resetReducerState()
  const answer = yield* ask(
    [
      requestStop(stop, stopTypeId),
      requestLoadingPopupActions.showPopUp(),
      requestBillingPopupActions.resetReducerState(),
    ],
    ADD_SELF_BILLING_STOP.SUCCEEDED,
    ADD_SELF_BILLING_STOP.FAILED,
  )
  yield* send(requestLoadingPopupActions.resetReducerState())
  // The answer may come after a logout, or on another route.
  if (!(yield* read(isLoggedIn)) || (yield* read(getActiveRouteId)) !== routeId) return
  return is(answer, ADD_SELF_BILLING_STOP.SUCCEEDED)
    ? [checkSelfBillingDocuments, wasAsked ? pointOutChanges : []]
    : requestBillingPopupActions.showPopUp()
}

/** The app was closed before the answer came: the driver is asked again, and no stop is made twice. */
const askAgain: Sendable = ({ state }) =>
  requestLoadingPopupSelectors.isVisible(state)
    ? [
        requestLoadingPopupActions.resetReducerState(),
        getUnansweredSelfBillingStop(state) ? requestBillingPopupActions.showPopUp() : [],
      ]
    : []

/** Rather not yet, says the driver. But the office may have billed it, where its answer got lost: the route tells. */
const learnOutcome: Sendable = ({ state }) => (getUnansweredSelfBillingStop(state) ? syncRoute() : [])

export const selfBillingRoutine = [
  leading(ADD_SELF_BILLING_STOP_REQUEST, onAddSelfBillingStopRequest),
  every(LOAD, () => askAgain),
  every(requestBillingPopupActions.CLOSED_POPUP, () => learnOutcome),
] satisfies Routine
