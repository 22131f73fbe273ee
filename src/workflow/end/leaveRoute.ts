import { requestApiCall } from '../../calls/connectivity/actions'
import { DATABASE_CLEAN_ALL, requestPluginCall, stopGps } from '../../calls/phone/actions'
import { sendQueue } from '../../calls/queue/flush'
import {
  askEndJourneyInCompleteRoute,
  getFinishHosOnCompleteRoute,
  getSimplifiedVlDriverWorkflow,
} from '../../configuration/selectors'
import { ANNOUNCE_HOS_EVENT, changeDriverStatus, submitHosCountdownEvent } from '../../driver/actions'
import { OFF_DUTY } from '../../driver/constants'
import { isForHelpers } from '../../hours/crew'
import { DATABASE, DATABASE_CLEAN_ALL_FUNCTION } from '../../platform/phone/calls'
import {
  resetRouteReducerState,
  resetSelfBillingReducerState,
  saveLastCompletedRouteId,
} from '../../route/actions'
import { COMPLETED } from '../../route/routeStatus'
import {
  getActiveRouteId,
  getActiveRouteStatus,
  hasStopsInProgress,
  isArrivingDestinationOrCompletingRoute,
} from '../../route/selectors'
import { resetRouteViewReducerState } from '../../routeView/actions'
import { LOGOUT } from '../../session/security/actions'
import { isLoggedIn } from '../../session/security/selectors'
import { ask, next, race, read, send, until } from '../../store/effects'
import type { Now, RootState } from '../../store/state'
import { waitForSurvey } from '../../survey/waitForSurvey'
import {
  disableReorderPendingStopsByList,
  finishHosPopupActions,
  goBackToNavigation,
  helperLoginPopupActions,
  resetNavigation,
  setStopListTab,
} from '../../ui/actions'
import { NOTIFICATION_TYPE_POSITIVE, notice } from '../../ui/notification/actions'
import * as popups from '../../ui/popups'
import {
  finishHosPopupSelectors,
  getNavigationStackComponents,
  helperLoginPopUpSelectors,
  isPageOpen,
} from '../../ui/selectors'
import { getPagesBelowRoute } from '../load/pagesOfLoadedRoute'

/** What was counted or photographed there waits until the page is left. From the list the driver comes back to it. */
const isServing = (state: RootState) =>
  isPageOpen(state, 'StopArrivalDetailsPage') ||
  isPageOpen(state, 'PhotoAlbumPage') ||
  (isPageOpen(state, 'StopListPage') && hasStopsInProgress(state))

/** A report that is under way says how the route ended. And nobody is taken away from a stop, or several. */
const mayLeave = (state: RootState) =>
  !isArrivingDestinationOrCompletingRoute(state) &&
  !(getActiveRouteStatus(state) === COMPLETED && isServing(state))

/** With the route the driver may go off duty, or does. */
export function* endDuty() {
  yield* until((state: RootState) => mayLeave(state) && !helperLoginPopUpSelectors.isVisible(state))
  if (!(yield* read(isLoggedIn))) return
  if (yield* read(getFinishHosOnCompleteRoute)) return changeDriverStatus(OFF_DUTY)
  if (!(yield* read(askEndJourneyInCompleteRoute))) return
  yield* send(finishHosPopupActions.showPopUp())
  const { isAnnounced } = yield* race({
    isAnnounced: next(ANNOUNCE_HOS_EVENT),
    isClosed: until((state: RootState) => !finishHosPopupSelectors.isVisible(state)),
  })
  if (!isAnnounced) return
  const end = [submitHosCountdownEvent(), finishHosPopupActions.closePopUp()]
  if (!(yield* read(isForHelpers, OFF_DUTY))) return end
  // Before the route goes, and perhaps the session, they give their passwords.
  yield* ask(end, helperLoginPopupActions.RESET_REDUCER_STATE)
}

/** The driver's own report was accepted: it can be taken back. */
export function* confirmCompletion() {
  const routeId = yield* read(getActiveRouteId)
  return routeId === undefined
    ? undefined
    : [saveLastCompletedRouteId(routeId), notice('filter.route.status.completed', NOTIFICATION_TYPE_POSITIVE)]
}

/** A page that stayed open is found as it was left. */
function openRouteLoad({ state }: Now) {
  const open = getNavigationStackComponents(state)
  return open.includes('RouteLoadPage')
    ? goBackToNavigation('RouteLoadPage')
    : resetNavigation([...getPagesBelowRoute(open), 'RouteLoadPage'])
}

/** Where the day ends with the route, so does the session. */
function* endSession() {
  const endsDay = yield* read(getFinishHosOnCompleteRoute)
  if (!endsDay) yield* send(openRouteLoad)
  if (!endsDay && !(yield* read(getSimplifiedVlDriverWorkflow))) return []
  yield* waitForSurvey()
  // What still waits would only be sent after the next login.
  yield* sendQueue()
  return (yield* read(isLoggedIn))
    ? requestApiCall('logout', { ignoreLoadingFeedback: !endsDay }, LOGOUT)
    : []
}

const closeDialogs = Object.values(popups)
  .filter(({ asksAboutRoute }) => asksAboutRoute)
  .map(({ closePopUp }) => closePopUp())

const forgetRoute = [
  stopGps(),
  resetRouteReducerState(),
  resetRouteViewReducerState(),
  resetSelfBillingReducerState(),
  // The next route's stop list opens on its first tab, and not in the middle of a reordering.
  disableReorderPendingStopsByList(),
  setStopListTab(0),
  requestPluginCall(DATABASE, DATABASE_CLEAN_ALL_FUNCTION, {}, DATABASE_CLEAN_ALL),
]

/** Takes a route that is over from the phone. */
export function* leaveRoute() {
  yield* send(closeDialogs)
  return [(yield* read(isLoggedIn)) ? yield* endSession() : [], ...forgetRoute]
}
