import { pushItem } from '../../../calls/queue/actions'
import { ARRIVE_STOP } from '../../../route/actions'
import {
  getActiveRouteId,
  getArriveAllDate,
  getSelectedStop,
  getSelectedStopKeys,
} from '../../../route/selectors'
import type { StopWrite } from '../departure'

/** Of stops that are served together the arrival has only been noted, unless the driver came to one before. */
export const groupArrival: StopWrite = state => {
  const routeId = getActiveRouteId(state)
  const actualArrival = getArriveAllDate(state)
  const { actualArrival: known = actualArrival } = getSelectedStop(state)
  if (routeId === undefined || !actualArrival || known !== actualArrival) return []
  const stopKeys = getSelectedStopKeys(state)
  return [pushItem('arriveStop', { routeId, stopKeys, actualArrival }, ARRIVE_STOP)]
}
