import { requestApiCall } from '../../calls/connectivity/actions'
import {
  drop,
  type ErrorHandler,
  fail,
  isAnsweredOn,
  report,
  sendAgain,
} from '../../calls/connectivity/failedCall'
import { requestPluginCall, VIBRATE_DEVICE } from '../../calls/phone/actions'
import { services } from '../../calls/services'
import * as driver from '../../driver/selectors'
import { VIBRATE, VIBRATION } from '../../platform/phone/calls'
import { type ApiError, isAuthenticationError } from '../../server/apiError'
import { HELPER_LOGIN, LOGIN, LOGOUT, loseSession } from '../../session/security/actions'
import {
  getLoginTime,
  getUsername,
  hasValidSession,
  isAuthenticating,
} from '../../session/security/selectors'
import { is } from '../../store/action'
import { ask, call, next, read, send } from '../../store/effects'
import { pushNavigation } from '../../ui/actions'
import { NO_SIDEMENU_PAGES, type PageName, SETTINGS_AND_LOGIN_NAVIGATIONS } from '../../ui/pages'
import { getCurrentNavigation } from '../../ui/selectors'
import { isServerWell } from './isServerWell'

/** The login itself, and what the driver may be typing there: the login page must not cover them. */
const PAGES_BESIDE_WORK: readonly PageName[] = [
  ...NO_SIDEMENU_PAGES,
  'ChangePasswordPage',
  'ForgotPasswordPage',
]

const askForPassword = [
  pushNavigation('LoginPage'),
  requestPluginCall(VIBRATION, VIBRATE, { timer: [800] }, VIBRATE_DEVICE),
]

/** A session that was lost is opened again with the password of the last login, without a word. */
export const reloginHandler: ErrorHandler = {
  applies: ({ error, isElsewhere, isAfterRelogin }) =>
    isAuthenticationError(error) && !isElsewhere && !isAfterRelogin,
  *handle(failed) {
    if (isAnsweredOn(failed, LOGIN, LOGOUT, HELPER_LOGIN)) return yield* fail(failed)
    // Another call has met the same, and there is a new session already.
    if ((yield* read(hasValidSession)) && failed.session !== (yield* read(getLoginTime))) {
      return yield* sendAgain(failed, {}, { isAfterRelogin: true })
    }

    const { credentials } = yield* services()
    // Somebody else may have tried to log in since; the password is the driver's.
    const username = (yield* read(driver.getUsername)) ?? (yield* read(getUsername))
    const password = yield* call(credentials.get)
    // Calls that meet the same at once share one login.
    const isFirst = !(yield* read(isAuthenticating))
    if (isFirst) yield* send(loseSession(failed.server, failed.error))
    const page = (yield* read(getCurrentNavigation)).component
    if (!username || !password) {
      if (!PAGES_BESIDE_WORK.includes(page)) yield* send(askForPassword)
      return yield* fail(failed)
    }
    if (SETTINGS_AND_LOGIN_NAVIGATIONS.includes(page)) return yield* fail(failed)

    const login = requestApiCall(
      'login',
      { username, password, ignoreCallsAfterLogin: true, ignoreLoadingFeedback: true },
      LOGIN,
    )
    const answer = yield* isFirst
      ? ask(login, LOGIN.SUCCEEDED, LOGIN.FAILED)
      : next(LOGIN.SUCCEEDED, LOGIN.FAILED)
    if (is(answer, LOGIN.SUCCEEDED)) return yield* sendAgain(failed, {}, { isAfterRelogin: true })
    // Without a network nobody has refused the driver.
    const isRefused = is(answer, LOGIN.FAILED) && !(answer.payload.error as ApiError).connectivityError
    if (isFirst && isRefused) {
      yield* send(askForPassword)
    }
    yield* fail(failed)
  },
}

/**
 * A queued write that is refused right after a login, as if there were none. If the session works, the write never
 * will, and must not stand in the way of those behind it.
 */
export const refusedAfterReloginHandler: ErrorHandler = {
  applies: ({ error, isAfterRelogin, args }) =>
    isAuthenticationError(error) && Boolean(isAfterRelogin && args.isQueueAction),
  *handle(failed) {
    if (yield* isServerWell()) {
      // The session may have been lost a second time, and opened again by another call.
      return yield* failed.isLastTry ? drop(failed) : sendAgain(failed, {}, { isLastTry: true })
    }
    yield* report(failed)
    yield* fail(failed)
  },
}
