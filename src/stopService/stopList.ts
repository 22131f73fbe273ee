/*
 * Ties what happens elsewhere in the app to the stop list. Each entry of the routine pairs action
 * types with a handler that returns what is to be sent. Handlers get only the event, so whatever
 * depends on the state is returned as a function, which receives the state when it is sent.
 */
import { requestApiCall } from '../calls/connectivity/actions'
import { COPY_TEXT_CLIPBOARD as COPIED, RESUME_APP, requestPluginCall } from '../calls/phone/actions'
import { FETCH_USER_CONFIGURATION } from '../configuration/actions'
import { getDownloadLocationOffline } from '../configuration/selectors'
import { CLIPBOARD, CLIPBOARD_COPY_TEXT_FUNCTION } from '../platform/phone/calls'
import { DEPART_ORIGIN, FETCH_LOCATIONS_OFFLINE, pendingStopsTabActions } from '../route/actions'
import type { Now } from '../store/state'
import { every, latest, type Routine } from '../store/watch'
import {
  COPY_TEXT_CLIPBOARD,
  leaveDCPopupActions,
  PUSHED_NAVIGATION,
  pushNavigation,
  RESET_NAVIGATION,
  replaceNavigation,
  WENT_FORWARD_TO_NAVIGATION,
} from '../ui/actions'
import { isOnPage } from '../ui/selectors'

/**
 * Sent after the popup's closing action, so the page is judged by the state at that point.
 */
const openStopList = ({ state }: Now) =>
  isOnPage(state, 'RouteAtAGlancePage') ? pushNavigation('StopListPage') : replaceNavigation('StopListPage')

/** Places where the driver can add stops without a network. */
const fetchOfflineLocations = ({ state }: Now) =>
  getDownloadLocationOffline(state)
    ? requestApiCall('fetchLocationsOffline', { ignoreLoadingFeedback: true }, FETCH_LOCATIONS_OFFLINE)
    : undefined

/**
 * `fetchOfflineLocations` is returned here, not called, and sends nothing when no download
 * location is set. The two clipboard names differ: `COPY_TEXT_CLIPBOARD` asks for the copy,
 * `COPIED` goes along with the plugin call.
 */
export const stopListRoutine = [
  latest(DEPART_ORIGIN.SUCCEEDED, () => [leaveDCPopupActions.closePopUp(), openStopList]),
  // Whoever comes back to the list sees all stops again.
  every([PUSHED_NAVIGATION, WENT_FORWARD_TO_NAVIGATION, RESET_NAVIGATION, RESUME_APP], () =>
    pendingStopsTabActions.resetReducerState(),
  ),
  latest(FETCH_USER_CONFIGURATION.SUCCEEDED, () => fetchOfflineLocations),
  latest(COPY_TEXT_CLIPBOARD, ({ payload: { text } }) =>
    requestPluginCall(CLIPBOARD, CLIPBOARD_COPY_TEXT_FUNCTION, text, COPIED),
  ),
] satisfies Routine
