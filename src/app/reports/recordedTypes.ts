import { API_CALL_ENDED, API_CALL_REQUESTED, SERVER_CONNECTIVITY } from '../../calls/connectivity/actions'
import { PLUGIN_CALL_REQUESTED, SEND_DIAGNOSTIC_TO_EMAIL } from '../../calls/phone/actions'
import { SUBMIT_QUEUE_ITEM } from '../../calls/queue/actions'
import { READ_HELPER_QR_CODE } from '../../login/qrcode/actions'
import { LOAD, SAVE } from '../../persistence/actions'
import { LOAD_BINARY_STRING_FROM_FILE, PHOTO_UPLOADED } from '../../plugins/camera/actions'
import { REGISTER } from '../../plugins/pushNotification/actions'
import { SEND_STOP_SIGNATURE, UPDATE_ENTITY_ACTUALS } from '../../route/actions'
import { LOGIN, SAVE_SHA256_PASSWORD } from '../../session/security/actions'
import { CONSIGNEE_STOPPED_SIGNING, OPENED_SIDE_MENU, SEND_DIAGNOSTIC } from '../../ui/actions'

/** Types whose payload is big, or nobody's business. */
export const truncatedTypes: ReadonlySet<string> = new Set([
  ...Object.values(SEND_STOP_SIGNATURE),
  ...Object.values(UPDATE_ENTITY_ACTUALS),
  // A photo's file, as it passes through the queue.
  SUBMIT_QUEUE_ITEM.SUCCEEDED,
  ...Object.values(LOAD_BINARY_STRING_FROM_FILE),
  ...Object.values(PHOTO_UPLOADED),
  CONSIGNEE_STOPPED_SIGNING,
  // It may hold a helper's password.
  READ_HELPER_QR_CODE.SUCCEEDED,
  LOGIN.SUCCEEDED,
  SAVE_SHA256_PASSWORD,
  // The phone's push key.
  REGISTER.SUCCEEDED,
])

/** Types that would only push the others out of the record. */
export const ignoredTypes: ReadonlySet<string> = new Set([
  SAVE,
  LOAD,
  SEND_DIAGNOSTIC,
  OPENED_SIDE_MENU,
  SERVER_CONNECTIVITY.REQUESTED,
  API_CALL_REQUESTED,
  API_CALL_ENDED,
  PLUGIN_CALL_REQUESTED,
  ...Object.values(SEND_DIAGNOSTIC_TO_EMAIL),
])
