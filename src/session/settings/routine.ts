import {
  PREFERENCES_MANAGER,
  PREFERENCES_MANAGER_STORE,
  PREFERENCES_MANAGER_STORE_SERVER,
} from '../../platform/phone/calls'
import { requestPluginCall } from '../../plugins/phone/actions'
import { updateLastSequence } from '../../plugins/pushNotification/actions'
import { latest, type Routine } from '../../store/watch'
import { PREFERENCES_STORE_SERVER, SETTINGS_SET } from './actions'
import { hasServerChanged } from './selectors'

export const settingsRoutine = [
  latest(SETTINGS_SET, ({ payload: { server } }) => [
    server
      ? requestPluginCall(
          PREFERENCES_MANAGER,
          PREFERENCES_MANAGER_STORE,
          [PREFERENCES_MANAGER_STORE_SERVER, server],
          PREFERENCES_STORE_SERVER,
        )
      : [],
    // Another server counts its notifications from the beginning.
    ({ state }) => (hasServerChanged(state) ? updateLastSequence(0) : undefined),
  ]),
] satisfies Routine
