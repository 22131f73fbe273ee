import { failApiCall, NETWORK_ON, requestApiCall, SERVER_ON } from '../calls/connectivity/actions'
import { isConnected } from '../calls/connectivity/selectors'
import { hosTypesSelectionActions } from '../configuration/actions'
import * as driver from '../driver/selectors'
import { LOAD } from '../persistence/actions'
import { type ApiError, isAuthenticationError } from '../server/apiError'
import { FETCH_PASSWORD_HINTS, LOGIN, LOGIN_OFFLINE, LOGOUT, loginOffline } from '../session/security/actions'
import { getSha256Password, hasValidSession, isLoggedIn } from '../session/security/selectors'
import { type ActionOf, is } from '../store/action'
import { call, read, send } from '../store/effects'
import { latest, leading, type Routine } from '../store/watch'
import { EXPIRED_PASSWORD } from './errorTexts'
import { isOnFirstLoginPage, openFirstPage, returnToWork } from './firstPage'
import { digestOf, putPassword } from './password'
import { logInSilently, readCredentials } from './silentLogin'
import { startSession } from './startSession'

type Refused = ActionOf<typeof LOGIN.FAILED>

/** The driver must choose a new password: the rules for it open the page. */
function askForNewPassword({ payload: { args, error } }: Refused) {
  if ((error as ApiError).data?.error !== EXPIRED_PASSWORD) return
  return requestApiCall('fetchPasswordHints', { username: args.username }, FETCH_PASSWORD_HINTS)
}

/** Without the server the phone decides: it knows the last driver. */
function* tryOffline({ payload: { args, error } }: Refused) {
  // A silent one is for a driver who is at work already, or has logged out since.
  if (args.ignoreLoadingFeedback) return
  // The server's own no holds, also when it has just come back.
  if (isAuthenticationError(error as ApiError) || (yield* read(isConnected))) return
  if (args.username !== (yield* read(driver.getDriverUsername))) return
  const digest = yield* read(getSha256Password)
  if (!digest) return
  // Who has mistyped would wait for a network in vain.
  if ((yield* call(digestOf, args.password)) !== digest) {
    return failApiCall(LOGIN.FAILED, args, { status: 403 })
  }
  // The logout had it removed. Once the server is back nobody has to type it again.
  yield* putPassword(args.password)
  const next = (yield* read(isOnFirstLoginPage)) ? openFirstPage : returnToWork
  yield* send(loginOffline(args.username), next)
}

/** After a login without the server there is no session yet, and some things wait for one. */
function* openSession() {
  if (!(yield* read(isLoggedIn)) || (yield* read(hasValidSession)) || !(yield* read(isConnected))) return
  if (yield* readCredentials()) yield* logInSilently()
}

export const loginRoutine = [
  latest(LOGIN.FAILED, askForNewPassword),
  latest(LOGIN.FAILED, tryOffline),
  latest([LOGIN.SUCCEEDED, LOGOUT.REQUESTED], event =>
    is(event, LOGIN.SUCCEEDED) ? startSession(event) : undefined,
  ),
  leading([LOAD, LOGIN_OFFLINE, NETWORK_ON, SERVER_ON], openSession),
  latest(hosTypesSelectionActions.FINISH_ITEM_SELECTING, () => openFirstPage),
] satisfies Routine
