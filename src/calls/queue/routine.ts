import { LOAD } from '../../persistence/actions'
import { DATABASE, DATABASE_UPDATE_QUEUE_SIZE_FUNCTION } from '../../platform/phone/calls'
import { surveyTriggerForEvent } from '../../server/surveyTriggers'
import { LOGIN } from '../../session/security/actions'
import { getServer } from '../../session/settings/selectors'
import { type Action, is } from '../../store/action'
import { ask, fork, join, next, race, read, send, until, wait } from '../../store/effects'
import type { RequestActionSet } from '../../store/requestActionSet'
import type { Now, RootState } from '../../store/state'
import { every, latest, oneByOne, type Routine } from '../../store/watch'
import { NAV_FINISHED } from '../../ui/actions'
import { isNavigating } from '../../ui/selectors'
import { requestApiCall, SERVER_CONNECTIVITY, SERVER_ON } from '../connectivity/actions'
import { isConnected } from '../connectivity/selectors'
import { DATABASE_UPDATE_QUEUE_SIZE, requestPluginCall } from '../phone/actions'
import { saveFirst } from '../services'
import {
  type AnyQueueItem,
  addressItems,
  failQueue,
  fulfillQueue,
  PROCESS_QUEUE,
  PUSH_ITEM,
  PUSHED_MULTIPLE_ITEMS,
  processQueue,
  processQueueHasStarted,
  RESET_QUEUE_REDUCER_STATE,
  SUBMIT_LOWER_PRIORITY_QUEUE_ITEM,
  SUBMIT_QUEUE_ITEM,
  SUBMIT_SIGNATURE_COORDINATES_QUEUE_ITEM,
} from './actions'
import { QUEUE_ACCUMULATION_TIMEOUT_MS, QUEUE_REQUEST_TIMEOUT_MS } from './constants'
import { isQueueItem } from './reducer'
import {
  getFirstItemInQueue,
  getLowerPriorityRequests,
  getNormalPriorityRequests,
  getRetryInterval,
  getSignatureCoordinatesRequests,
  hasItemInQueue,
  isProcessingQueue,
  isSurveyOpen,
  queueSize,
} from './selectors'

type Submission = AnyQueueItem['args']
type SubmissionSet = RequestActionSet<Submission, unknown>

/**
 * What makes the queue send. When the network returns it takes three hops: after `NETWORK_ON` the connectivity routine
 * asks the server that couldn't be reached, its answer brings `SERVER_ON`, and that starts a run.
 */
const QUEUE_TRIGGER_ACTIONS = [
  PUSH_ITEM,
  PUSHED_MULTIPLE_ITEMS,
  PROCESS_QUEUE.REQUESTED,
  SERVER_ON,
  LOAD,
] as const

/** The app goes on as soon as an item is kept, long before it's sent. */
const announce = (item: AnyQueueItem): Action => ({ type: item.args.actions.QUEUED, payload: item })

function* addressNewItems() {
  yield* send(addressItems(yield* read(getServer)))
}

function* runQueue() {
  if (!(yield* read(hasItemInQueue))) return
  // What the tap opens comes first: storing what has changed can hold the page for longer than drawing it.
  yield* wait(0)
  if (yield* read(isNavigating)) yield* next(NAV_FINISHED)
  yield* send(processQueueHasStarted())

  const hasStopsToCome = (yield* read(findStopsToCome)).size > 0
  yield* submitBatches()
  while (true) {
    const item = yield* read(getFirstItemInQueue)
    if (!item) break
    if (!(yield* submit(item))) {
      yield* send(failQueue())
      return
    }
  }
  if (hasStopsToCome) yield* submitBatches()
  yield* send(fulfillQueue())
}

function* runQueueAndPause() {
  yield* runQueue()
  yield* wait(QUEUE_ACCUMULATION_TIMEOUT_MS)
}

/** Sends one item and tells its owner. It's stored before it's sent, and leaves the queue with its answer. */
function* submit(item: AnyQueueItem) {
  if ('pluginCall' in item && !(yield* isServerReachable())) return false
  yield* saveFirst()
  // The event that asks something is sent once it's answered.
  if ('callName' in item && surveyTriggerForEvent(item.callName, item.args)) {
    yield* until((state: RootState) => !isSurveyOpen(state))
  }
  // Meanwhile the driver may have emptied the queue, or gone to another server.
  if ((yield* read(getFirstItemInQueue))?.args.queueId !== item.args.queueId) return true

  const args = { ...item.args, isQueueAction: true }
  const request =
    'pluginCall' in item
      ? requestPluginCall(
          item.pluginName,
          item.functionName as never,
          args as never,
          SUBMIT_QUEUE_ITEM as never,
        )
      : requestApiCall(item.callName, args as never, SUBMIT_QUEUE_ITEM as never, QUEUE_REQUEST_TIMEOUT_MS)
  const waiting = yield* fork(nextAnswerFor, item)
  yield* send({ type: item.args.actions.REQUESTED, payload: { args } }, request)
  const answer = yield* join(waiting)
  yield* send(passOn(answer, SUBMIT_QUEUE_ITEM))
  if (!is(answer, SUBMIT_QUEUE_ITEM.FAILED)) return true
  if ('callName' in item) return false
  // What the phone can't do now it never will: a picture that is gone, for instance.
  yield* send({ type: SUBMIT_QUEUE_ITEM.DEQUEUED, payload: answer.payload })
  return true
}

const answersOf = (set: SubmissionSet) => [set.SUCCEEDED, set.DEQUEUED, set.FAILED] as const

