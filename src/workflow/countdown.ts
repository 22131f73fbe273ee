import { requestApiCall } from '../calls/connectivity/actions'
import { RESUME_APP } from '../calls/phone/actions'
import { isPaused } from '../calls/phone/selectors'
import { submitHosCountdownEvent } from '../driver/actions'
import { canShowDialogs } from '../frame/selectors'
import { LOAD } from '../persistence/actions'
import { DEPART_ORIGIN, START_ROUTE } from '../route/actions'
import { STARTED } from '../route/routeStatus'
import { getActiveRouteId, getActiveRouteStatus, hasStartedRoute } from '../route/selectors'
import type { Time } from '../server/records'
import { next, read, until, wait } from '../store/effects'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import { latest, type Routine } from '../store/watch'
import {
  countdownPopupActions,
  forroPopupActions,
  helperLoginPopupActions,
  hosCountdownPopupActions,
  UPDATE_COUNTDOWN_TIME,
  updateCountdownPopup,
} from '../ui/actions'
import {
  countdownPopupSelectors,
  forroPopupSelectors,
  getCountdownTime,
  getTapTime,
  helperLoginPopUpSelectors,
  hosCountdownPopupSelectors,
} from '../ui/selectors'
import { timings } from '../util/timings'
import { takeNextStop } from './nextStop/suggestNextStop'

/** The dialogs that act by themselves, and what they do. Where several are shown only the first one acts. */
const countdowns: readonly {
  readonly dialog: { readonly isVisible: (state: RootState) => boolean }
  readonly act: Sendable
}[] = [
  { dialog: hosCountdownPopupSelectors, act: submitHosCountdownEvent() },
  { dialog: forroPopupSelectors, act: takeNextStop },
  { dialog: countdownPopupSelectors, act: countdownPopupActions.resetReducerState() },
]

const getRunningCountdown = (state: RootState) => countdowns.find(({ dialog }) => dialog.isVisible(state))

/** One second. It starts the next one by what it sends. */
function* countDown() {
  const seconds = yield* read(getCountdownTime)
  if (seconds === 0) return (yield* read(getRunningCountdown))?.act
  if (yield* read(helperLoginPopUpSelectors.isVisible)) {
    yield* next(helperLoginPopupActions.RESET_REDUCER_STATE)
  }
  if (yield* read(isPaused)) yield* next(RESUME_APP)
  yield* wait(1000)
  // Nothing happens by itself that the driver doesn't see coming.
  yield* until(canShowDialogs)
  if (yield* read(getRunningCountdown)) return updateCountdownPopup(seconds - 1)
}

/** Without a time it's that of the tap. */
export const startRouteOrLeaveOrigin =
  (time?: Time): Sendable =>
  ({ state, now }) => {
    // That on screen: the driver may have looked at others since it was loaded.
    const routeId = getActiveRouteId(state)
    if (routeId === undefined) return []
    if (!hasStartedRoute(state)) {
      const start = { routeId, actualStart: time ?? now }
      return requestApiCall('startRoute', start, START_ROUTE, timings.longestRouteReport)
    }
    if (getActiveRouteStatus(state) !== STARTED) return []
    const departure = { routeId, actualDeparture: time ?? now }
    return requestApiCall('departOrigin', departure, DEPART_ORIGIN, timings.longestRouteReport)
  }

export const countdownRoutine = [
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
  // What the driver was counted down to, or wanted at once.
  latest(
    countdownPopupActions.RESET_REDUCER_STATE,
    () =>
      ({ state }: Now) =>
        startRouteOrLeaveOrigin(getTapTime(state)),
  ),
] satisfies Routine
