import { SETTINGS_AND_LOGIN_NAVIGATIONS } from '../../app/pages'
import { services } from '../../app/services'
import { pushNavigation } from '../../app/ui/actions'
import { getCurrentNavigation } from '../../app/ui/selectors'
import { VIBRATE, VIBRATION } from '../../platform/phone/calls'
import { requestPluginCall, VIBRATE_DEVICE } from '../../plugins/phone/actions'
import { HELPER_LOGIN, LOGIN, loseSession } from '../../session/security/actions'
import { getUsername, hasValidSession } from '../../session/security/selectors'
import { is } from '../../store/action'
import { ask, call, read, send } from '../../store/effects'
import { type ApiError, isAuthenticationError } from '../apiError'
import { requestApiCall } from '../connectivity/actions'
import { type ErrorHandler, fail, isAnsweredOn, sendAgain } from './failedCall'

/** A session that was lost is opened again with the password of the last login, without a word. */
export const reloginHandler: ErrorHandler = {
  applies: ({ error, askedServer, server }) => isAuthenticationError(error) && askedServer === server,
  *handle(failed) {
    if (isAnsweredOn(failed, LOGIN, HELPER_LOGIN)) return yield* fail(failed)

    const { credentials } = yield* services()
    const username = yield* read(getUsername)
    const password = yield* call(credentials.get)
    yield* send(loseSession(failed.server, failed.error))
    const page = (yield* read(getCurrentNavigation))?.component
    if (!username || !password || SETTINGS_AND_LOGIN_NAVIGATIONS.some(name => name === page)) {
      return yield* fail(failed)
    }

    const login = requestApiCall(
      'login',
      { username, password, ignoreCallsAfterLogin: true, ignoreLoadingFeedback: true },
      LOGIN,
    )
    const answer = yield* ask(login, LOGIN.SUCCEEDED, LOGIN.FAILED)
    if (is(answer, LOGIN.SUCCEEDED)) {
      // The queue sends its items again by itself.
      yield* failed.args.isQueueAction ? fail(failed) : sendAgain(failed)
      return
    }
    // Without a network nobody has refused the driver.
    if (is(answer, LOGIN.FAILED) && (answer.payload.error as ApiError).connectivityError) {
      yield* fail(failed)
      return
    }
    const deauthentication = (yield* read(hasValidSession)) ? { deauthenticationError: true as const } : {}
    yield* send([
      pushNavigation('LoginPage'),
      requestPluginCall(VIBRATION, VIBRATE, { timer: [800] }, VIBRATE_DEVICE),
    ])
    yield* fail({ ...failed, error: { ...failed.error, ...deauthentication } })
  },
}
