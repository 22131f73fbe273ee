import { requestApiCall } from '../calls/connectivity/actions'
import { askServer } from '../calls/connectivity/askServer'
import { stopGps } from '../calls/phone/actions'
import {
  FETCH_HOS_SERVICE_TYPE_LIST,
  FETCH_USER_CONFIGURATION,
  outdateConfiguration,
  resetConfigurationReducerState,
} from '../configuration/actions'
import { requestConfiguration } from '../configuration/requestConfiguration'
import { isConfigurationOutdated, shouldNotifyNoHosTypeError } from '../configuration/selectors'
import { FETCH_DRIVER, resetDriverReducerState } from '../driver/actions'
import * as driver from '../driver/selectors'
import { getUnsentSequences } from '../driver/selectors'
import { resetEquipmentReducerState } from '../equipment/actions'
import { fetchDriverStatus } from '../hours/hosEvents'
import {
  FETCH_MOBILE_DOCUMENT_TEMPLATE,
  keepRoute,
  saveLastCompletedRouteId,
  setPrePrintedNumber,
} from '../route/actions'
import { getActiveRouteId } from '../route/selectors'
import { FETCH_STARTED_ROUTE_VIEWS } from '../routeView/actions'
import { isStartedRouteUnknown } from '../routeView/selectors'
import { BIND_MODULE, FETCH_APP_VERSION, REGISTER_DEVICE } from '../session/mobileDevice/actions'
import { getMobileDeviceId, isUpdatePending } from '../session/mobileDevice/selectors'
import { type LOGIN, setSessionServer, setSessionStarting } from '../session/security/actions'
import { getAuthenticationError, getSessionServer, getUsername } from '../session/security/selectors'
import { getServer } from '../session/settings/selectors'
import { isSameServer } from '../session/settings/serverAddress'
import { type ActionOf, is } from '../store/action'
import { all, ask, fork, join, next, race, read, send } from '../store/effects'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import { FETCH_HOS_SURVEYS, resetSurveyReducerState } from '../survey/actions'
import { HOS_SURVEY_TYPES } from '../survey/constants'
import { showPages } from '../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../ui/notification/actions'
import { SETTINGS_AND_LOGIN_NAVIGATIONS } from '../ui/pages'
import { getNavigationStackComponents, isOnPage } from '../ui/selectors'
import { lacksSettings, leaveLoginPages, logOutInPlace, openFirstPage, returnToWork } from './firstPage'
import { forgetRoute } from './leftOverRoute'
import { registerPhone } from './registerPhone'

type LoggedIn = ActionOf<typeof LOGIN.SUCCEEDED>

/** From the server's yes to the first page of the day. A newer login ends it, and so does a logout. */
export function* startSession({ payload: { args } }: LoggedIn) {
  if (yield* read(isAnotherDriver)) yield* send(forgetDriver)
  if (args.ignoreCallsAfterLogin && !(yield* read(isBeforeFirstPage))) {
    // After a login without the server it doesn't know the phone yet.
    if (!(yield* read(getMobileDeviceId))) yield* fork(registerPhone)
    return [yield* resumeWork(), findRouteBeforeChoice]
  }
  yield* send(setSessionStarting(true))
  try {
    return yield* prepareDay(args.username)
  } finally {
    yield* send(setSessionStarting(false))
  }
}

/** Before the driver is sent away for want of settings, the server is asked: the phone may never have got them. */
function* resumeWork() {
  if (!(yield* read(isConfigurationOutdated)) && !(yield* read(lacksSettings))) return returnToWork
  const { hosTypes, configuration } = yield* askForConfiguration()
  const hasAnswered =
    is(hosTypes, FETCH_HOS_SERVICE_TYPE_LIST.SUCCEEDED) &&
    is(configuration, FETCH_USER_CONFIGURATION.SUCCEEDED)
  return hasAnswered ? returnToWork : leaveLoginPages
}

/** Gives back the answers that decide whether the driver can work. */
const askForConfiguration = () =>
  all({
    hosTypes: next(FETCH_HOS_SERVICE_TYPE_LIST.SUCCEEDED, FETCH_HOS_SERVICE_TYPE_LIST.FAILED),
    configuration: ask(
      requestConfiguration(),
      FETCH_USER_CONFIGURATION.SUCCEEDED,
      FETCH_USER_CONFIGURATION.FAILED,
    ),
  })

