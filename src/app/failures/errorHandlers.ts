import { requestApiCall, SERVER_CONNECTIVITY } from '../../calls/connectivity/actions'
import {
  drop,
  type ErrorHandler,
  type FailedCall,
  fail,
  isAnsweredOn,
  report,
  succeed,
} from '../../calls/connectivity/failedCall'
import { performCall } from '../../calls/connectivity/performCall'
import { FETCH_DELIVERY_SKU_AVAILABILITY } from '../../configuration/actions'
import { FETCH_DRIVER_STATUS, FETCH_DUTY_START, FETCH_HELPER_STATUS } from '../../driver/actions'
import { getId } from '../../driver/selectors'
import { FETCH_EQUIPMENT } from '../../equipment/actions'
import { HOS_CALLS } from '../../hours/hosEvents'
import { FETCH_I18N_DATA, FETCH_I18N_LOCALE_LIST } from '../../i18n/actions'
import { getLocale } from '../../i18n/selectors'
import { PHOTO_UPLOADED } from '../../plugins/camera/actions'
import {
  ACK_NOTIFICATION_MESSAGES,
  RETRIEVE_NOTIFICATION_FROM_SEQUENCE,
  RETRIEVE_NOTIFICATION_MESSAGES,
} from '../../plugins/pushNotification/actions'
import {
  APPROVE_REQUEST_APPROVAL,
  CANCEL_REQUEST_APPROVAL,
  FETCH_FORRO_CONFIG,
  FETCH_MOBILE_DOCUMENT_TEMPLATE,
  FETCH_ROUTE_DETAILS,
  INFORM_NEXT_STOP,
  REQUEST_APPROVAL,
  syncRoute,
} from '../../route/actions'
import { isGivenUp } from '../../route/rules/stopStatus'
import { getRawStops, getRouteIdToLoad } from '../../route/selectors'
import {
  getServerErrorResourceKey,
  isChecksumNotFound,
  isConflictError,
  isEntityNotFound,
  isMobileVersionNotFound,
  isPreconditionFailed,
  isResetContentCode,
} from '../../server/apiError'
import type { ArgsOf } from '../../server/callServer'
import { FETCH_APP_VERSION, LOG_DEVICE } from '../../session/mobileDevice/actions'
import { CHANGE_PASSWORD, FORGOT_PASSWORD, LOGIN } from '../../session/security/actions'
import { is } from '../../store/action'
import { ask, next, read, send } from '../../store/effects'
import {
  NOTIFICATION_SPEC_CONNECTIVITY_LOST,
  NOTIFICATION_SPEC_SERVER_ERROR,
  NOTIFICATION_SPEC_TRANSLATED_SERVER_ERROR,
  NOTIFICATION_TYPE_ALERT,
  NOTIFICATION_TYPE_ERROR,
  notice,
  requestNotification,
} from '../../ui/notification/actions'
import { IGNORED_FAILURE_CALLS, ROUTE_ACTION_CALLS, SERVER_VERSION_DEPENDENT_CALLS } from './callTraits'
import { olderServerHandlers } from './olderServers'
import { queuedWriteHandlers } from './queuedWrites'
import { refusedReportHandler } from './refusedReport'
import { reloginHandler } from './relogin'

const syncingNotice = notice('driver.warn.syncing', NOTIFICATION_TYPE_ALERT)

const appVersionHandler: ErrorHandler = {
  applies: failed =>
    isAnsweredOn(failed, FETCH_APP_VERSION) &&
    (isMobileVersionNotFound(failed.error) || isChecksumNotFound(failed.error)),
  *handle(failed) {
    if (isMobileVersionNotFound(failed.error)) return yield* succeed(failed)
    yield* send(notice('apk.checksum.not.present', NOTIFICATION_TYPE_ERROR))
    yield* fail(failed)
  },
}

const silentFailureHandler: ErrorHandler = {
  applies: failed =>
    isAnsweredOn(
      failed,
      ACK_NOTIFICATION_MESSAGES,
      RETRIEVE_NOTIFICATION_MESSAGES,
      RETRIEVE_NOTIFICATION_FROM_SEQUENCE,
      LOG_DEVICE,
      INFORM_NEXT_STOP,
      FETCH_FORRO_CONFIG,
      FETCH_HELPER_STATUS,
      FETCH_DUTY_START,
    ),
  handle: fail,
}

/** The office, or another phone, has changed the driver's hours: its word counts. */
const hosSyncHandler: ErrorHandler = {
  applies: ({ error, callName }) =>
    HOS_CALLS.has(callName) && (isPreconditionFailed(error) || isConflictError(error)),
  *handle(failed) {
    const { driverId } = failed.args as { driverId?: number }
    if (driverId === undefined || driverId !== (yield* read(getId))) return yield* succeed(failed)
    yield* send(syncingNotice)
    const status = requestApiCall(
      'fetchDriverStatus',
      { driverId, ignoreLoadingFeedback: true },
      FETCH_DRIVER_STATUS,
    )
    const answer = yield* ask(status, FETCH_DRIVER_STATUS.SUCCEEDED, FETCH_DRIVER_STATUS.FAILED)
    yield* is(answer, FETCH_DRIVER_STATUS.SUCCEEDED) ? succeed(failed) : fail(failed)
  },
}

