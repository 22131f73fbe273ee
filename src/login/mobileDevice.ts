import { requestApiCall } from '../calls/connectivity/actions'
import { DISPATCH_UPDATE_EVENT, requestPluginCall } from '../calls/phone/actions'
import { services } from '../calls/services'
import { LOAD } from '../persistence/actions'
import { VL_UPDATER, VL_UPDATER_DISPATCH_UPDATE_EVENT } from '../platform/phone/calls'
import { REGISTER } from '../plugins/pushNotification/actions'
import { getPushKey } from '../plugins/pushNotification/selectors'
import { getModuleKey } from '../session/featureToggle/selectors'
import { BIND_MODULE, FETCH_APP_VERSION, UPDATE_PUSH_KEY } from '../session/mobileDevice/actions'
import {
  getAppVersion,
  getMobileDeviceId,
  getUpdaterConfiguration,
  isUpdatePending,
} from '../session/mobileDevice/selectors'
import { LOGIN } from '../session/security/actions'
import { hasValidServerAddress } from '../session/settings/selectors'
import { is } from '../store/action'
import { next, race, read } from '../store/effects'
import type { Now } from '../store/state'
import { latest, type Routine } from '../store/watch'
import { NOTIFICATION_TYPE_ERROR, notice } from '../ui/notification/actions'
import { bindModule } from './registerPhone'

/** Lets the phone install the newer app. */
export function offerUpdate({ state }: Now) {
  if (!isUpdatePending(state) || !getMobileDeviceId(state)) return
  const { url, checksum } = getUpdaterConfiguration(state)
  return [
    notice('driver.integration.update.version.error', NOTIFICATION_TYPE_ERROR),
    // Without a checksum nobody could tell whether the right file was loaded.
    url && checksum
      ? requestPluginCall(
          VL_UPDATER,
          VL_UPDATER_DISPATCH_UPDATE_EVENT,
          [url, checksum, 'Driver'],
          DISPATCH_UPDATE_EVENT,
        )
      : [],
  ]
}

/** After an update the server hears of the new version, and says whether it's the newest. */
function* bindUpdatedApp() {
  const { build } = yield* services()
  const isUpdated = (yield* read(isUpdatePending)) || (yield* read(getAppVersion)) !== build.version
  if (!isUpdated || !(yield* read(hasValidServerAddress))) return
  yield* race([bindModule(), next(BIND_MODULE.FAILED, FETCH_APP_VERSION.FAILED)])
}

/** Tells the server under which key the phone hears of its news. Any start of the app may bring a new one. */
function sendPushKey({ state }: Now) {
  const pushKey = getPushKey(state)
  const deviceId = getMobileDeviceId(state)
  const isBound = getAppVersion(state) !== undefined
  if (!pushKey || !deviceId || !isBound) return
  return requestApiCall(
    'updatePushKey',
    { pushKey, deviceId, module: getModuleKey(state), isNeeded: true, ignoreLoadingFeedback: true },
    UPDATE_PUSH_KEY,
  )
}

export const mobileDeviceRoutine = [
  // A login binds the phone itself.
  latest([LOAD, LOGIN.SUCCEEDED], event => (is(event, LOAD) ? bindUpdatedApp() : undefined)),
  latest(FETCH_APP_VERSION.SUCCEEDED, () => offerUpdate),
  latest([BIND_MODULE.SUCCEEDED, REGISTER.SUCCEEDED], () => sendPushKey),
] satisfies Routine
