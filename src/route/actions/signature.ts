import { createPlainActions } from '../../fragments/plainActions'
import { createAnswers } from '../../server/callSet'
import type { Id } from '../records'

// Who signs for the delivery, and what they think of it.

const answers = createAnswers('stop')
const define = createPlainActions('stop')

export const SEND_STOP_SIGNATURE = answers<'SEND_STOP_SIGNATURE', { readonly stopId: Id }>(
  'SEND_STOP_SIGNATURE',
)
export const SEND_CONSIGNEE = answers('SEND_CONSIGNEE')
export const SEND_REASON_TO_NOT_SIGN_STOP = answers('SEND_REASON_TO_NOT_SIGN_STOP')
export const [CHANGE_FEEDBACK_COMMENT, changeFeedbackCommentById] = define(
  'CHANGE_FEEDBACK_COMMENT',
  (comment: string, stopId: Id) => ({ comment, stopId }),
)
export const [RATE_DRIVER, rateDriver] = define('RATE_DRIVER', (rateIndex: number, stopId: Id) => ({
  rateIndex,
  stopId,
}))
export const [SET_SELECTED_CONSIGNEE, setSelectedConsignee] = define(
  'SET_SELECTED_CONSIGNEE',
  (stopId: Id, name?: string, jobTitle?: string, isNew?: boolean) => ({ stopId, name, jobTitle, isNew }),
)
export const [SET_SELECTED_CONSIGNEE_AS_OLD, setSelectedConsigneeAsOld] = define(
  'SET_SELECTED_CONSIGNEE_AS_OLD',
  (stopId: Id) => ({ stopId }),
)
export const [CLEAR_SIGNATURE, clearSignature] = define('CLEAR_SIGNATURE', (stopId: Id) => stopId)
