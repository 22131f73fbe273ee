import { type AnyQueueItem, pushItem } from '../calls/queue/actions'
import type { Action } from '../store/action'
import type { RootState } from '../store/state'
import { ARRIVE_STOP } from './actions'
import { getActiveRouteId, getAllStops, getArriveAllDate, getSelectedStop } from './selectors'

/**
 * Of stops that are served together the arrival has only been noted, and one that the office adds to a visit under way has
 * none of its own.
 */
export const unheardArrival = (state: RootState): readonly Action<AnyQueueItem>[] => {
  const routeId = getActiveRouteId(state)
  const noted = getArriveAllDate(state)
  const { actualArrival = noted, stopKeys: ofVisit = [] } = getSelectedStop(state)
  const stopKeys = getAllStops(state)
    .filter(stop => ofVisit.includes(stop.key) && (stop.actualArrival ?? noted) === noted)
    .map(({ key }) => key)
  if (routeId === undefined || !actualArrival || stopKeys.length === 0) return []
  return [pushItem('arriveStop', { routeId, stopKeys, actualArrival }, ARRIVE_STOP)]
}
