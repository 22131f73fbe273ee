import { createAnswers } from '../../server/callSet'
import { type ActionType, action } from '../../store/action'

const answers = createAnswers('mobileDevice')

export const REGISTER_DEVICE = answers('REGISTER_DEVICE')
export const BIND_MODULE = answers('BIND_MODULE')
export const LOG_DEVICE = answers('LOG_DEVICE')
export const FETCH_APP_VERSION = answers('FETCH_APP_VERSION')
export const UPDATE_PUSH_KEY = answers('UPDATE_PUSH_KEY')

export const RESET_MOBILE_DEVICE_REDUCER_STATE =
  'mobileDevice/RESET_MOBILE_DEVICE_REDUCER_STATE' as ActionType
/** The next login registers the phone again. */
export const resetMobileDeviceReducerState = action(RESET_MOBILE_DEVICE_REDUCER_STATE)
