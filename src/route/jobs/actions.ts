import type { Action, ActionType } from '../../store/action'
import type { RequestActionSet } from '../../store/requestActionSet'
import type { ActionJobs } from './jobs'

export interface WorkerCall {
  readonly callName: keyof ActionJobs & string
  readonly args: unknown
  readonly actions?: RequestActionSet
}

export const WORKER_CALL_REQUESTED = 'worker/WORKER_CALL_REQUESTED' as ActionType<WorkerCall>

/** Has another thread compute something heavy, so that the screen stays quick. The answer comes on the action set. */
export const requestWorkerCall = <
  Name extends keyof ActionJobs & string,
  Args extends Parameters<ActionJobs[Name]>[0],
>(
  callName: Name,
  args: NoInfer<Args>,
  actions?: RequestActionSet<Args, ReturnType<ActionJobs[Name]>>,
): Action<WorkerCall> => ({
  type: WORKER_CALL_REQUESTED,
  payload: { callName, args, actions: actions as RequestActionSet | undefined },
})
