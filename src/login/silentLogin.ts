import { requestApiCall } from '../calls/connectivity/actions'
import { requestPluginCall, VIBRATE_DEVICE } from '../calls/phone/actions'
import { services } from '../calls/services'
import * as driver from '../driver/selectors'
import { VIBRATE, VIBRATION } from '../platform/phone/calls'
import { isUndecided } from '../server/apiError'
import { LOGIN } from '../session/security/actions'
import { getUsername, hasValidSession, isAuthenticating, isLoggedIn } from '../session/security/selectors'
import { is } from '../store/action'
import { ask, call, next, read, send } from '../store/effects'
import type { RootState } from '../store/state'
import type { Flow } from '../store/steps'
import { pushNavigation } from '../ui/actions'
import { SETTINGS_AND_LOGIN_NAVIGATIONS } from '../ui/pages'
import { isLoginBelow, isOnPage } from '../ui/selectors'

export const askForPassword = [
  pushNavigation('LoginPage'),
  requestPluginCall(VIBRATION, VIBRATE, { timer: [800] }, VIBRATE_DEVICE),
]

/** The driver is at it, perhaps on a page that the login page has opened. */
const isLoggingIn = (state: RootState) =>
  isOnPage(state, ...SETTINGS_AND_LOGIN_NAVIGATIONS) ||
  (isOnPage(state, 'ChangePasswordPage', 'ForgotPasswordPage') && isLoginBelow(state))

/** The driver's, as typed at the last login. */
export function* readCredentials(): Flow<{ username: string; password: string } | undefined> {
  // Somebody else may have tried to log in since; the password is the driver's.
  const username = (yield* read(driver.getDriverUsername)) ?? (yield* read(getUsername))
  const password = yield* call((yield* services()).credentials.get)
  return username && password ? { username, password } : undefined
}

/**
 * Opens a session with the password of the last login, without a word. Who needs one at the same time shares it. Tells
 * whether there is a session now.
 */
export function* logInSilently(): Flow<boolean> {
  const known = yield* readCredentials()
  const isFirst = !(yield* read(isAuthenticating))
  // The driver has just logged in, perhaps with another password than the one that was known.
  if (isFirst && (yield* read(hasValidSession))) return true
  if (!known || (yield* read(isLoggingIn))) return false

  const login = requestApiCall(
    'login',
    { ...known, ignoreCallsAfterLogin: true, ignoreLoadingFeedback: true },
    LOGIN,
  )
  const answer = yield* isFirst
    ? ask(login, LOGIN.SUCCEEDED, LOGIN.FAILED)
    : next(LOGIN.SUCCEEDED, LOGIN.FAILED)
  if (is(answer, LOGIN.SUCCEEDED)) return true
  // Without a network, or by a server that is ill, nobody has refused the driver.
  const isRefused = is(answer, LOGIN.FAILED) && !isUndecided(answer.payload.error)
  if (isFirst && isRefused && (yield* read(isLoggedIn))) yield* send(askForPassword)
  return false
}
