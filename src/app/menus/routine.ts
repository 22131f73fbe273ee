import { requestApiCall, SERVER_CONNECTIVITY } from '../../calls/connectivity/actions'
import { requestPluginCall } from '../../calls/phone/actions'
import { GET_COORDINATES_QUEUE_SIZE } from '../../calls/queue/actions'
import { FETCH_DRIVER_STATUS } from '../../driver/actions'
import { BREAK_START, DRIVING_START, LUNCH_START, WAIT_START } from '../../driver/constants'
import { getLastStatusTime, getStatus } from '../../driver/selectors'
import { LOAD } from '../../persistence/actions'
import { DATABASE, DATABASE_GET_COORDINATES_QUEUE_SIZE_FUNCTION } from '../../platform/phone/calls'
import { ADD_ORDER, COMPLETE_ROUTE_IF_POSSIBLE } from '../../route/actions'
import { orderTakesEffect } from '../../route/orderTakesEffect'
import { wait } from '../../store/effects'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { latest, type Routine, throttle } from '../../store/watch'
import {
  ALL_NAVIGATION_ACTION_TYPES,
  ANNOUNCE_POP_NAVIGATION,
  countdownPopupActions,
  finishNav,
  forroPopupActions,
  hosCountdownPopupActions,
  NAV_STARTED,
  OPENED_SIDE_MENU,
  pendingStockReportPopupActions,
  popNavigation,
  SET_FULL_ADD_STOP_BOTTOM_LIST_HEIGHT,
  setFocusToLocationNearListSearchInput,
  startHOSPopupActions,
  UPDATE_COUNTDOWN_TIME,
  UPDATE_HOS_TIMER,
  updateHosTimer,
} from '../../ui/actions'
import { isNavigating, startHOSPopUpSelectors } from '../../ui/selectors'
import { countDown, startRouteOrLeaveOrigin } from '../../workflow/countdown'
import { goBack, onStackChanged } from './backButton'
import { countDiagnosticTaps } from './diagnostics'

type Step = (moment: Now) => Sendable<RootState>

/** Buttons take no taps during a transition: one that never ends must not leave them dead. */
const LONGEST_TRANSITION_MS = 1000

const endTransition: Step = ({ state }) => (isNavigating(state) ? finishNav() : [])

const refreshHosMinutes: Step = ({ state }) =>
  startHOSPopUpSelectors.isVisible(state) ? updateHosTimer() : []

const RUNNING_EVENTS: readonly string[] = [DRIVING_START, WAIT_START, LUNCH_START, BREAK_START]

/** The server knows of an event that the driver hasn't ended. */
const reopenRunningEvent: Step = ({ state }) => {
  const status = getStatus(state)
  if (!RUNNING_EVENTS.includes(status)) return []
  return [
    startHOSPopupActions.savePopUpData({ isVisible: true, status }),
    updateHosTimer(getLastStatusTime(state)),
  ]
}

export const uiRoutine = [
  latest(LOAD, () => [endTransition, onStackChanged, refreshHosMinutes]),
  latest(ALL_NAVIGATION_ACTION_TYPES, () => onStackChanged),
  latest(NAV_STARTED, function* () {
    yield* wait(LONGEST_TRANSITION_MS)
    return endTransition
  }),
  throttle(1000)(ANNOUNCE_POP_NAVIGATION, () => goBack),

  // The answers refresh the side menu's status rows, and whether it offers to clear data.
  latest(OPENED_SIDE_MENU, () => [
    requestApiCall('serverConnectivity', {}, SERVER_CONNECTIVITY),
    requestPluginCall(DATABASE, DATABASE_GET_COORDINATES_QUEUE_SIZE_FUNCTION, [], GET_COORDINATES_QUEUE_SIZE),
  ]),
  countDiagnosticTaps,

  latest(
    [
      countdownPopupActions.SHOWED_POPUP,
      hosCountdownPopupActions.SHOWED_POPUP,
      forroPopupActions.SHOWED_POPUP,
      UPDATE_COUNTDOWN_TIME,
      LOAD,
    ],
    countDown,
  ),
  latest(countdownPopupActions.RESET_REDUCER_STATE, () => startRouteOrLeaveOrigin),

  latest(FETCH_DRIVER_STATUS.SUCCEEDED, () => reopenRunningEvent),
  latest([startHOSPopupActions.SAVE_POPUP_DATA, UPDATE_HOS_TIMER], function* () {
    yield* wait(60_000)
    return refreshHosMinutes
  }),

  latest([ADD_ORDER.QUEUED, ADD_ORDER.SUCCEEDED], order =>
    orderTakesEffect(order) && !order.payload.args.keepInPage ? popNavigation() : undefined,
  ),
  latest(COMPLETE_ROUTE_IF_POSSIBLE, () => pendingStockReportPopupActions.closePopUp()),
  latest(SET_FULL_ADD_STOP_BOTTOM_LIST_HEIGHT, function* () {
    yield* wait(500)
    return setFocusToLocationNearListSearchInput()
  }),
] satisfies Routine
