import { startGps } from '../calls/phone/actions'
import { LOAD } from '../persistence/actions'
import { arriveDestinationIfPossible, completeRouteIfPossible } from '../route/actions'
import { COMPLETED, DEPARTED_ORIGIN, NOT_STARTED, STARTED } from '../route/routeStatus'
import { getActiveRouteStatus, isArrivingDestinationOrCompletingRoute } from '../route/selectors'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import { latest, type Routine } from '../store/watch'
import { leaveDCPopupActions } from '../ui/actions'
import { leaveDCPopUpSelectors } from '../ui/selectors'

/** The app was ended in the middle of the route, perhaps in the middle of its report. */
const resumeRoute = ({ state }: Now): Sendable<RootState> => {
  const status = getActiveRouteStatus(state)
  const isReporting = isArrivingDestinationOrCompletingRoute(state)
  return [
    status === NOT_STARTED || status === COMPLETED ? [] : startGps(),
    status !== STARTED && leaveDCPopUpSelectors.isVisible(state) ? leaveDCPopupActions.closePopUp() : [],
    isReporting
      ? status === DEPARTED_ORIGIN
        ? arriveDestinationIfPossible()
        : completeRouteIfPossible()
      : [],
  ]
}

export const afterRestartRoutine = [latest(LOAD, () => resumeRoute)] satisfies Routine
