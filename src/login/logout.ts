import { resetApprovalConfiguration } from '../configuration/actions'
import { resetChatReducerState } from '../plugins/chat/actions'
import { resetMobileDeviceReducerState } from '../session/mobileDevice/actions'
import { LOGOUT } from '../session/security/actions'
import { latest, type Routine } from '../store/watch'
import { resetSurveyReducerState } from '../survey/actions'
import { resetNavigation, resetUi } from '../ui/actions'
import { SETTINGS_AND_LOGIN_NAVIGATIONS } from '../ui/pages'

/** Nothing here waits for the server. What the next driver may need, or the same one, stays. */
export const logoutRoutine = [
  latest(LOGOUT.REQUESTED, ({ payload: { args } }) => [
    resetUi(),
    resetSurveyReducerState(),
    resetMobileDeviceReducerState(),
    resetChatReducerState(),
    resetApprovalConfiguration(),
    args.keepNavigation ? [] : resetNavigation(SETTINGS_AND_LOGIN_NAVIGATIONS),
  ]),
] satisfies Routine
