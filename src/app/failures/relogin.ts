import { type ErrorHandler, fail, isAnsweredOn, sendAgain } from '../../calls/connectivity/failedCall'
import { askForPassword, logInSilently, readCredentials } from '../../login/silentLogin'
import { isAuthenticationError } from '../../server/apiError'
import { HELPER_LOGIN, LOGIN, LOGOUT, loseSession } from '../../session/security/actions'
import { getLoginTime, hasValidSession, isAuthenticating } from '../../session/security/selectors'
import { read, send } from '../../store/effects'
import { NO_SIDEMENU_PAGES, type PageName } from '../../ui/pages'
import { getCurrentNavigation } from '../../ui/selectors'

/** The login itself, and what the driver may be typing there: the login page must not cover them. */
const PAGES_BESIDE_WORK: readonly PageName[] = [
  ...NO_SIDEMENU_PAGES,
  'ChangePasswordPage',
  'ForgotPasswordPage',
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

    // Calls that meet the same at once share one login.
    if (!(yield* read(isAuthenticating))) yield* send(loseSession(failed.server, failed.error))
    const { component } = yield* read(getCurrentNavigation)
    if (!(yield* readCredentials()) && !PAGES_BESIDE_WORK.includes(component)) yield* send(askForPassword)
    yield* (yield* logInSilently()) ? sendAgain(failed, {}, { isAfterRelogin: true }) : fail(failed)
  },
}
