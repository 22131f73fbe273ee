import { type ActionType, action } from '../../store/action'
import { createRequestActionSet } from '../../store/requestActionSet'

export interface Settings {
  /** Address of the route-management server. */
  readonly server: string
  /** The language by its own name. */
  readonly language: string
  /** The driver's phone number, as typed. */
  readonly phone?: string
}

/** The server has answered at the address: from now on the app works with these settings. */
export const SETTINGS_SET = 'settings/SETTINGS_SET' as ActionType<Settings>
export const setSettings = action(SETTINGS_SET)

/** Answers the copy of the address for the phone's own parts. */
export const PREFERENCES_STORE_SERVER = createRequestActionSet<unknown, unknown>(
  'settings',
  'PREFERENCES_STORE',
)
