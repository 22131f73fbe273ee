import { failApiCall, requestApiCall } from '../calls/connectivity/actions'
import {
  GET_ACCURATE_POSITION,
  GET_DEVICE_INFO,
  GET_IMEI,
  GET_IP_ADDRESS,
  requestPluginCall,
} from '../calls/phone/actions'
import { getInfoToLogDevice, getInfoToRegisterDevice } from '../calls/phone/selectors'
import { services } from '../calls/services'
import { getId } from '../driver/selectors'
import {
  DEFAULT_TIMEOUT_GPS_CALLBACK_MS,
  DEVICE,
  DEVICE_GET_INFO,
  GPS,
  GPS_GET_LAST_KNOWN_POSITION_FUNCTION,
  IMEI,
  NETWORK,
  NETWORK_GET_IP_ADDRESS,
} from '../platform/phone/calls'
import { getModuleKey } from '../session/featureToggle/selectors'
import { BIND_MODULE, FETCH_APP_VERSION, LOG_DEVICE, REGISTER_DEVICE } from '../session/mobileDevice/actions'
import { getMobileDeviceId } from '../session/mobileDevice/selectors'
import { getPhone } from '../session/settings/selectors'
import type { Action } from '../store/action'
import { all, ask, race, read, send, wait } from '../store/effects'
import type { RequestActionSet } from '../store/requestActionSet'
import { NOTIFICATION_TYPE_ERROR, notice } from '../ui/notification/actions'

/** Some phones never answer some questions. */
const LONGEST_WAIT_FOR_FACTS_MS = 2 * DEFAULT_TIMEOUT_GPS_CALLBACK_MS

/** Any answer will do: what a phone doesn't say now stays as it was the last time. */
const askPhone = (request: Action, { SUCCEEDED, FAILED, CANCELLED }: RequestActionSet) =>
  ask(request, SUCCEEDED, FAILED, CANCELLED)

const askForFacts = () =>
  all([
    askPhone(requestPluginCall(DEVICE, DEVICE_GET_INFO, [], GET_DEVICE_INFO), GET_DEVICE_INFO),
    askPhone(requestPluginCall(NETWORK, NETWORK_GET_IP_ADDRESS, [], GET_IP_ADDRESS), GET_IP_ADDRESS),
    askPhone(requestPluginCall(IMEI, 'IMEI', [], GET_IMEI), GET_IMEI),
    askPhone(
      requestPluginCall(
        GPS,
        GPS_GET_LAST_KNOWN_POSITION_FUNCTION,
        { gpsTimeout: DEFAULT_TIMEOUT_GPS_CALLBACK_MS },
        GET_ACCURATE_POSITION,
      ),
      GET_ACCURATE_POSITION,
    ),
  ])

/** Makes the phone known to the server, unless it is, and goes on with `bindModule`. */
export function* registerPhone() {
  yield* race([askForFacts(), wait(LONGEST_WAIT_FOR_FACTS_MS)])
  if (!(yield* read(getMobileDeviceId))) yield* registerDevice()
  yield* bindModule()
}

function* registerDevice() {
  const mobileDevice = yield* read(getInfoToRegisterDevice)
  const request = mobileDevice.uniqueDeviceId
    ? requestApiCall('registerDevice', { mobileDevice }, REGISTER_DEVICE)
    : // All phones without a name would be one and the same for the server.
      [
        notice('plugin.error', NOTIFICATION_TYPE_ERROR),
        failApiCall(REGISTER_DEVICE.FAILED, { mobileDevice }, { message: 'The phone has no id' }),
      ]
  yield* ask(request, REGISTER_DEVICE.SUCCEEDED)
}

/** Tells the server which app the registered phone runs, and finds out whether there is a newer one. */
export function* bindModule() {
  const { build } = yield* services()
  const mobileDeviceId = yield* read(getMobileDeviceId)
  if (!mobileDeviceId) return
  const module = yield* read(getModuleKey)
  yield* ask(
    requestApiCall('bindModule', { mobileDeviceId, version: build.version, module }, BIND_MODULE),
    BIND_MODULE.SUCCEEDED,
  )
  yield* send(yield* createDeviceLog(mobileDeviceId))
  yield* ask(
    requestApiCall('fetchAppVersion', { mobileDeviceId }, FETCH_APP_VERSION),
    FETCH_APP_VERSION.SUCCEEDED,
  )
}

function* createDeviceLog(mobileDeviceId: number) {
  const mobileDeviceLog = {
    ...(yield* read(getInfoToLogDevice)),
    device: { id: mobileDeviceId },
    user: { id: yield* read(getId) },
    phoneNumber: yield* read(getPhone),
    batteryLevel: null,
    simSerialNumber: null,
  }
  return requestApiCall(
    'logDevice',
    { mobileDeviceId, mobileDeviceLog, ignoreLoadingFeedback: true },
    LOG_DEVICE,
  )
}
