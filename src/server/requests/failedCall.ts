import type { RootState } from '../../app/modules'
import { services } from '../../app/services'
import { send } from '../../store/effects'
import type { RequestActionSet } from '../../store/requestActionSet'
import type { Flow } from '../../store/watch'
import type { ApiError } from '../apiError'
import { type ApiCall, failApiCall, fulfillApiCall, requestApiCall } from '../connectivity/actions'

export interface FailedCall extends ApiCall {
  readonly error: ApiError
  /** The address that was asked, and the one that calls go to by now. */
  readonly askedServer: string
  readonly server: string
  /** The driver has already been told that the server can't be reached. */
  readonly isKnownUnreachable: boolean
}

/** What the app does about some failures. The first handler that applies decides. */
export interface ErrorHandler {
  applies(failed: FailedCall, state: RootState): boolean
  handle(failed: FailedCall): Flow<void>
}

// biome-ignore lint/suspicious/noExplicitAny: any set will do
type AnySet = RequestActionSet<any, any>

/** Sets are compared by their texts: those of queued writes come from storage. */
export const isAnsweredOn = ({ actions }: ApiCall, ...sets: readonly Pick<AnySet, 'FAILED'>[]): boolean =>
  sets.some(set => set.FAILED === actions.FAILED)

/** The set of the one who queued a write: the call itself is answered on the queue's. */
export const ownSetOf = ({ args, actions }: ApiCall): RequestActionSet =>
  (args as { actions?: RequestActionSet }).actions ?? actions

export function* fail({ actions, args, error }: FailedCall): Flow<void> {
  yield* send(failApiCall(actions.FAILED, args, error))
}

/** For the caller it counts as done. */
export function* succeed({ actions, args }: FailedCall, data: unknown = {}): Flow<void> {
  yield* send(fulfillApiCall(actions.SUCCEEDED, args, data))
}

/** A queued write leaves the queue without having been done. That leaves a trace. */
export function* drop(failed: FailedCall): Flow<void> {
  yield* report(failed)
  yield* send({ type: failed.actions.DEQUEUED, payload: { args: failed.args, data: failed.error } })
}

/** Tells the caller to wait for another answer, and sends the call again. */
export function* sendAgain(
  { callName, args, actions, error, timeoutMS }: FailedCall,
  changes: object = {},
): Flow<void> {
  yield* send({ type: actions.CANCELLED, payload: { args, error } })
  yield* send(
    requestApiCall(callName, { ...(args as object), ...changes } as never, actions as never, timeoutMS),
  )
}

export function* report(failed: FailedCall): Flow<void> {
  const { reports } = yield* services()
  reports.reportError({ error: new Error(`[${failed.error.status}] ${ownSetOf(failed).FAILED}`) })
}
