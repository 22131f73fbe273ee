import { prospectOf } from '../../server/apiError'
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

interface QueueState {
  readonly isProcessingQueue: boolean
  /** Sent strictly in order, one at a time. */
  readonly normalPriorityRequests: readonly AnyQueueItem[]
  /** Sent together at the start of a run. */
  readonly lowerPriorityRequests: ItemsById
  readonly signatureCoordinateRequests?: ItemsById
  /** The server failed over a write of theirs until it was given up: until one succeeds, the next ones don't wait. */
  readonly troubledCalls?: readonly string[]
  /** How many positions wait in the phone's own database. */
  readonly coordinateQueueSize?: number
}

const SUBMISSIONS = [
  SUBMIT_QUEUE_ITEM,
  SUBMIT_LOWER_PRIORITY_QUEUE_ITEM,
  SUBMIT_SIGNATURE_COORDINATES_QUEUE_ITEM,
]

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

/** Changes the item with the id, wherever it waits, or takes it away. */
function replaceItem(
  state: QueueState,
  id: string,
  replace: (item: AnyQueueItem) => AnyQueueItem | undefined,
): QueueState {
  const inList = (items: readonly AnyQueueItem[]) =>
    items.flatMap(item => (item.args.queueId === id ? (replace(item) ?? []) : item))
  const inTable = (items: ItemsById = {}): ItemsById => {
    const { [id]: item, ...rest } = items
    const next = item && replace(item)
    return item ? { ...rest, ...(next && { [id]: next }) } : items
  }
  return {
    ...state,
    normalPriorityRequests: inList(state.normalPriorityRequests),
    lowerPriorityRequests: inTable(state.lowerPriorityRequests),
    signatureCoordinateRequests: inTable(state.signatureCoordinateRequests),
  }
}

const callNameOf = (state: QueueState, id: string) => {
  const item =
    state.normalPriorityRequests.find(({ args }) => args.queueId === id) ?? state.lowerPriorityRequests[id]
  return item && 'callName' in item ? item.callName : undefined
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
    pushes.reduce((before, { payload }) => push(before, payload), state),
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
  replaceOn(
    SUBMISSIONS.map(set => set.SUCCEEDED),
    (state, { args: { queueId } }) => {
      const callName = callNameOf(state, queueId)
      const troubledCalls = state.troubledCalls?.filter(name => name !== callName)
      return { ...replaceItem(state, queueId, () => undefined), troubledCalls }
    },
  ),
  replaceOn(
    SUBMISSIONS.map(set => set.DEQUEUED),
    (state, { args: { queueId }, data }) => {
      const callName = callNameOf(state, queueId)
      const isTroubled = callName && isRecord(data) && prospectOf(data) === 'unclear'
      return {
        ...replaceItem(state, queueId, () => undefined),
        ...(isTroubled && { troubledCalls: [...new Set([...(state.troubledCalls ?? []), callName])] }),
      }
    },
  ),
  replaceOn(
    SUBMISSIONS.map(set => set.FAILED),
    (state, { args: { queueId }, error }, { at = 0 }) =>
      prospectOf(error) === 'unclear'
        ? replaceItem(state, queueId, item => {
            const { tries, since } = item.trouble ?? { tries: 0, since: at }
            return { ...item, trouble: { tries: tries + 1, since } }
          })
        : state,
  ),
  on(PROCESS_QUEUE.STARTED, queue => {
    queue.isProcessingQueue = true
  }),
  on([PROCESS_QUEUE.SUCCEEDED, PROCESS_QUEUE.FAILED], queue => {
    queue.isProcessingQueue = false
  }),
  replaceOn(RESET_QUEUE_REDUCER_STATE, ({ normalPriorityRequests }, asked) => ({
    ...initialState,
    // Of all writes only those of working hours have an `eventTime`.
    normalPriorityRequests: normalPriorityRequests.filter(
      ({ args }) => asked?.keepsHours && 'eventTime' in args,
    ),
  })),
)

/** Whether a run is going on is never stored: it dies with the app. */
export const toStored = ({ isProcessingQueue: _, ...state }: QueueState): unknown => state

/** Tells whether a stored item can still be sent. */
const isIntact = (item: unknown): boolean => isRecord(item) && isRecord(item.args)

/** Whether some stored item is lost, for the report: the others are restored without it. */
export const hasBrokenItems = ({
  normalPriorityRequests = [],
  lowerPriorityRequests = {},
  signatureCoordinateRequests = {},
}: Partial<QueueState>): boolean =>
  [normalPriorityRequests, lowerPriorityRequests, signatureCoordinateRequests].some(
    items => !Object.values(items).every(isIntact),
  )

const intactOf = (items: ItemsById = {}): ItemsById =>
  Object.fromEntries(Object.entries(items).filter(([, item]) => isIntact(item)))

/** Items of older apps have no id and no place yet. */
export function restore(initial: QueueState, stored: unknown): QueueState {
  if (!isRecord(stored)) return initial
  const queue = { ...initial, ...stored } as QueueState
  return {
    ...queue,
    normalPriorityRequests: Object.values(queue.normalPriorityRequests)
      .filter(isIntact)
      .map((item, index) => ({
        ...item,
        position: index + 1,
        args: { ...item.args, queueId: item.args.queueId ?? createId() },
      })) as readonly AnyQueueItem[],
    lowerPriorityRequests: intactOf(queue.lowerPriorityRequests),
    signatureCoordinateRequests: intactOf(queue.signatureCoordinateRequests),
  }
}

declare module '../../store/state' {
  interface RootState {
    readonly queue: ReturnType<typeof reducer>
  }
}
