import { services } from '../../calls/services'
import type { Action } from '../../store/action'
import { call, send } from '../../store/effects'
import { every, type Routine } from '../../store/watch'
import { WORKER_CALL_REQUESTED, type WorkerCall } from './actions'

function* runWorkerCall({ payload: { callName, args, actions } }: Action<WorkerCall>) {
  const { runActionJob } = yield* services()
  if (actions) yield* send({ type: actions.REQUESTED, payload: { args } })
  const sent: Action[] = []
  try {
    const data = yield* call(runActionJob, callName, args as never, (action: Action) => sent.push(action))
    yield* send(...sent)
    if (actions) yield* send({ type: actions.SUCCEEDED, payload: { args, data } })
  } catch (error) {
    const { reports } = yield* services()
    reports.reportError({ error, callName })
    if (actions) yield* send({ type: actions.FAILED, payload: { args, error: { message: String(error) } } })
  }
}

export const workerRoutine = [every(WORKER_CALL_REQUESTED, runWorkerCall)] satisfies Routine
