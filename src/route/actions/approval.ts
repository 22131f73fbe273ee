import { createPlainActions } from '../../fragments/plainActions'
import { createCallSet } from '../../server/callSet'

// Asking a manager to allow something.

const define = createPlainActions('stop')

export const REQUEST_APPROVAL = createCallSet<'requestForApproval'>('stop', 'REQUEST_APPROVAL')
/** The code with which a manager approves without the server. */
export const [UPDATE_TOKEN_VALIDATION, updateTokenValidation] = define(
  'UPDATE_TOKEN_VALIDATION',
  (token: string) => ({ token }),
)
export const [CONFIRM_VALID_TOKEN, confirmValidToken] = define('CONFIRM_VALID_TOKEN', (token: string) => ({
  token,
}))
