import { isConnected } from '../calls/connectivity/selectors'
import { getDriverError } from '../driver/selectors'
import type { TextKey } from '../i18n/messages'
import { getMessages } from '../i18n/selectors'
import {
  getAuthenticationError,
  getPreconditionFailed,
  hasSessionExpired,
} from '../session/security/selectors'
import type { RootState } from '../store/state'

/** What the server says when a password was right, but is too old. */
export const EXPIRED_PASSWORD = 'CredentialsExpiredException'

// Each gives the key of the text below a form, or nothing when nothing is wrong.

/** The server says why with a key of its own, which the app may have no text for. */
const known = (state: RootState, key = ''): TextKey | undefined =>
  key in getMessages(state) ? (key as TextKey) : undefined

/** For the page on which the driver chooses a new password. */
export function getPasswordErrorText(state: RootState): TextKey | undefined {
  const refusal = getAuthenticationError(state)
  if (!refusal) return known(state, getPreconditionFailed(state)?.data?.errorMessage?.message)
  const { error, resourceKey } = (refusal !== true && refusal.data) || {}
  if (hasSessionExpired(state) || error === EXPIRED_PASSWORD) return 'loader.session.expired'
  if (refusal === true && !isConnected(state)) return 'loader.server.unreachable'
  return known(state, resourceKey) ?? 'loader.login.error'
}

export function getLoginErrorText(state: RootState): TextKey | undefined {
  const refusal = getPasswordErrorText(state)
  if (refusal) return refusal
  const driverError = getDriverError(state)
  if (driverError?.notDriver) return 'Driver.userIsNotDriver'
  return driverError?.permissionError ? 'loader.permissions.error' : undefined
}