/** Without any of these there is no day's work. */
const NEEDED = [
  REGISTER_DEVICE,
  BIND_MODULE,
  FETCH_APP_VERSION,
  FETCH_USER_CONFIGURATION,
  FETCH_HOS_SURVEYS,
  FETCH_STARTED_ROUTE_VIEWS,
].map(({ FAILED }) => FAILED)

function* prepareDay(username: string) {
  const { step, isMissing } = yield* race({ step: fetchDay(username), isMissing: next(...NEEDED) })
  if (!isMissing) return step
  // A phone that refuses the server's cookie, for instance. To be asked again for the same password would say nothing.
  if (yield* read(getAuthenticationError)) {
    yield* send(notice('loader.session.notKept', NOTIFICATION_TYPE_ERROR))
  }
  return logOutInPlace
}

/** Gives back what follows once all has come. What fails ends it from outside. */
function* fetchDay(username: string) {
  yield* send(forgetLastSession)
  const phone = yield* fork(registerPhone)
  yield* send(
    requestApiCall(
      'fetchMobileDocumentTemplate',
      { ignoreLoadingFeedback: true, isNeeded: true },
      FETCH_MOBILE_DOCUMENT_TEMPLATE,
    ),
  )
  const unsentSequences = yield* read(getUnsentSequences)
  const found = yield* askServer(requestApiCall('fetchDriver', { username, unsentSequences }, FETCH_DRIVER))
  // The login page says why.
  if (is(found, FETCH_DRIVER.FAILED)) return
  yield* send(fetchDriverStatus)
  const { settings } = yield* all({
    phone: join(phone),
    settings: askForConfiguration(),
    surveys: ask(
      requestApiCall(
        'fetchSurveys',
        { surveyTypes: HOS_SURVEY_TYPES, ignoreLoadingFeedback: true },
        FETCH_HOS_SURVEYS,
      ),
      FETCH_HOS_SURVEYS.SUCCEEDED,
    ),
  })
  // No route is loaded before the newer app is installed.
  if (yield* read(isUpdatePending)) return
  // The rules for the working hours couldn't be loaded. To say that there are none would be wrong.
  if (
    is(settings.hosTypes, FETCH_HOS_SERVICE_TYPE_LIST.FAILED) &&
    (yield* read(shouldNotifyNoHosTypeError))
  ) {
    return logOutInPlace
  }
  yield* ask(findStartedRoute, FETCH_STARTED_ROUTE_VIEWS.SUCCEEDED)
  return openFirstPage
}

/** Only the server knows what the driver has begun on another phone. No search finds it. */
const findStartedRoute = ({ state }: Now) =>
  requestApiCall(
    'fetchStartedRouteViews',
    { login: driver.getDriverUsername(state) ?? getUsername(state) ?? '', fetchedFromLogin: true },
    FETCH_STARTED_ROUTE_VIEWS,
  )

/** Only after a login without the server. Else an answer without a route could take away what the driver has found. */
const findRouteBeforeChoice: Sendable = ({ state }) =>
  isStartedRouteUnknown(state) && isOnPage(state, 'RouteLoadPage') && getActiveRouteId(state) === undefined
    ? findStartedRoute
    : []

const isAnotherDriver = (state: RootState) => {
  const username = getUsername(state)?.toLowerCase()
  return Boolean(username) && username !== driver.getDriverUsername(state)?.toLowerCase()
}

const forgetDriver = [
  resetDriverReducerState(),
  showPages(SETTINGS_AND_LOGIN_NAVIGATIONS),
  saveLastCompletedRouteId(0),
  setPrePrintedNumber('00001'),
]

const isBeforeFirstPage = (state: RootState) => {
  const pages = getNavigationStackComponents(state)
  return pages.length === 2 && pages[0] === 'SettingsPage'
}

/** The phone's records are this driver's, and of this server: they hold until the server has been asked. */
const isSameWork = (state: RootState) =>
  driver.getDriverUsername(state) !== undefined &&
  isSameServer(getSessionServer(state) ?? getServer(state), getServer(state))

const forgetLastSession = ({ state }: Now) => [
  showPages(SETTINGS_AND_LOGIN_NAVIGATIONS),
  stopGps(),
  resetEquipmentReducerState(),
  isSameWork(state) ? outdateConfiguration() : [resetConfigurationReducerState(), resetSurveyReducerState()],
  // To a server that hasn't heard of it, what the driver did last would be still to do.
  isSameWork(state) && getActiveRouteId(state) !== undefined ? keepRoute() : forgetRoute,
  setSessionServer(getServer(state)),
]
