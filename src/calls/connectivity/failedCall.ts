import type { ApiError } from '../../server/apiError'
import { send } from '../../store/effects'
import type { RequestActionSet } from '../../store/requestActionSet'
import type { RootState } from '../../store/state'
import type { Flow } from '../../store/steps'
import { services } from '../services'
import { type ApiCall, failApiCall, fulfillApiCall, requestApiCall } from './actions'

export interface FailedCall extends ApiCall {
  readonly error: ApiError
  /** The session in which the call was sent, by the time of its login. */
  readonly session: number
  /** The address to which calls go now; it may have changed since the call was sent. */
  readonly server: string
  /** Another server was asked. */
  readonly isElsewhere: boolean
  /** The driver has already been told that the server can't be reached. */
  readonly isKnownUnreachable: boolean
}

/** What the app does about some failures. The first handler that applies decides. */
export interface ErrorHandler {
  applies(failed: FailedCall, state: RootState): boolean
  handle(failed: FailedCall): Flow<void>
}

/** Sets are compared by their texts: those of queued writes come from storage. */
export const isAnsweredOn = ({ actions }: ApiCall, ...sets: readonly { FAILED: string }[]): boolean =>
  sets.some(set => set.FAILED === actions.FAILED)

/** The set of the one who queued a write: the call itself is answered on the queue's. */
const ownSetOf = ({ args, actions }: ApiCall): RequestActionSet =>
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
  failed: FailedCall,
  changes: object = {},
  marks: Pick<ApiCall, 'isAfterRelogin' | 'isSessionChecked' | 'isLastTry'> = {},
): Flow<void> {
  const { callName, args, actions, error, timeoutMS, isAfterRelogin, isSessionChecked, isLastTry } = failed
  yield* send({ type: actions.CANCELLED, payload: { args, error } })
  const changed = { ...(args as object), ...changes }
  const { type, payload } = requestApiCall(callName, changed as never, actions as never, timeoutMS)
  yield* send({ type, payload: { ...payload, isAfterRelogin, isSessionChecked, isLastTry, ...marks } })
}

export function* report(failed: FailedCall): Flow<void> {
  const { reports } = yield* services()
  reports.reportError({ error: new Error(`[${failed.error.status}] ${ownSetOf(failed).FAILED}`) })
}
