import { askServer } from '../../calls/connectivity/askServer'
import { services } from '../../calls/services'
import { LOGIN } from '../../session/security/actions'
import { SETTINGS_SET } from '../../session/settings/actions'
import { type Action, is } from '../../store/action'
import { all, call, send } from '../../store/effects'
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
  const answer = yield* askServer(request)
  if (is(answer, request.payload.actions.SUCCEEDED) && successEvaluator(answer.payload.data)) {
    return yield* send(afterSuccessAsyncValidation, formAsyncValidationSucceeded())
  }
  const isOffline = is(answer, request.payload.actions.FAILED) && 'connectivityError' in answer.payload.error
  form.setError(field, isOffline ? errorOffline : error)
  yield* send(formAsyncValidationFailed())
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
