import { requestApiCall } from '../calls/connectivity/actions'
import type { ReasonType } from '../server/configurationRecords'
import {
  FETCH_CANCEL_CODE_LIST,
  FETCH_DELIVERY_SKU_AVAILABILITY,
  FETCH_GLOBAL_CONFIGURATION,
  FETCH_HOS_SERVICE_TYPE_LIST,
  FETCH_MAP_CONFIGURATION,
  FETCH_NODE_CONFIGURATION,
  FETCH_REASON_CODE_LIST,
  FETCH_REASON_DELAY_TYPES,
  FETCH_UNDELIVERABLE_CODE_LIST,
  FETCH_USER_CONFIGURATION,
} from './actions'
import { CANCEL_REASON_TYPE, REASON_CODE_REASON_TYPE, UNDELIVERABLE_REASON_TYPE } from './constants'

const needed = { isNeeded: true }
const quietly = { ...needed, ignoreLoadingFeedback: true }
const reasonsOf = (reasonType: ReasonType) => ({ ...needed, reasonType })

/** Asks for all that the organisation has configured for its drivers. */
export const requestConfiguration = () => [
  requestApiCall('fetchGlobalConfiguration', needed, FETCH_GLOBAL_CONFIGURATION),
  requestApiCall('fetchUserConfiguration', needed, FETCH_USER_CONFIGURATION),
  requestApiCall('fetchHosServiceTypeList', needed, FETCH_HOS_SERVICE_TYPE_LIST),
  requestApiCall('fetchMapConfiguration', needed, FETCH_MAP_CONFIGURATION),
  requestApiCall('fetchNodeConfiguration', quietly, FETCH_NODE_CONFIGURATION),
  requestApiCall('fetchReasonCodeList', reasonsOf(UNDELIVERABLE_REASON_TYPE), FETCH_UNDELIVERABLE_CODE_LIST),
  requestApiCall('fetchReasonCodeList', reasonsOf(CANCEL_REASON_TYPE), FETCH_CANCEL_CODE_LIST),
  requestApiCall('fetchReasonCodeList', reasonsOf(REASON_CODE_REASON_TYPE), FETCH_REASON_CODE_LIST),
  requestApiCall('fetchReasonDelayTypes', quietly, FETCH_REASON_DELAY_TYPES),
  requestApiCall('fetchDeliverySkuAvailability', quietly, FETCH_DELIVERY_SKU_AVAILABILITY),
]