/**
 * The driver served a customer without a network, while the office had called the visit off. Nothing of it counts then,
 * though the customer may have paid: the driver must know.
 */
function* tellIfCalledOff({ args }: FailedCall) {
  const { stopKeys } = args as ArgsOf<'departStop'>
  yield* next(FETCH_ROUTE_DETAILS.SUCCEEDED)
  const stops = Object.values(yield* read(getRawStops))
  if (stops.some(stop => stopKeys.includes(stop.key ?? '') && isGivenUp(stop)))
    yield* send(notice('driver.queue.write.failed', NOTIFICATION_TYPE_ALERT))
}

const isRouteConflict = ({ callName, error }: FailedCall) =>
  ROUTE_ACTION_CALLS.has(callName) && (isConflictError(error) || isResetContentCode(error))

const routeConflictHandler: ErrorHandler = {
  applies: isRouteConflict,
  *handle(failed) {
    if (!(yield* read(getRouteIdToLoad))) return yield* drop(failed)
    // After a conflict the office has the event. Here nobody knows, and the queue won't send it again.
    if (failed.args.isQueueAction && isResetContentCode(failed.error)) yield* report(failed)
    yield* send([syncingNotice, syncRoute(true, true)])
    yield* succeed(failed)
    if (failed.callName === 'departStop') yield* tellIfCalledOff(failed)
  },
}

/** The answer to an earlier try was lost. */
const deletedOrderHandler: ErrorHandler = {
  applies: ({ callName, error }) => callName === 'deleteOrder' && isEntityNotFound(error),
  handle: succeed,
}

const ignoredFailureHandler: ErrorHandler = {
  applies: ({ callName }) => IGNORED_FAILURE_CALLS.has(callName),
  handle: fail,
}

const olderServerNoticeHandler: ErrorHandler = {
  applies: ({ callName, error }) =>
    SERVER_VERSION_DEPENDENT_CALLS.has(callName) && (error.status === 404 || error.status === 405),
  *handle(failed) {
    yield* send(notice('server.featureNotSupported', NOTIFICATION_TYPE_ERROR))
    yield* fail(failed)
  },
}

/** The callers show these failures themselves, and the queue simply tries again. */
const hasOwnWords = (failed: FailedCall) =>
  isAnsweredOn(
    failed,
    FETCH_EQUIPMENT,
    FETCH_I18N_DATA,
    FETCH_I18N_LOCALE_LIST,
    LOGIN,
    FETCH_DELIVERY_SKU_AVAILABILITY,
    FETCH_MOBILE_DOCUMENT_TEMPLATE,
    SERVER_CONNECTIVITY,
    PHOTO_UPLOADED,
  ) ||
  (isAnsweredOn(failed, CHANGE_PASSWORD, FORGOT_PASSWORD) && isPreconditionFailed(failed.error)) ||
  (isAnsweredOn(failed, REQUEST_APPROVAL, APPROVE_REQUEST_APPROVAL, CANCEL_REQUEST_APPROVAL) &&
    isConflictError(failed.error)) ||
  // The login page says so.
  failed.error.notDriver ||
  failed.isKnownUnreachable ||
  Boolean(failed.args.isQueueAction || failed.args.isRepeated)

const defaultErrorHandler: ErrorHandler = {
  applies: () => true,
  *handle(failed) {
    // Without a network there is nothing to report, and no way to do it.
    if (failed.args.isQueueAction && !failed.error.connectivityError) yield* report(failed)
    yield* fail(failed)
    if (hasOwnWords(failed)) return
    const { error, actions } = failed
    if (error.connectivityError) {
      yield* send(requestNotification({ spec: NOTIFICATION_SPEC_CONNECTIVITY_LOST }))
      return
    }
    const resourceId = getServerErrorResourceKey(error)
    const translation = resourceId ? yield* translate(resourceId) : undefined
    const operation = actions.FAILED.slice(actions.FAILED.lastIndexOf('/') + 1)
    yield* send(
      requestNotification(
        resourceId && translation
          ? { spec: NOTIFICATION_SPEC_TRANSLATED_SERVER_ERROR, props: { resourceId, translation } }
          : { spec: NOTIFICATION_SPEC_SERVER_ERROR, props: { status: error.status, operation } },
        NOTIFICATION_TYPE_ERROR,
      ),
    )
  },
}

/** The server's own text for the reason it gave. */
function* translate(key: string) {
  const locale = yield* read(getLocale)
  const answer = yield* performCall({ callName: 'fetchI18nKey', args: { key, locale } })
  return 'data' in answer ? answer.data?.value : undefined
}

export const API_ERROR_HANDLERS: readonly ErrorHandler[] = [
  ...olderServerHandlers,
  appVersionHandler,
  silentFailureHandler,
  reloginHandler,
  hosSyncHandler,
  refusedReportHandler,
  routeConflictHandler,
  ...queuedWriteHandlers,
  deletedOrderHandler,
  ignoredFailureHandler,
  olderServerNoticeHandler,
  defaultErrorHandler,
]
