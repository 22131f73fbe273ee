import type { PhoneCallArgs, PhoneCallData, PhoneFunction, PhoneService } from '../../platform/phone/calls'
import type { ApiCallName, ArgsOf, DataOf } from '../../server/callServer'
import { type Action, type ActionType, action } from '../../store/action'
import { createRequestActionSet, type RequestActionSet } from '../../store/requestActionSet'
import { createId } from '../../util/id'

interface QueueMarks {
  /** Sent beside others of its kind at the start of a run, instead of strictly in order. */
  readonly lowerPriority: boolean
  /** The set on which the caller hears of it, also after a restart. */
  readonly actions: RequestActionSet
  /** An answer removes the item with its id. */
  readonly queueId: string
}

interface Stored {
  /** Its place in the order of all that was ever queued. */
  readonly position?: number
  /** The server it was queued for: it must not reach another one. */
  readonly server?: string
  /** How often the server failed over it since when, in ms. */
  readonly trouble?: { readonly tries: number; readonly since: number }
}

/** A write that must reach the server, however long that takes. */
export interface QueueItem extends Stored {
  readonly callName: ApiCallName
  readonly args: QueueMarks & {
    readonly isSignatureCoordinate: boolean
    readonly [argument: string]: unknown
  }
}

/** A call of the phone that has to wait for its turn between the writes. */
interface PluginQueueItem extends Stored {
  readonly pluginCall: true
  readonly pluginName: PhoneService
  readonly functionName: string
  readonly args: QueueMarks & { readonly [argument: string]: unknown }
}

export type AnyQueueItem = QueueItem | PluginQueueItem

export const RESET_QUEUE_REDUCER_STATE = 'queue/RESET_QUEUE_REDUCER_STATE' as ActionType<
  { readonly keepsHours: boolean } | undefined
>
export const resetQueueReducerState = action(RESET_QUEUE_REDUCER_STATE)

export const PUSH_ITEM = 'queue/PUSH_ITEM' as ActionType<AnyQueueItem>

/** Always a new id: arguments that were queued before may still carry an old one. */
const marks = (actions: unknown, lowerPriority = false): QueueMarks => ({
  lowerPriority,
  actions: actions as RequestActionSet,
  queueId: createId(),
})

export const pushItem = <Name extends ApiCallName, Args extends ArgsOf<Name>>(
  callName: Name,
  args: NoInfer<Args>,
  actions: RequestActionSet<Args, DataOf<Name>>,
  lowerPriority?: boolean,
): Action<QueueItem> => ({
  type: PUSH_ITEM,
  payload: {
    callName,
    args: {
      ...(args as object),
      ...marks(actions, lowerPriority),
      isSignatureCoordinate: callName === 'sendStopSignatureGeolocation',
    },
  },
})

export const pushPluginItem = <Service extends PhoneService, Name extends PhoneFunction<Service>, Args>(
  pluginName: Service,
  functionName: Name,
  args: PhoneCallArgs<Service, Name> & NoInfer<Args>,
  actions: RequestActionSet<Args, PhoneCallData<Service, Name>>,
): Action<PluginQueueItem> => ({
  type: PUSH_ITEM,
  payload: {
    pluginCall: true,
    pluginName,
    functionName,
    args: { ...(args as object), ...marks(actions) },
  },
})

/** Several items at once, in order: what `pushItem` made. */
export const PUSHED_MULTIPLE_ITEMS = 'queue/PUSHED_MULTIPLE_ITEMS' as ActionType<
  readonly Action<AnyQueueItem>[]
>
export const pushMultipleItems = action(PUSHED_MULTIPLE_ITEMS)

/** Items that don't belong to a server yet belong to this one. */
export const ADDRESS_ITEMS = 'queue/ADDRESS_ITEMS' as ActionType<string>
export const addressItems = action(ADDRESS_ITEMS)

export const PROCESS_QUEUE = {
  REQUESTED: 'queue/PROCESS_QUEUE_REQUESTED' as ActionType,
  STARTED: 'queue/PROCESS_QUEUE_STARTED' as ActionType,
  SUCCEEDED: 'queue/PROCESS_QUEUE_SUCCEEDED' as ActionType,
  FAILED: 'queue/PROCESS_QUEUE_FAILED' as ActionType,
}
export const processQueue = action(PROCESS_QUEUE.REQUESTED)
export const processQueueHasStarted = action(PROCESS_QUEUE.STARTED)
export const fulfillQueue = action(PROCESS_QUEUE.SUCCEEDED)
export const failQueue = action(PROCESS_QUEUE.FAILED)

export const GET_COORDINATES_QUEUE_SIZE = createRequestActionSet<readonly [], number>(
  'queue',
  'GET_COORDINATES_QUEUE_SIZE',
)

type Submitted = AnyQueueItem['args']
export const SUBMIT_QUEUE_ITEM = createRequestActionSet<Submitted, unknown>('queue', 'SUBMIT_QUEUE_ITEM')
export const SUBMIT_LOWER_PRIORITY_QUEUE_ITEM = createRequestActionSet<Submitted, unknown>(
  'queue',
  'SUBMIT_LOWER_PRIORITY_QUEUE_ITEM',
)
export const SUBMIT_SIGNATURE_COORDINATES_QUEUE_ITEM = createRequestActionSet<Submitted, unknown>(
  'queue',
  'SUBMIT_SIGNATURE_COORDINATES_QUEUE_ITEM',
)
