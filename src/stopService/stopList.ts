import type { Now } from '../app/modules'
import {
  COPY_TEXT_CLIPBOARD,
  leaveDCPopupActions,
  PUSHED_NAVIGATION,
  pushNavigation,
  RESET_NAVIGATION,
  replaceNavigation,
  WENT_FORWARD_TO_NAVIGATION,
} from '../app/ui/actions'
import { isOnPage } from '../app/ui/selectors'
import { FETCH_USER_CONFIGURATION } from '../configuration/actions'
import { getDownloadLocationOffline } from '../configuration/selectors'
import { CLIPBOARD, CLIPBOARD_COPY_TEXT_FUNCTION } from '../platform/phone/calls'
import { COPY_TEXT_CLIPBOARD as COPIED, RESUME_APP, requestPluginCall } from '../plugins/phone/actions'
import { DEPART_ORIGIN, FETCH_LOCATIONS_OFFLINE, pendingStopsTabActions } from '../route/actions'
import { requestApiCall } from '../server/connectivity/actions'
import { every, latest, type Routine } from '../store/watch'

const openStopList = ({ state }: Now) =>
  isOnPage(state, 'RouteAtAGlancePage') ? pushNavigation('StopListPage') : replaceNavigation('StopListPage')

/** Places where the driver can add stops without a network. */
const fetchOfflineLocations = ({ state }: Now) =>
  getDownloadLocationOffline(state)
    ? requestApiCall('fetchLocationsOffline', { ignoreLoadingFeedback: true }, FETCH_LOCATIONS_OFFLINE)
    : undefined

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
