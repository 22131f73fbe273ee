import { requestApiCall } from '../calls/connectivity/actions'
import { isNetworkOn } from '../calls/connectivity/selectors'
import { sendQueueBeforeLogout } from '../calls/queue/flush'
import { resetChatReducerState } from '../plugins/chat/actions'
import { resetMobileDeviceReducerState } from '../session/mobileDevice/actions'
import { LOGOUT, SIGN_OUT } from '../session/security/actions'
import { race, read, send, wait } from '../store/effects'
import { latest, leading, type Routine } from '../store/watch'
import { requestLoadingPopupActions, resetNavigation, resetUi } from '../ui/actions'
import { SETTINGS_AND_LOGIN_NAVIGATIONS } from '../ui/pages'
import { timings } from '../util/timings'

/** Nothing here waits for the server. What the same driver needs stays: the next login may be without a network. */
export const logoutRoutine = [
  // It ends the session: what isn't sent by then waits on this phone, and the next one knows nothing of it. But nobody is
  // kept for long: the server may never answer.
  leading(SIGN_OUT, function* () {
    if (yield* read(isNetworkOn)) {
      yield* send(requestLoadingPopupActions.showPopUp())
      yield* race([sendQueueBeforeLogout(), wait(timings.longestSignOut)])
    }
    return requestApiCall('logout', { ignoreLoadingFeedback: true }, LOGOUT)
  }),
  latest(LOGOUT.REQUESTED, ({ payload: { args } }) => [
    resetUi(),
    resetMobileDeviceReducerState(),
    resetChatReducerState(),
    args.keepNavigation ? [] : resetNavigation(SETTINGS_AND_LOGIN_NAVIGATIONS),
  ]),
] satisfies Routine
