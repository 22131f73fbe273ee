import { getStartHosOnStartRoute } from '../../configuration/selectors'
import { isOnDuty } from '../../driver/selectors'
import { planAgenda } from '../../route/actions'
import { NOT_STARTED } from '../../route/routeStatus'
import { allHelpersOnRouteAreInOnDuty, getActiveRouteStatus } from '../../route/selectors'
import { isLoggedIn } from '../../session/security/selectors'
import { read, send, until } from '../../store/effects'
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

/** Whatever the helpers answer, the route opens then. */
export function* askHelpersForDuty() {
  if ((yield* read(isHelpersDutyDue)) && !(yield* read(isAskingHelpers))) {
    yield* send(helperAssignmentPopupActions.showPopUp())
  }
  yield* until((state: RootState) => !isAskingHelpers(state))
  // A logout closes the dialogs too.
  return (yield* read(isLoggedIn)) ? restoreRouteNavigation() : []
}
