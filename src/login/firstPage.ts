import { requestApiCall } from '../calls/connectivity/actions'
import {
  getUserConfiguration,
  shouldGoToHosTypeSelectionPage,
  shouldNotifyNoHosTypeError,
} from '../configuration/selectors'
import {
  getActiveRouteId,
  getNeededAssignment,
  isFetchingRouteDetails,
  isRouteLeftOver,
} from '../route/selectors'
import { submitRouteSelection } from '../routeView/actions'
import { getRouteViews } from '../routeView/selectors'
import { isUpdatePending } from '../session/mobileDevice/selectors'
import { LOGOUT } from '../session/security/actions'
import { hasValidSession } from '../session/security/selectors'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import { popNavigation, showPage, showPages } from '../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../ui/notification/actions'
import { type PageName, SETTINGS_AND_LOGIN_NAVIGATIONS } from '../ui/pages'
import { getNavigationStackComponents, isOnPage } from '../ui/selectors'
import { resumeRoute } from './actions'
import { offerUpdate } from './mobileDevice'

type Row = readonly [applies: (state: RootState) => boolean, step: Sendable]

/** The login page with which a day begins, and not one that opened over the work. */
export const isOnFirstLoginPage = (state: RootState) =>
  getNavigationStackComponents(state).join() === SETTINGS_AND_LOGIN_NAVIGATIONS.join()

/** Ends a session that can't go on, and leaves the driver on the page. */
export const logOutInPlace = () =>
  requestApiCall('logout', { keepNavigation: true, ignoreLoadingFeedback: true }, LOGOUT)

/** Nobody may stay on a page of the work without being logged in. */
const backToLogin = [showPages(SETTINGS_AND_LOGIN_NAVIGATIONS), logOutInPlace]

const hasNoConfiguration = (state: RootState) => Object.keys(getUserConfiguration(state)).length === 0
/** The driver can't work by what the phone knows of the settings. */
export const lacksSettings = (state: RootState) =>
  hasNoConfiguration(state) || shouldNotifyNoHosTypeError(state)

/** What comes before any work. */
const obstacles: readonly Row[] = [
  [isUpdatePending, [offerUpdate, backToLogin]],
  [hasNoConfiguration, [notice('Configuration.isEmpty', NOTIFICATION_TYPE_ERROR), backToLogin]],
  [shouldNotifyNoHosTypeError, [notice('hos.type.noHosType', NOTIFICATION_TYPE_ERROR), backToLogin]],
  [shouldGoToHosTypeSelectionPage, showPage('HosTypeSelectionPage')],
]

const isRouteLoaded = (state: RootState) => getActiveRouteId(state) !== undefined
/** Offline a route that was only found can't be loaded, and one that is on the phone is all there is. */
const mustChooseRoute = (state: RootState) =>
  hasValidSession(state)
    ? Object.keys(getRouteViews(state)).length === 0 || Boolean(getNeededAssignment(state))
    : !isRouteLoaded(state)
const isBeingLoaded = (state: RootState) =>
  hasValidSession(state) && (!isRouteLoaded(state) || isRouteLeftOver(state))

/** The load may have failed behind the page. Of several routes the driver chooses on the one below. */
const loadAgainIfFailed: Sendable = ({ state }) =>
  isOnFirstLoginPage(state) && !isRouteLoaded(state) && !isFetchingRouteDetails(state)
    ? submitRouteSelection()
    : []

const firstRow = (rows: readonly Row[], state: RootState): Sendable =>
  rows.find(([applies]) => applies(state))?.[1] ?? []

/** From the login page to where the day begins, or goes on. */
export const openFirstPage = ({ state }: Now): Sendable =>
  firstRow(
    [
      ...obstacles,
      [mustChooseRoute, showPages([...SETTINGS_AND_LOGIN_NAVIGATIONS, 'RouteLoadPage'])],
      // It opens its pages itself.
      [isBeingLoaded, isOnPage(state, 'HosTypeSelectionPage') ? [popNavigation(), loadAgainIfFailed] : []],
      [() => true, resumeRoute()],
    ],
    state,
  )

const withoutLast = (pages: readonly PageName[], unwanted: readonly PageName[]) =>
  pages.slice(0, Math.max(1, pages.findLastIndex(page => !unwanted.includes(page)) + 1))

/** After a login in the middle of the work: the page below is there again. */
export function leaveLoginPages({ state }: Now): Sendable {
  const open = getNavigationStackComponents(state)
  const pages = withoutLast(open, ['ChangePasswordPage', 'HosTypeSelectionPage'])
  const left = pages.at(-1) === 'LoginPage' ? withoutLast(pages, SETTINGS_AND_LOGIN_NAVIGATIONS) : pages
  return open.slice(left.length).map(() => popNavigation())
}

export const returnToWork = ({ state }: Now): Sendable =>
  firstRow([...obstacles, [() => true, leaveLoginPages]], state)
