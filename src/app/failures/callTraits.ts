import type { ApiCallName } from '../../server/callServer'

/** What the calls have in common when one of them fails. */
const calls = (...names: ApiCallName[]): ReadonlySet<string> => new Set(names)

/** After a conflict the route on the phone no longer is the server's. */
export const ROUTE_ACTION_CALLS = calls(
  'arriveStop',
  'departStop',
  'startRoute',
  'completeRoute',
  'departOrigin',
  'arriveDestination',
  'cancelStop',
  'departStopOnBulkArrive',
  'undeliverStop',
  'redeliverStop',
  'finishBulkArrive',
)

/** What they bring is useful but never needed, or their callers say themselves that it failed. */
export const IGNORED_FAILURE_CALLS = calls(
  'fetchApprovalRequestConfiguration',
  'fetchForPausedRequests',
  'fetchPaymentMethod',
  'fetchSizeAlias',
  'fetchSkuPricesList',
  'fetchSkuSizeConversions',
  'sendStopSignatureGeolocation',
  'deleteOrder',
  'addHolderMaterial',
  'addExtraLineItem',
  'updatePushKey',
)

/** Older servers don't know them. */
export const SERVER_VERSION_DEPENDENT_CALLS = calls('fetchMileageReport', 'reopenRoute')

export const STOP_GEOLOCATION_CALLS = calls(
  'sendStopGeolocation',
  'sendStopServiceGeolocation',
  'sendStopDepartureGeolocation',
  'sendStopSignatureGeolocation',
)

/** Queued writes whose loss changes nothing of the route. Of a photo the driver hears where photos are sent. */
export const SILENT_QUEUED_CALLS = calls('informNextStop', 'ackNotificationMessages', 'uploadPhoto')
