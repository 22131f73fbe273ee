import { requestApiCall } from '../../calls/connectivity/actions'
import { createPlainActions } from '../../fragments/plainActions'
import { createCallSet } from '../../server/callSet'
import type { Ending, PlannedEnding } from '../endings'
import type { Id } from '../records'
import { CHECK_PAUSED_REQUESTS } from './route'

// Visits that aren't to end with a delivery, and asking a manager to allow it.

const define = createPlainActions('stop')

/** The driver has said why. */
export const [PLANNED_ENDINGS, planEndings] = define(
  'PLANNED_ENDINGS',
  (endings: readonly PlannedEnding[]) => endings,
)
/** They were carried out, or come to nothing. */
export const [REMOVED_ENDINGS, removeEndings] = define(
  'REMOVED_ENDINGS',
  (endings: readonly Pick<Ending, 'id'>[]) => endings.map(({ id }) => id),
)
/** No manager has allowed any of them: the stops stay open. */
export const [ENDINGS_REFUSED, giveUpEndings] = define('ENDINGS_REFUSED')

export const REQUEST_APPROVAL = createCallSet<'requestForApproval', { readonly endingId: string }>(
  'stop',
  'REQUEST_APPROVAL',
)
/** Whether a manager has answered. */
export const checkApproval = (requestId: Id) =>
  requestApiCall('fetchForPausedRequests', { requestId, ignoreLoadingFeedback: true }, CHECK_PAUSED_REQUESTS)
/** The code with which a manager approves without the server. */
export const [UPDATE_TOKEN_VALIDATION, updateTokenValidation] = define(
  'UPDATE_TOKEN_VALIDATION',
  (token: string) => ({ token }),
)
/** The driver has typed it to its end. */
export const [TOKEN_SUBMITTED, submitToken] = define('TOKEN_SUBMITTED')
export const [CONFIRM_VALID_TOKEN, confirmValidToken] = define('CONFIRM_VALID_TOKEN', (token: string) => ({
  token,
}))
