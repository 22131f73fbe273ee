import type { Action } from '../../store/action'
import { fork, join, next, send } from '../../store/effects'
import type { ApiCall } from './actions'

/** Sends a call and waits for its answer: a late one to what was asked before must not pass for it. */
export function* askServer(request: Action<ApiCall>) {
  const waiting = yield* fork(nextAnswerTo, request.payload)
  yield* send(request)
  return yield* join(waiting)
}

function* nextAnswerTo({ args, actions }: ApiCall) {
  const asked = Object.entries(args)
  while (true) {
    const answer = yield* next(actions.SUCCEEDED, actions.FAILED)
    const answered = answer.payload.args as Readonly<Record<string, unknown>>
    if (asked.every(([name, value]) => answered[name] === value)) return answer
  }
}
