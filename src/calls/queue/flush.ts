import { is } from '../../store/action'
import { ask, race, read, send, wait } from '../../store/effects'
import { requestLoadingErrorPopupActions } from '../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import { isConnected } from '../connectivity/selectors'
import { PROCESS_QUEUE, processQueue, RESET_QUEUE_REDUCER_STATE } from './actions'
import { hasItemInQueue } from './selectors'

/** Sends what waits. Tells whether nothing does any more. */
export function* sendQueue() {
  while (yield* read(hasItemInQueue)) {
    const answer = yield* ask(
      processQueue(),
      PROCESS_QUEUE.SUCCEEDED,
      PROCESS_QUEUE.FAILED,
      RESET_QUEUE_REDUCER_STATE,
    )
    // Without a connection a run leaves out what needs no order, and succeeds.
    if (is(answer, PROCESS_QUEUE.FAILED) || !(yield* read(isConnected))) return false
  }
  return true
}

const LONGEST_SECOND_TRY_MS = 10_000

/** Sends what waits before the session ends. One lost answer must not leave all the rest behind. */
export function* sendQueueBeforeLogout() {
  if (!(yield* sendQueue())) yield* race([sendQueue(), wait(LONGEST_SECOND_TRY_MS)])
}

/** Sends what waits, and tells the driver when that fails: by a notice, or by a dialog. */
export function* flushQueueBeforeRouteAction(withNotice = true) {
  const isSent = yield* sendQueue()
  if (!isSent) {
    yield* send(
      withNotice
        ? notice('driver.queue.sync.failed', NOTIFICATION_TYPE_ERROR)
        : requestLoadingErrorPopupActions.showPopUp(),
    )
  }
  return isSent
}
