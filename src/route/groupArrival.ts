import { type AnyQueueItem, pushItem } from '../calls/queue/actions'
import type { Action } from '../store/action'
import type { RootState } from '../store/state'
import { ARRIVE_STOP } from './actions'
import { getActiveRouteId, getArriveAllDate, getSelectedStop, getSelectedStopKeys } from './selectors'

/** Of stops that are served together the arrival has only been noted, unless the driver came to one before. */
export const groupArrival = (state: RootState): readonly Action<AnyQueueItem>[] => {
  const routeId = getActiveRouteId(state)
  const actualArrival = getArriveAllDate(state)
  const { actualArrival: known = actualArrival } = getSelectedStop(state)
  if (routeId === undefined || !actualArrival || known !== actualArrival) return []
  const stopKeys = getSelectedStopKeys(state)
  return [pushItem('arriveStop', { routeId, stopKeys, actualArrival }, ARRIVE_STOP)]
}
