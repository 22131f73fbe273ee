import { requestPluginCall } from '../calls/phone/actions'
import {
  PREFERENCES_MANAGER,
  PREFERENCES_MANAGER_STORE,
  PREFERENCES_MANAGER_STORE_SERVER,
} from '../platform/phone/calls'
import { updateLastSequence } from '../plugins/pushNotification/actions'
import { PREFERENCES_STORE_SERVER, SETTINGS_SET } from '../session/settings/actions'
import { hasServerChanged } from '../session/settings/selectors'
import { latest, type Routine } from '../store/watch'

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
