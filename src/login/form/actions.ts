import type { ApiCall } from '../../calls/connectivity/actions'
import type { FormHandle } from '../../kit/useFormHandle'
import { type Action, type ActionType, action } from '../../store/action'
import type { Sendable } from '../../store/sendable'

/** What a field can be marked with: the form has a text for each. */
export type FieldError = 'required' | 'url' | 'serverNotFound' | 'equipmentNotFound' | 'unreachable'

/** A field whose value only the server can check. */
export interface AsyncFieldValidation {
  readonly form: FormHandle
  readonly field: string
  /** With it the field is marked when the answer is missing or no good. */
  readonly error: FieldError
  /** Marks it instead when there was no server to ask. */
  readonly errorOffline?: FieldError
  /** What `requestApiCall` made. */
  readonly request: Action<ApiCall>
  /** Without it every answer is good. */
  readonly successEvaluator?: (data: unknown) => boolean
  /** What the form is submitted for. */
  readonly afterSuccessAsyncValidation: Sendable
}

export const FORM_ASYNC_VALIDATION = {
  REQUESTED: 'form/FORM_ASYNC_VALIDATION_REQUESTED' as ActionType<readonly AsyncFieldValidation[]>,
  SUCCEEDED: 'form/FORM_ASYNC_VALIDATION_SUCCEEDED' as ActionType,
  FAILED: 'form/FORM_ASYNC_VALIDATION_FAILED' as ActionType,
}
/** Each field ends with a SUCCEEDED or a FAILED of its own. */
export const formAsyncValidation = action(FORM_ASYNC_VALIDATION.REQUESTED)
export const formAsyncValidationSucceeded = action(FORM_ASYNC_VALIDATION.SUCCEEDED)
export const formAsyncValidationFailed = action(FORM_ASYNC_VALIDATION.FAILED)
