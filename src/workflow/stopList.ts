import { RESUME_APP } from '../calls/phone/actions'
import { LOAD } from '../persistence/actions'
import {
  DEPART_ORIGIN,
  FETCH_ROUTE_DETAILS,
  pendingStopsTabActions,
  REMOVE_STOPS,
  selectStop,
} from '../route/actions'
import { getSelectedStop, getSelectedStopKeyFromReducer, isOnBulkArrivalMode } from '../route/selectors'
import { isLoggedIn } from '../session/security/selectors'
import type { Now, RootState } from '../store/state'
import { every, latest, type Routine } from '../store/watch'
import {
  leaveDCPopupActions,
  PUSHED_NAVIGATION,
  pushNavigation,
  RESET_NAVIGATION,
  replaceNavigation,
  showPage,
  WENT_FORWARD_TO_NAVIGATION,
} from '../ui/actions'
import { NOTIFICATION_TYPE_WARNING, notice } from '../ui/notification/actions'
import { isOnPage, isPageOpen } from '../ui/selectors'

/** The answer may come after a logout. */
const openStopList = ({ state }: Now) => {
  if (!isLoggedIn(state)) return
  return isOnPage(state, 'RouteAtAGlancePage')
    ? pushNavigation('StopListPage')
    : replaceNavigation('StopListPage')
}

const isOpenStopGone = (state: RootState) =>
  isPageOpen(state, 'StopArrivalDetailsPage') &&
  Boolean(getSelectedStopKeyFromReducer(state)) &&
  getSelectedStop(state).id === undefined

/** The office took away the stop that is open. Others that are served with it can still be. */
const leaveStopThatIsGone = ({ state }: Now) =>
  isLoggedIn(state) && isOpenStopGone(state)
    ? [
        showPage(isOnBulkArrivalMode(state) ? 'BulkArrivalPage' : 'StopListPage'),
        selectStop(),
        notice('route.stop.removed', NOTIFICATION_TYPE_WARNING),
      ]
    : undefined

/** The list from which the driver works once the truck has left the depot. */
export const stopListRoutine = [
  latest(DEPART_ORIGIN.SUCCEEDED, () => [leaveDCPopupActions.closePopUp(), openStopList]),
  latest([REMOVE_STOPS, FETCH_ROUTE_DETAILS.SUCCEEDED, LOAD], () => leaveStopThatIsGone),
  // Whoever comes back to the list sees all stops again.
  every([PUSHED_NAVIGATION, WENT_FORWARD_TO_NAVIGATION, RESET_NAVIGATION, RESUME_APP], () =>
    pendingStopsTabActions.resetReducerState(),
  ),
] satisfies Routine
