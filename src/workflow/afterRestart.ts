import { startGps } from '../calls/phone/actions'
import { LOAD } from '../persistence/actions'
import { arriveDestinationIfPossible, completeRouteIfPossible } from '../route/actions'
import { COMPLETED, DEPARTED_ORIGIN, NOT_STARTED, STARTED } from '../route/routeStatus'
import { getActiveRouteStatus, getEndings, isArrivingDestinationOrCompletingRoute } from '../route/selectors'
import type { Sendable } from '../store/sendable'
import type { Now } from '../store/state'
import { latest, type Routine } from '../store/watch'
import { leaveDCPopupActions, rescheduleStopPopupActions } from '../ui/actions'
import { leaveDCPopUpSelectors, rescheduleStopPopupSelectors } from '../ui/selectors'

/** The app was ended in the middle of the route, perhaps in the middle of its report. */
const resumeRoute = ({ state }: Now): Sendable => {
  const status = getActiveRouteStatus(state)
  const isReporting = isArrivingDestinationOrCompletingRoute(state)
  return [
    status === NOT_STARTED || status === COMPLETED ? [] : startGps(),
    status !== STARTED && leaveDCPopUpSelectors.isVisible(state) ? leaveDCPopupActions.closePopUp() : [],
    // The stop that it's about wasn't added: the driver asks for it again. A redelivery asks by itself.
    rescheduleStopPopupSelectors.isVisible(state) && getEndings(state).length === 0
      ? rescheduleStopPopupActions.closePopUp()
      : [],
    isReporting
      ? status === DEPARTED_ORIGIN
        ? arriveDestinationIfPossible()
        : completeRouteIfPossible()
      : [],
  ]
}

export const afterRestartRoutine = [latest(LOAD, () => resumeRoute)] satisfies Routine
