import { askServer } from '../../calls/connectivity/askServer'
import { now } from '../../calls/services'
import { getStartHosOnStartRoute } from '../../configuration/selectors'
import { isOnDuty } from '../../driver/selectors'
import { fetchHelpersStatus } from '../../hours/hosEvents'
import { planAgenda } from '../../route/actions'
import { NOT_STARTED } from '../../route/routeStatus'
import { allHelpersOnRouteAreInOnDuty, getActiveRouteStatus } from '../../route/selectors'
import { isLoggedIn } from '../../session/security/selectors'
import { all, race, read, send, until, wait } from '../../store/effects'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { helperAssignmentPopupActions } from '../../ui/actions'
import { helperAssignmentPopUpSelectors, helperLoginPopUpSelectors } from '../../ui/selectors'
import { restoreRouteNavigation } from './pagesOfLoadedRoute'

/** The driver is at work, and not all who ride along. */
const isHelpersDutyDue = (state: RootState) =>
  getActiveRouteStatus(state) === NOT_STARTED &&
  !getStartHosOnStartRoute(state) &&
  isOnDuty(state) &&
  !allHelpersOnRouteAreInOnDuty(state)

/** Brings the driver to where the loaded route is. Before it starts the helpers' duty begins. */
export const openRoute =
  (cameFromNotification?: boolean) =>
  ({ state }: Now): Sendable =>
    isHelpersDutyDue(state) ? planAgenda('startHelpersDuty') : restoreRouteNavigation(cameFromNotification)

const isAskingHelpers = (state: RootState) =>
  helperAssignmentPopUpSelectors.isVisible(state) || helperLoginPopUpSelectors.isVisible(state)

/** On a slow network the driver rather answers once too often than sees no route. */
const LONGEST_WAIT_MS = 3000

/** Whatever the helpers answer, the route opens then. */
export function* askHelpersForDuty() {
  if (!(yield* read(isAskingHelpers))) {
    // The duty of some may have begun on another phone.
    const requests = fetchHelpersStatus({
      state: yield* read((state: RootState) => state),
      now: yield* now(),
    })
    yield* race([all(requests.map(request => askServer(request))), wait(LONGEST_WAIT_MS)])
    if (yield* read(isHelpersDutyDue)) yield* send(helperAssignmentPopupActions.showPopUp())
  }
  yield* until((state: RootState) => !isAskingHelpers(state))
  // A logout closes the dialogs too.
  return (yield* read(isLoggedIn)) ? restoreRouteNavigation() : []
}
