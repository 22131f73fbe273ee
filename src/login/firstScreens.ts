import { requestApiCall } from '../calls/connectivity/actions'
import { serverSelector } from '../calls/connectivity/selectors'
import { FETCH_I18N_DATA } from '../i18n/actions'
import { isFetching } from '../i18n/selectors'
import {
  CHANGE_PASSWORD,
  FETCH_PASSWORD_HINTS,
  FORGOT_PASSWORD,
  LOGIN,
  LOGOUT,
} from '../session/security/actions'
import { isLoggedIn } from '../session/security/selectors'
import { SETTINGS_SET } from '../session/settings/actions'
import { hasServerChanged } from '../session/settings/selectors'
import { type Action, is } from '../store/action'
import { next, race, read, wait } from '../store/effects'
import type { Sendable } from '../store/sendable'
import type { RootState } from '../store/state'
import { every, latest, type Routine } from '../store/watch'
import {
  FINISH_ONBOARD_PAGE,
  goBackToNavigation,
  popNavigation,
  pushNavigation,
  resetNavigation,
  showPage,
} from '../ui/actions'
import { SETTINGS_AND_LOGIN_NAVIGATIONS } from '../ui/pages'
import {
  getCurrentNavigation,
  getNavigationStackComponents,
  isFirstTime,
  isLoginBelow,
  isOnPage,
} from '../ui/selectors'
import * as qrcode from './qrcode/selectors'

/** A driver with a set-up code wants to be brought to the route. */
const mustShowTour = (state: RootState) => isFirstTime(state) && !qrcode.isLoading(state)

/** Where the settings page leads, and the tour that follows it the first time. */
function pageAfterSettings(state: RootState): Sendable {
  const pages = getNavigationStackComponents(state)
  const isOnTour = isOnPage(state, 'OnBoardingPage')
  if (mustShowTour(state)) return isOnTour ? [] : pushNavigation('OnBoardingPage')
  if (!isOnTour && !isOnPage(state, 'SettingsPage')) return []

  const pageBelow = pages.at(isOnTour ? -3 : -2)
  if (!pageBelow) return resetNavigation(SETTINGS_AND_LOGIN_NAVIGATIONS)
  if (!isLoggedIn(state)) return pushNavigation('LoginPage')
  return isOnTour ? goBackToNavigation(pageBelow) : popNavigation()
}

/** The tour should begin in the company's own words. On a slow network they come when it's open. */
const LONGEST_WAIT_FOR_TEXTS_MS = 2000

/** What was so when the driver tapped counts, however long the texts of the language take. */
function* leaveSettings(event: Action) {
  const before = yield* read((state: RootState) => state)
  if (is(event, SETTINGS_SET) && isFetching(before)) {
    yield* race([next(FETCH_I18N_DATA.SUCCEEDED, FETCH_I18N_DATA.FAILED), wait(LONGEST_WAIT_FOR_TEXTS_MS)])
  }
  if (hasServerChanged(before) && isLoggedIn(before) && !mustShowTour(before)) {
    // The session is still the old server's.
    return requestApiCall('logout', { server: serverSelector(before) }, LOGOUT)
  }
  const isStillThere = (yield* read(getCurrentNavigation)) === getCurrentNavigation(before)
  return isStillThere ? pageAfterSettings(before) : undefined
}

export const firstScreensRoutine = [
  every([SETTINGS_SET, FINISH_ONBOARD_PAGE], leaveSettings),
  latest(FETCH_PASSWORD_HINTS.SUCCEEDED, () => showPage('ChangePasswordPage')),
  latest(FORGOT_PASSWORD.SUCCEEDED, () => showPage('ForgotPasswordPage')),
  latest(CHANGE_PASSWORD.SUCCEEDED, ({ payload: { args } }) => ({ state }) => {
    if (!isOnPage(state, 'ChangePasswordPage')) return
    if (!isLoginBelow(state)) return popNavigation()
    const { username, newPassword: password } = args
    return requestApiCall('login', { username, password, ignoreCallsAfterLogin: isLoggedIn(state) }, LOGIN)
  }),
] satisfies Routine
