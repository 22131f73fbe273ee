import { pushItem } from '../../calls/queue/actions'
import { ARRIVE_STOP, announceCloneStop, announceDepartStop, START_SERVICE } from '../../route/actions'
import {
  getActiveRouteId,
  getSelectedStopKeys,
  hasUpdatedSelectedStopSizes,
  isSelectedStopDone,
} from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import { cloneStopPopupActions } from '../../ui/actions'

// What happens at the selected stop, with the time of the tap.

export const arrive: Sendable = ({ state, now: actualArrival }) => {
  const routeId = getActiveRouteId(state)
  if (routeId === undefined) return
  return pushItem('arriveStop', { routeId, stopKeys: getSelectedStopKeys(state), actualArrival }, ARRIVE_STOP)
}

export const startService: Sendable = ({ state, now: actualService }) => {
  const routeId = getActiveRouteId(state)
  if (routeId === undefined) return
  return pushItem(
    'startService',
    { routeId, stopKeys: getSelectedStopKeys(state), actualService },
    START_SERVICE,
  )
}

export const leave: Sendable = ({ state, now }) => announceDepartStop(getSelectedStopKeys(state), now)

/** For a second visit. While the driver was asked, that of an earlier tap may have opened. */
export const clone: Sendable = ({ state }) =>
  isSelectedStopDone(state) ? announceCloneStop(getSelectedStopKeys(state)) : []

/** The second visit takes over the orders, so what changed hands at the first one is forgotten. */
export const askToClone: Sendable = ({ state }) =>
  hasUpdatedSelectedStopSizes(state) ? cloneStopPopupActions.showPopUp() : clone
