import { DATABASE_CLEAN_AND_TRANSFER_DEVICE, requestPluginCall } from '../../calls/phone/actions'
import { services } from '../../calls/services'
import { LOAD } from '../../persistence/actions'
import * as phone from '../../platform/phone/calls'
import { REGISTER_DEVICE } from '../../session/mobileDevice/actions'
import { getMobileDeviceId } from '../../session/mobileDevice/selectors'
import { LOGIN } from '../../session/security/actions'
import { read } from '../../store/effects'
import { latest, type Routine, together } from '../../store/watch'
import { REGISTER_NUMBER_VERSION_AND_APP_START, START_PERIODIC_LOG, START_QUEUE_LOG } from './actions'

/** Only a phone that the office knows has a log to send. */
function* startQueueLog() {
  const { build } = yield* services()
  if (yield* read(getMobileDeviceId)) {
    return requestPluginCall(phone.DEVICE_LOG, phone.START_QUEUE_LOG, build.version, START_QUEUE_LOG)
  }
}

/** The phone keeps a log of its own state, and sends it by itself: the app switches it on and notes its starts. */
export const deviceLogRoutine = [
  together([LOGIN.SUCCEEDED, REGISTER_DEVICE.SUCCEEDED], function* () {
    const { build } = yield* services()
    return requestPluginCall(
      phone.DEVICE_LOG,
      phone.REGISTER_NUMBER_VERSION_AND_APP_START,
      build.version,
      REGISTER_NUMBER_VERSION_AND_APP_START,
    )
  }),
  latest(DATABASE_CLEAN_AND_TRANSFER_DEVICE.SUCCEEDED, startQueueLog),
  latest(LOAD, () => requestPluginCall(phone.DEVICE_LOG, phone.START_PERIODIC_LOG, {}, START_PERIODIC_LOG)),
  latest(LOAD, startQueueLog),
] satisfies Routine
