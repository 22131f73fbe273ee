import { getLoadingTextResource, hasPendingRequests, isConnected } from '../calls/connectivity/selectors'
import { isSessionStarting } from '../session/security/selectors'
import type { RootState } from '../store/state'
import { PAGES_WITH_FORMS } from '../ui/pages'
import { isOnPage } from '../ui/selectors'

/** They wait while the driver logs in or answers a survey. */
export const canShowDialogs = (state: RootState) => !isOnPage(state, 'LoginPage', 'SurveyPage')

export const shouldShowTopbarGreen = (state: RootState) =>
  isOnPage(state, 'SettingsPage') || isConnected(state)

export const shouldShowLoadingTextOnPage = (state: RootState) =>
  isOnPage(state, ...PAGES_WITH_FORMS) &&
  (hasPendingRequests(state) || isSessionStarting(state)) &&
  Boolean(getLoadingTextResource(state))
