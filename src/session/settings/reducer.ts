import { createReducer, on } from '../../store/reducer'
import type { Settings } from './actions'
import { SETTINGS_SET } from './actions'
import { isSameServer } from './serverAddress'

interface SettingsState extends Settings {
  /** The last change of the settings led to another server. */
  readonly hasServerChanged?: boolean
  /** Address of a picture for the login page, in place of the app's own. */
  readonly banner?: string
}

export const reducer = createReducer<SettingsState>(
  { server: 'https://', language: 'English' },
  on(SETTINGS_SET, (settings, changes) => {
    const hasServerChanged = !isSameServer(changes.server, settings.server)
    Object.assign(settings, changes, { hasServerChanged })
  }),
)

declare module '../../store/state' {
  interface RootState {
    readonly settings: ReturnType<typeof reducer>
  }
}
