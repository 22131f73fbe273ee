import { resetChatReducerState } from '../plugins/chat/actions'
import { resetMobileDeviceReducerState } from '../session/mobileDevice/actions'
import { LOGOUT } from '../session/security/actions'
import { latest, type Routine } from '../store/watch'
import { resetNavigation, resetUi } from '../ui/actions'
import { SETTINGS_AND_LOGIN_NAVIGATIONS } from '../ui/pages'

/** Nothing here waits for the server. What the same driver needs stays: the next login may be without a network. */
export const logoutRoutine = [
  latest(LOGOUT.REQUESTED, ({ payload: { args } }) => [
    resetUi(),
    resetMobileDeviceReducerState(),
    resetChatReducerState(),
    args.keepNavigation ? [] : resetNavigation(SETTINGS_AND_LOGIN_NAVIGATIONS),
  ]),
] satisfies Routine
