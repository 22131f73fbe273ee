import { SETTINGS_AND_LOGIN_NAVIGATIONS } from '../../app/pages'
import { resetNavigation, resetUi } from '../../app/ui/actions'
import { resetApprovalConfiguration } from '../../configuration/actions'
import { resetChatReducerState } from '../../plugins/chat/actions'
import { latest, type Routine } from '../../store/watch'
import { resetSurveyReducerState } from '../../survey/actions'
import { resetMobileDeviceReducerState } from '../mobileDevice/actions'
import { LOGOUT } from './actions'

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
