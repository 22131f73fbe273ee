import { services } from '../../calls/services'
import { LOGIN } from '../../session/security/actions'
import { SETTINGS_SET } from '../../session/settings/actions'
import { type Action, is } from '../../store/action'
import { all, call, fork, join, next, send } from '../../store/effects'
import { every, type Routine } from '../../store/watch'
import { ROUTE_LOAD_SUBMITTED } from '../../ui/actions'
import {
  type AsyncFieldValidation,
  FORM_ASYNC_VALIDATION,
  formAsyncValidationFailed,
  formAsyncValidationSucceeded,
} from './actions'

function* checkField(check: AsyncFieldValidation) {
  const { form, field, error, errorOffline = error, request, afterSuccessAsyncValidation } = check
  const { successEvaluator = () => true } = check
  const waiting = yield* fork(nextAnswerTo, request.payload)
  yield* send(request)
  const answer = yield* join(waiting)
  if (is(answer, request.payload.actions.SUCCEEDED) && successEvaluator(answer.payload.data)) {
    return yield* send(afterSuccessAsyncValidation, formAsyncValidationSucceeded())
  }
  const isOffline = is(answer, request.payload.actions.FAILED) && 'connectivityError' in answer.payload.error
  form.setError(field, isOffline ? errorOffline : error)
  yield* send(formAsyncValidationFailed())
}

/** A late answer for what was typed before must not pass for the answer to this. */
function* nextAnswerTo({ args, actions }: AsyncFieldValidation['request']['payload']) {
  const asked = Object.entries(args)
  while (true) {
    const answer = yield* next(actions.SUCCEEDED, actions.FAILED)
    const answered = answer.payload.args as Readonly<Record<string, unknown>>
    if (asked.every(([name, value]) => answered[name] === value)) return answer
  }
}

export const formRoutine = [
  every(FORM_ASYNC_VALIDATION.REQUESTED, function* ({ payload }) {
    yield* all(payload.map(check => call(checkField, check)))
  }),
] satisfies Routine

/** These leave a form. */
export const keyboardRoutine = [
  every([LOGIN.SUCCEEDED, ROUTE_LOAD_SUBMITTED, SETTINGS_SET], function* (_: Action) {
    const { phone } = yield* services()
    phone.hideKeyboard()
  }),
] satisfies Routine