/** A late answer to an item that timed out must not pass for the answer to the next one. */
function* nextAnswerFor({ args: { queueId } }: AnyQueueItem) {
  while (true) {
    const answer = yield* next(...answersOf(SUBMIT_QUEUE_ITEM))
    if (answer.payload.args.queueId === queueId) return answer
  }
}

/** The answer to a submission, on the set of the one who queued the item. */
function passOn(answer: Action<{ readonly args: Submission }>, set: SubmissionSet): Action {
  const member =
    (['SUCCEEDED', 'DEQUEUED', 'FAILED'] as const).find(name => set[name] === answer.type) ?? 'FAILED'
  return { ...answer, type: answer.payload.args.actions[member] }
}

/**
 * Asks a server that was off. Reading a picture always works, so it must not start before there is a way to send it; and
 * where only signatures wait, nobody else asks.
 */
function* isServerReachable() {
  if (yield* read(isConnected)) return true
  const check = requestApiCall('serverConnectivity', { ignoreLoadingFeedback: true }, SERVER_CONNECTIVITY)
  return is(
    yield* ask(check, SERVER_CONNECTIVITY.SUCCEEDED, SERVER_CONNECTIVITY.FAILED),
    SERVER_CONNECTIVITY.SUCCEEDED,
  )
}

/** Keys of the stops that the server will know only once these items have reached it. */
const findStopsToCome = (state: RootState): ReadonlySet<unknown> =>
  new Set(
    getNormalPriorityRequests(state).flatMap(item => {
      if (!('callName' in item)) return []
      if (item.callName === 'addStop') return [item.args.stopKey]
      return item.callName === 'redeliverStop' ? [item.args.newKeys].flat() : []
    }),
  )

const stopKeysOf = ({ args }: AnyQueueItem): unknown[] => {
  const { stopKey, stopKeys } = args as { stopKey?: unknown; stopKeys?: unknown }
  return [stopKey, stopKeys].flat().filter(key => key !== undefined)
}

/** What needs no order goes out side by side, unless it's about a stop that the server doesn't know yet. */
function* submitBatches() {
  const batches = [
    [getLowerPriorityRequests, SUBMIT_LOWER_PRIORITY_QUEUE_ITEM],
    [getSignatureCoordinatesRequests, SUBMIT_SIGNATURE_COORDINATES_QUEUE_ITEM],
  ] as const
  for (const [getItems, set] of batches) {
    const known = yield* read(getItems)
    // What comes while the others are being saved isn't saved yet.
    yield* saveFirst()
    const left = yield* read(getItems)
    const stopsToCome = yield* read(findStopsToCome)
    const items = Object.values(left).filter(
      item => item.args.queueId in known && !stopKeysOf(item).some(key => stopsToCome.has(key)),
    )
    if (items.length === 0 || !(yield* isServerReachable())) continue
    const calls = items.flatMap(item =>
      'callName' in item
        ? [requestApiCall(item.callName, { ...item.args, isQueueAction: true } as never, set as never)]
        : [],
    )
    const waiting = yield* fork(countAnswers, set, calls.length)
    yield* send(calls)
    yield* join(waiting)
  }
}

function* countAnswers(set: SubmissionSet, count: number) {
  for (let left = count; left > 0; left--) yield* next(...answersOf(set))
}

function* onLowerPriorityAnswer(answer: Action<{ readonly args: Submission }>) {
  yield* send(passOn(answer, SUBMIT_LOWER_PRIORITY_QUEUE_ITEM))
  if (is(answer, SUBMIT_LOWER_PRIORITY_QUEUE_ITEM.FAILED)) yield* send(failQueue())
  if (!(yield* read(hasItemInQueue))) yield* send(fulfillQueue())
}

function* tryAgainLater() {
  const { isDue } = yield* race({
    isTriggered: next(...QUEUE_TRIGGER_ACTIONS),
    isDue: ring(yield* read(getRetryInterval)),
  })
  if (isDue && (yield* read(hasItemInQueue))) yield* send(processQueue())
}

function* ring(ms: number) {
  yield* wait(ms)
  return true
}

function* reportQueueSize() {
  const size = yield* read(queueSize)
  yield* send(
    requestPluginCall(DATABASE, DATABASE_UPDATE_QUEUE_SIZE_FUNCTION, size, DATABASE_UPDATE_QUEUE_SIZE),
  )
}

/** A session that was lost during a run is opened again by the run itself. */
const runAfterLogin = ({ state }: Now) => (isProcessingQueue(state) ? undefined : processQueue())

export const queueRoutine = [
  every([PUSH_ITEM, PUSHED_MULTIPLE_ITEMS], addressNewItems),
  every(PUSH_ITEM, ({ payload }) => (isQueueItem(payload) ? announce(payload) : undefined)),
  every(PUSHED_MULTIPLE_ITEMS, ({ payload }) =>
    payload
      .map(push => push.payload)
      .filter(isQueueItem)
      .map(announce),
  ),
  every(LOGIN.SUCCEEDED, () => runAfterLogin),
  oneByOne(QUEUE_TRIGGER_ACTIONS, runQueueAndPause),
  latest([PROCESS_QUEUE.SUCCEEDED, PROCESS_QUEUE.FAILED], tryAgainLater),
  latest(
    [
      SUBMIT_QUEUE_ITEM.SUCCEEDED,
      SUBMIT_QUEUE_ITEM.DEQUEUED,
      PUSHED_MULTIPLE_ITEMS,
      PUSH_ITEM,
      RESET_QUEUE_REDUCER_STATE,
    ],
    reportQueueSize,
  ),
  every(answersOf(SUBMIT_LOWER_PRIORITY_QUEUE_ITEM), onLowerPriorityAnswer),
] satisfies Routine
