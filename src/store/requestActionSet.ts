import type { ActionType } from './action'

/** What an asynchronous operation went wrong with; the server's and the phone's failures refine it. */
export interface Failure {
  readonly message?: string
  readonly status?: number
}

/**
 * The action types of one asynchronous operation. They're plain texts, stored with queued writes and compared
 * by value: a set made again after a restart is the same set.
 */
export interface RequestActionSet<Args = unknown, Data = unknown> {
  readonly REQUESTED: ActionType<{ readonly args: Args }>
  readonly SUCCEEDED: ActionType<{ readonly args: Args; readonly data: Data }>
  readonly FAILED: ActionType<{ readonly args: Args; readonly error: Failure }>
  readonly CANCELLED: ActionType<{ readonly args: Args; readonly error?: Failure }>
  /** The write is kept in the request queue: the app already goes on as if it had been sent. */
  readonly QUEUED: ActionType<{ readonly args: Args }>
  /** The write left the queue without having succeeded. */
  readonly DEQUEUED: ActionType<{ readonly args: Args; readonly data?: unknown }>
}

export function createRequestActionSet<Args = undefined, Data = undefined>(
  prefix: string,
  name: string,
): RequestActionSet<Args, Data> {
  const type = (member: string) => `${prefix}/${name}_${member}`
  return {
    REQUESTED: type('REQUESTED'),
    SUCCEEDED: type('SUCCEEDED'),
    FAILED: type('FAILED'),
    CANCELLED: type('CANCELLED'),
    QUEUED: type('QUEUED'),
    DEQUEUED: type('DEQUEUED'),
  }
}
