import { RESUME_APP } from '../calls/phone/actions'
import { DEPART_ORIGIN, pendingStopsTabActions } from '../route/actions'
import { isLoggedIn } from '../session/security/selectors'
import type { Now } from '../store/state'
import { every, latest, type Routine } from '../store/watch'
import {
  leaveDCPopupActions,
  PUSHED_NAVIGATION,
  pushNavigation,
  RESET_NAVIGATION,
  replaceNavigation,
  WENT_FORWARD_TO_NAVIGATION,
} from '../ui/actions'
import { isOnPage } from '../ui/selectors'

/** The answer may come after a logout. */
const openStopList = ({ state }: Now) => {
  if (!isLoggedIn(state)) return
  return isOnPage(state, 'RouteAtAGlancePage')
    ? pushNavigation('StopListPage')
    : replaceNavigation('StopListPage')
}

/** The list from which the driver works once the truck has left the depot. */
export const stopListRoutine = [
  latest(DEPART_ORIGIN.SUCCEEDED, () => [leaveDCPopupActions.closePopUp(), openStopList]),
  // Whoever comes back to the list sees all stops again.
  every([PUSHED_NAVIGATION, WENT_FORWARD_TO_NAVIGATION, RESET_NAVIGATION, RESUME_APP], () =>
    pendingStopsTabActions.resetReducerState(),
  ),
] satisfies Routine
