import {
  drop,
  type ErrorHandler,
  type FailedCall,
  fail,
  isAnsweredOn,
  report,
  sendAgain,
} from '../../calls/connectivity/failedCall'
import { isConnected } from '../../calls/connectivity/selectors'
import {
  type AnyQueueItem,
  SUBMIT_LOWER_PRIORITY_QUEUE_ITEM,
  SUBMIT_QUEUE_ITEM,
  SUBMIT_SIGNATURE_COORDINATES_QUEUE_ITEM,
} from '../../calls/queue/actions'
import { hasFetchRouteDetailsInQueue, isLastTryDue } from '../../calls/queue/selectors'
import { services } from '../../calls/services'
import { syncRoute } from '../../route/actions'
import { isAuthenticationError, isPermissionError, prospectOf } from '../../server/apiError'
import type { Id, Table } from '../../server/records'
import { read, send } from '../../store/effects'
import { NOTIFICATION_TYPE_ALERT, notice } from '../../ui/notification/actions'
import { loadRouteAgain } from '../../workflow/load/requestRouteDetails'
import { SILENT_QUEUED_CALLS, STOP_GEOLOCATION_CALLS } from './callTraits'
import { isServerWell } from './isServerWell'

const isQueued = (failed: FailedCall) =>
  isAnsweredOn(
    failed,
    SUBMIT_QUEUE_ITEM,
    SUBMIT_LOWER_PRIORITY_QUEUE_ITEM,
    SUBMIT_SIGNATURE_COORDINATES_QUEUE_ITEM,
  )

/**
 * Refused right after a login, as if there were none. If the session works, the write never will, and must not stand in
 * the way of those behind it.
 */
const refusedAfterReloginHandler: ErrorHandler = {
  applies: ({ error, isAfterRelogin, args }) =>
    isAuthenticationError(error) && Boolean(isAfterRelogin && args.isQueueAction),
  *handle(failed) {
    if (yield* isServerWell()) {
      // The session may have been lost a second time, and opened again by another call.
      return yield* failed.isSessionChecked
        ? giveUp(failed)
        : sendAgain(failed, {}, { isSessionChecked: true })
    }
    yield* report(failed)
    yield* fail(failed)
  },
}

/** What isn't worth a second try, whatever went wrong. */
const queueDropHandler: ErrorHandler = {
  applies: failed =>
    (isAnsweredOn(failed, SUBMIT_QUEUE_ITEM) &&
      (failed.callName === 'sendStopDepartureGeolocation' ||
        (failed.callName === 'fetchRouteDetails' && Boolean(failed.args.preventNavigationOnSuccess)))) ||
    (isAnsweredOn(failed, SUBMIT_LOWER_PRIORITY_QUEUE_ITEM) && failed.callName === 'sendConsignee'),
  handle: drop,
}

interface Named {
  readonly id?: Id
  readonly key?: string
}
const pickKnown = (list: readonly Named[], known: Table<Named> = {}) =>
  list.filter(({ id, key }) =>
    Object.values(known).some(record => (key && record.key ? record.key === key : record.id === id)),
  )

/** Calls that tell of several things at once: the name of their list, and the table with what it names. */
const LISTS = {
  sendLineItemList: ['lineItemList', 'lineItems'],
  sendOrderList: ['orderList', 'orders'],
  sendStopsToReorder: ['stops', 'stops'],
} as const

/** The office refuses a whole list for one thing that it has taken off the route meanwhile. All others still count. */
const refusedListHandler: ErrorHandler = {
  applies: failed => isQueued(failed) && failed.callName in LISTS && prospectOf(failed.error) === 'refused',
  *handle(failed) {
    const [name, table] = LISTS[failed.callName as keyof typeof LISTS]
    // Of stops it may be a table.
    const list = Object.values((failed.args as { readonly [name: string]: Table<Named> })[name] ?? {})
    const office = yield* loadRouteAgain({ preventNavigationOnSuccess: true })
    if (!office && !(yield* read(isConnected))) return yield* fail(failed)
    const known = pickKnown(list, office?.[table])
    if (known.length === 0 || known.length === list.length) return yield* giveUp(failed)
    yield* report(failed)
    yield* send(notice('driver.warn.syncing', NOTIFICATION_TYPE_ALERT))
    yield* sendAgain(failed, { [name]: known })
  },
}

/** What the server refuses for good must not stand in the way of the writes behind it. */
const queueDequeueHandler: ErrorHandler = {
  applies: failed =>
    isQueued(failed) && (prospectOf(failed.error) === 'refused' || failed.error.status === 409),
  // After a conflict the office has it.
  handle: failed => (failed.error.status === 409 ? drop(failed) : giveUp(failed)),
}

/** The office has changed the route meanwhile, and the phone doesn't know what became of the write. */
const changedHandler: ErrorHandler = {
  applies: failed => isQueued(failed) && prospectOf(failed.error) === 'changed',
  *handle(failed) {
    yield* drop(failed)
    yield* reloadRoute(failed, 'driver.warn.syncing')
  },
}

/**
 * The server failed over the write. It stays and is tried again, since the server may only be ill for a while. When that
 * has lasted, and other calls are answered, the write itself must be what's wrong: it has one more try, and then leaves.
 */
const troubledHandler: ErrorHandler = {
  applies: failed => isQueued(failed) && prospectOf(failed.error) === 'unclear',
  *handle(failed) {
    if (failed.isLastTry || isTriedOnce(failed)) return yield* giveUp(failed)
    const { clock } = yield* services()
    const { queueId } = failed.args as unknown as AnyQueueItem['args']
    const isDue = yield* read(isLastTryDue, queueId, clock.now())
    if (isDue && (yield* isServerWell())) return yield* sendAgain(failed, {}, { isLastTry: true })
    yield* report(failed)
    yield* fail(failed)
  },
}

/** Nobody misses them. */
const isTriedOnce = ({ callName }: FailedCall) =>
  STOP_GEOLOCATION_CALLS.has(callName) || callName === 'sendGeolocation' || callName === 'fetchRouteDetails'

/** The phone shows as done what the office will never have: the driver must know. */
function* giveUp(failed: FailedCall) {
  // Who may not even read has lost more than the right to write this, and may get it back.
  if (isPermissionError(failed.error) && !(yield* isServerWell())) return yield* fail(failed)
  yield* drop(failed)
  if (!isTriedOnce(failed)) yield* reloadRoute(failed, 'driver.queue.write.failed')
}

/** The reload decides what becomes of what the driver did. One is enough for several writes. */
function* reloadRoute({ callName }: FailedCall, reason: Parameters<typeof notice>[0]) {
  if (SILENT_QUEUED_CALLS.has(callName)) return
  yield* send(notice(reason, NOTIFICATION_TYPE_ALERT))
  if (!(yield* read(hasFetchRouteDetailsInQueue))) yield* send(syncRoute(true, true))
}

export const queuedWriteHandlers = [
  refusedAfterReloginHandler,
  queueDropHandler,
  refusedListHandler,
  queueDequeueHandler,
  changedHandler,
  troubledHandler,
]
