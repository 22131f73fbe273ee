import type { Reducer } from '../../store/reducer'
import { createReducer, on, replaceOn } from '../../store/reducer'
import { createId } from '../../util/id'
import { isRecord } from '../../util/record'
import {
  ADDRESS_ITEMS,
  type AnyQueueItem,
  GET_COORDINATES_QUEUE_SIZE,
  PROCESS_QUEUE,
  PUSH_ITEM,
  PUSHED_MULTIPLE_ITEMS,
  RESET_QUEUE_REDUCER_STATE,
  SUBMIT_LOWER_PRIORITY_QUEUE_ITEM,
  SUBMIT_QUEUE_ITEM,
  SUBMIT_SIGNATURE_COORDINATES_QUEUE_ITEM,
} from './actions'

type ItemsById = Readonly<Record<string, AnyQueueItem>>

export interface QueueState {
  readonly isProcessingQueue: boolean
  /** Sent strictly in order, one at a time. */
  readonly normalPriorityRequests: readonly AnyQueueItem[]
  /** Sent together at the start of a run. */
  readonly lowerPriorityRequests: ItemsById
  readonly signatureCoordinateRequests?: ItemsById
  /** How many positions wait in the phone's own database. */
  readonly coordinateQueueSize?: number
}

const initialState: QueueState = {
  isProcessingQueue: false,
  normalPriorityRequests: [],
  lowerPriorityRequests: {},
}

/** Tells whether an item can be stored, and answered later. Other apps' data come this way too. */
export const isQueueItem = (item: AnyQueueItem | undefined): item is AnyQueueItem =>
  isRecord(item?.args) && typeof item.args.queueId === 'string' && isRecord(item.args.actions)

function push(state: QueueState, item: AnyQueueItem): QueueState {
  if (!isQueueItem(item)) return state
  const { queueId, lowerPriority, isSignatureCoordinate } = item.args
  if (lowerPriority) {
    return { ...state, lowerPriorityRequests: { ...state.lowerPriorityRequests, [queueId]: item } }
  }
  if (isSignatureCoordinate) {
    return {
      ...state,
      signatureCoordinateRequests: { ...state.signatureCoordinateRequests, [queueId]: item },
    }
  }
  const position = (state.normalPriorityRequests.at(-1)?.position ?? 0) + 1
  return { ...state, normalPriorityRequests: [...state.normalPriorityRequests, { ...item, position }] }
}

function without(items: ItemsById = {}, id: string): ItemsById {
  if (!(id in items)) return items
  const { [id]: _, ...rest } = items
  return rest
}

/** New items stand at the end, so that a long queue costs nothing. */
function addressNewItems(items: readonly AnyQueueItem[], server: string): readonly AnyQueueItem[] {
  const firstNew = items.findLastIndex(item => item.server !== undefined) + 1
  if (firstNew === items.length) return items
  return [...items.slice(0, firstNew), ...items.slice(firstNew).map(item => ({ ...item, server }))]
}

const addressAll = (items: ItemsById = {}, server: string): ItemsById =>
  Object.values(items).every(item => item.server !== undefined)
    ? items
    : Object.fromEntries(Object.entries(items).map(([id, item]) => [id, { server, ...item }]))

export const reducer: Reducer<QueueState> = createReducer(
  initialState,
  replaceOn(PUSH_ITEM, push),
  replaceOn(PUSHED_MULTIPLE_ITEMS, (state, pushes) =>
    pushes.map(({ payload }) => payload).reduce(push, state),
  ),
  replaceOn(ADDRESS_ITEMS, (state, server) => ({
    ...state,
    normalPriorityRequests: addressNewItems(state.normalPriorityRequests, server),
    lowerPriorityRequests: addressAll(state.lowerPriorityRequests, server),
    signatureCoordinateRequests: addressAll(state.signatureCoordinateRequests, server),
  })),
  on(GET_COORDINATES_QUEUE_SIZE.SUCCEEDED, (queue, { data }) => {
    queue.coordinateQueueSize = data
  }),
  replaceOn([SUBMIT_QUEUE_ITEM.SUCCEEDED, SUBMIT_QUEUE_ITEM.DEQUEUED], (state, { args }) => ({
    ...state,
    normalPriorityRequests: state.normalPriorityRequests.filter(item => item.args.queueId !== args.queueId),
  })),
  replaceOn(
    [SUBMIT_LOWER_PRIORITY_QUEUE_ITEM.SUCCEEDED, SUBMIT_LOWER_PRIORITY_QUEUE_ITEM.DEQUEUED],
    (state, { args }) => ({
      ...state,
      lowerPriorityRequests: without(state.lowerPriorityRequests, args.queueId),
    }),
  ),
  replaceOn(
    [SUBMIT_SIGNATURE_COORDINATES_QUEUE_ITEM.SUCCEEDED, SUBMIT_SIGNATURE_COORDINATES_QUEUE_ITEM.DEQUEUED],
    (state, { args }) => ({
      ...state,
      signatureCoordinateRequests: without(state.signatureCoordinateRequests, args.queueId),
    }),
  ),
  on(PROCESS_QUEUE.STARTED, queue => {
    queue.isProcessingQueue = true
  }),
  on([PROCESS_QUEUE.SUCCEEDED, PROCESS_QUEUE.FAILED], queue => {
    queue.isProcessingQueue = false
  }),
  on(RESET_QUEUE_REDUCER_STATE, () => initialState),
)

/** Whether a run is going on is never stored: it dies with the app. */
export const toStored = ({ isProcessingQueue: _, ...state }: QueueState): unknown => state

/** Items of older apps have no id and no place yet. */
export function restore(initial: QueueState, stored: unknown): QueueState {
  if (!isRecord(stored)) return initial
  const queue = { ...initial, ...stored } as QueueState
  return {
    ...queue,
    normalPriorityRequests: queue.normalPriorityRequests.map((item, index) => ({
      ...item,
      position: index + 1,
      args: { ...item.args, queueId: item.args.queueId ?? createId() },
    })) as readonly AnyQueueItem[],
  }
}

declare module '../../store/state' {
  interface RootState {
    readonly queue: ReturnType<typeof reducer>
  }
}
