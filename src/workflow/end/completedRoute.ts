import { requestApiCall } from '../../calls/connectivity/actions'
import { DATABASE_CLEAN_ALL, requestPluginCall, stopGps } from '../../calls/phone/actions'
import { QUEUE_DELAY_TO_WAIT_FOR_SURVEY_INTERVAL_MS } from '../../calls/queue/constants'
import { sendQueue } from '../../calls/queue/flush'
import {
  askEndJourneyInCompleteRoute,
  getFinishHosOnCompleteRoute,
  getSimplifiedVlDriverWorkflow,
} from '../../configuration/selectors'
import { ANNOUNCE_HOS_EVENT, changeDriverStatus, submitHosCountdownEvent } from '../../driver/actions'
import { OFF_DUTY } from '../../driver/constants'
import { LOAD } from '../../persistence/actions'
import { DATABASE, DATABASE_CLEAN_ALL_FUNCTION } from '../../platform/phone/calls'
import {
  COMPLETE_ROUTE,
  FETCH_ROUTE_DETAILS,
  resetRouteReducerState,
  resetSelfBillingReducerState,
  SYNC_ROUTE_BY_NOTIFICATION,
  saveLastCompletedRouteId,
} from '../../route/actions'
import { COMPLETED } from '../../route/routeStatus'
import { getActiveRouteId, getActiveRouteStatus } from '../../route/selectors'
import { resetRouteViewReducerState } from '../../routeView/actions'
import { LOGOUT } from '../../session/security/actions'
import { isLoggedIn } from '../../session/security/selectors'
import { type ActionOf, is } from '../../store/action'
import { next, race, read, send, until, wait } from '../../store/effects'
import type { Now, RootState } from '../../store/state'
import { leading, type Routine } from '../../store/watch'
import { getSurveyTriggers } from '../../survey/selectors'
import {
  disableReorderPendingStopsByList,
  finishHosPopupActions,
  goBackToNavigation,
  resetNavigation,
  setStopListTab,
} from '../../ui/actions'
import { finishHosPopupSelectors, getNavigationStackComponents } from '../../ui/selectors'
import { getPagesBelowRoute } from '../load/pagesOfLoadedRoute'
import { askForDelayReason } from '../routeDelay'

/** A page that stayed open is found as it was left. */
function openRouteLoad({ state }: Now) {
  if (!isLoggedIn(state)) return
  const open = getNavigationStackComponents(state)
  return open.includes('RouteLoadPage')
    ? goBackToNavigation('RouteLoadPage')
    : resetNavigation([...getPagesBelowRoute(open), 'RouteLoadPage'])
}

/** The driver may go off duty with the route. */
function* offerEndOfDuty() {
  yield* send(finishHosPopupActions.showPopUp())
  const { isAnnounced } = yield* race({
    isAnnounced: next(ANNOUNCE_HOS_EVENT),
    isClosed: until((state: RootState) => !finishHosPopupSelectors.isVisible(state)),
  })
  if (isAnnounced) yield* send(submitHosCountdownEvent(), finishHosPopupActions.closePopUp())
}

/** The questions that belong to the end of the route come up by themselves. */
function* waitForSurvey() {
  if (!(yield* read(getSurveyTriggers)).includes('ROUTE_COMPLETE_ROUTE')) return
  yield* wait(QUEUE_DELAY_TO_WAIT_FOR_SURVEY_INTERVAL_MS)
  yield* until((state: RootState) => !getNavigationStackComponents(state).includes('SurveyPage'))
}

/** What still waits would only be sent after the next login. */
function* logOut(ignoreLoadingFeedback = false) {
  yield* sendQueue()
  if (yield* read(isLoggedIn)) yield* send(requestApiCall('logout', { ignoreLoadingFeedback }, LOGOUT))
}

/** Takes a route that is over from the phone. */
function* afterCompleteRoute() {
  if (yield* read(getFinishHosOnCompleteRoute)) {
    yield* send(changeDriverStatus(OFF_DUTY))
    yield* logOut()
  } else {
    if (yield* read(askEndJourneyInCompleteRoute)) yield* offerEndOfDuty()
    yield* send(openRouteLoad)
    if (yield* read(getSimplifiedVlDriverWorkflow)) {
      yield* waitForSurvey()
      yield* logOut(true)
    }
  }
  yield* send(
    stopGps(),
    resetRouteReducerState(),
    resetRouteViewReducerState(),
    resetSelfBillingReducerState(),
    // The next route's stop list opens on its first tab, and not in the middle of a reordering.
    disableReorderPendingStopsByList(),
    setStopListTab(0),
    requestPluginCall(DATABASE, DATABASE_CLEAN_ALL_FUNCTION, {}, DATABASE_CLEAN_ALL),
  )
}

const isCompleted = (state: RootState) => getActiveRouteStatus(state) === COMPLETED

/** The driver has completed the route, perhaps just before the app was ended. */
function* leaveCompletedRoute() {
  const routeId = yield* read(getActiveRouteId)
  if (!(yield* read(isCompleted)) || routeId === undefined) return
  yield* askForDelayReason('ROUTE_END')
  yield* afterCompleteRoute()
  return saveLastCompletedRouteId(routeId)
}

type Loaded = ActionOf<typeof FETCH_ROUTE_DETAILS.SUCCEEDED | typeof SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED>

const isRouteGone = ({ payload: { data } }: Loaded) =>
  !Object.values(data.entities.routes ?? {}).some(({ id }) => id !== undefined)

/** A reload in the background doesn't take the driver away from a stop. */
const mayLeave = (state: RootState, { payload: { args } }: Loaded) =>
  !args.preventNavigationOnSuccess || !getNavigationStackComponents(state).includes('StopArrivalDetailsPage')

/** A reload that waited in the queue may be about yesterday's route. */
const isAboutOther = (state: RootState, { payload: { args } }: Loaded) =>
  ![undefined, args.routeId].includes(getActiveRouteId(state))

/** The office has completed the route, or taken it away. */
const mustLeave = (state: RootState, event: Loaded) =>
  !isAboutOther(state, event) && (isRouteGone(event) || (isCompleted(state) && mayLeave(state, event)))

function* leaveEndedRoute(event: Loaded) {
  if (yield* read(mustLeave, event)) yield* afterCompleteRoute()
}

/** One at a time: while the driver is asked something, reloads show the completed route too. */
export const completedRouteRoutine = [
  leading(
    [LOAD, COMPLETE_ROUTE.SUCCEEDED, FETCH_ROUTE_DETAILS.SUCCEEDED, SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED],
    event =>
      is(event, FETCH_ROUTE_DETAILS.SUCCEEDED, SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED)
        ? leaveEndedRoute(event)
        : leaveCompletedRoute(),
  ),
] satisfies Routine
