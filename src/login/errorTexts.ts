import { getDriverError } from '../driver/selectors'
import type { TextKey } from '../i18n/messages'
import { getMessages } from '../i18n/selectors'
import { type ApiError, isPermissionError, isPreconditionFailed, isUndecided } from '../server/apiError'
import {
  getAuthenticationError,
  getPreconditionFailed,
  hasSessionExpired,
  hasValidSession,
  isLoggedIn,
} from '../session/security/selectors'
import type { RootState } from '../store/state'

/** What the server says when a password was right, but is too old. */
export const EXPIRED_PASSWORD = 'CredentialsExpiredException'

// Each gives the key of the text below a form, or nothing when nothing is wrong.

/** The server says why with a key of its own, which the app may have no text for. */
const known = (state: RootState, key = ''): TextKey | undefined =>
  Object.hasOwn(getMessages(state), key) ? (key as TextKey) : undefined

type Row = readonly [applies: unknown, text: TextKey | undefined]
const firstText = (rows: readonly Row[]) => rows.find(([applies]) => applies)?.[1]

/** For the page on which the driver chooses a new password. */
export function getPasswordErrorText(state: RootState): TextKey | undefined {
  const refusal = getAuthenticationError(state)
  const error: ApiError = (refusal !== true && refusal) || {}
  const change = getPreconditionFailed(state)
  const changeText = known(state, change?.data?.errorMessage?.message)
  const refusalText = known(state, error.data?.resourceKey)
  return firstText([
    [!refusal && changeText, changeText],
    // Of other failures a notice tells.
    [!refusal, isPreconditionFailed(change) ? 'error.id.unknown' : undefined],
    [hasSessionExpired(state) || error.data?.error === EXPIRED_PASSWORD, 'loader.session.expired'],
    [isPermissionError(error), 'loader.permissions.error'],
    [refusalText, refusalText],
    // The password may well be right.
    [isUndecided(error), 'loader.server.unreachable'],
    [true, 'loader.login.error'],
  ])
}

export function getLoginErrorText(state: RootState): TextKey | undefined {
  const refusal = getPasswordErrorText(state)
  if (refusal) return refusal
  const driverError = getDriverError(state)
  if (driverError?.notDriver) return 'Driver.userIsNotDriver'
  if (isPermissionError(driverError)) return 'loader.permissions.error'
  // Who is at work, and comes here without having failed, is asked for the password all the same.
  return isLoggedIn(state) && !hasValidSession(state) ? 'loader.session.expired' : undefined
}
