import { INTEGRATE_APP, requestPluginCall } from '../../calls/phone/actions'
import {
  type PhoneCallArgs,
  VL_INTEGRATION,
  VL_INTEGRATION_POST_CHAT_OPEN,
  VL_INTEGRATION_POST_LOGOUT,
} from '../../platform/phone/calls'
import { type ActionType, action } from '../../store/action'

export const CHAT_AVAILABLE = 'chat/CHAT_AVAILABLE' as ActionType
export const chatAvailable = action(CHAT_AVAILABLE)

export const CHAT_UNAVAILABLE = 'chat/CHAT_CONFIGURED' as ActionType
export const chatUnavailable = action(CHAT_UNAVAILABLE)

export const RESET_CHAT_REDUCER_STATE = 'chat/RESET_REDUCER_STATE' as ActionType
export const resetChatReducerState = action(RESET_CHAT_REDUCER_STATE)

export const openChat = () =>
  requestPluginCall(VL_INTEGRATION, VL_INTEGRATION_POST_CHAT_OPEN, [], INTEGRATE_APP)

export const logoutChat = (args: PhoneCallArgs<typeof VL_INTEGRATION, typeof VL_INTEGRATION_POST_LOGOUT>) =>
  requestPluginCall(VL_INTEGRATION, VL_INTEGRATION_POST_LOGOUT, args, INTEGRATE_APP)
