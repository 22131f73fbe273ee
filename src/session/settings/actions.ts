import { type ActionType, action } from '../../store/action'
import { createRequestActionSet } from '../../store/requestActionSet'
import type { Settings } from './reducer'

/** The server has answered at the address: from now on the app works with these settings. */
export const SETTINGS_SET = 'settings/SETTINGS_SET' as ActionType<Settings>
export const setSettings = action(SETTINGS_SET)

/** Answers the copy of the address for the phone's own parts. */
export const PREFERENCES_STORE_SERVER = createRequestActionSet<unknown, unknown>(
  'settings',
  'PREFERENCES_STORE',
)
