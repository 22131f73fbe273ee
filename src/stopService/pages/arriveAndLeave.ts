import { pushItem } from '../../calls/queue/actions'
import { ARRIVE_STOP, announceDepartStop, START_SERVICE } from '../../route/actions'
import { getActiveRouteId, getSelectedStopKeys } from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'

// What happens at the selected stop, with the time of the tap.

export const arrive: Sendable<RootState> = ({ state, now: actualArrival }) => {
  const routeId = getActiveRouteId(state)
  if (routeId === undefined) return
  return pushItem('arriveStop', { routeId, stopKeys: getSelectedStopKeys(state), actualArrival }, ARRIVE_STOP)
}

export const startService: Sendable<RootState> = ({ state, now: actualService }) => {
  const routeId = getActiveRouteId(state)
  if (routeId === undefined) return
  return pushItem(
    'startService',
    { routeId, stopKeys: getSelectedStopKeys(state), actualService },
    START_SERVICE,
  )
}

export const leave: Sendable<RootState> = ({ state, now }) =>
  announceDepartStop(getSelectedStopKeys(state), now)
