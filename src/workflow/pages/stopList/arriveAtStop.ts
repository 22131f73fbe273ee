import { pushItem } from '../../../calls/queue/actions'
import { getDriverMustDoStartService } from '../../../configuration/selectors'
import { ARRIVE_STOP, selectStop } from '../../../route/actions'
import { STOP } from '../../../route/recordKinds'
import {
  type GroupedStop,
  getActiveDetailLevel,
  getActiveRouteId,
  getSpecialStopType,
} from '../../../route/selectors'
import { forgetSelection } from '../../../stopService/forgetSelection'
import type { Sendable } from '../../../store/sendable'
import type { RootState } from '../../../store/state'
import { goForwardToNavigation, pushNavigation } from '../../../ui/actions'

/** At most stops the driver goes on to the goods at once. */
const openArrivedStop = (state: RootState, stop: GroupedStop) =>
  getSpecialStopType(stop) || getDriverMustDoStartService(state) || getActiveDetailLevel(state) === STOP
    ? pushNavigation('StopArrivalDetailsPage')
    : goForwardToNavigation(['StopArrivalDetailsPage', 'StopArrivalItemDetailsPage'])

/** From the stop list, with the time of the tap. */
export const arriveAtStop =
  (stop: GroupedStop): Sendable<RootState> =>
  ({ state, now }) => {
    const routeId = getActiveRouteId(state)
    if (routeId === undefined) return []
    return [
      openArrivedStop(state, stop),
      selectStop(stop),
      forgetSelection,
      pushItem('arriveStop', { routeId, stopKeys: stop.stopKeys, actualArrival: now }, ARRIVE_STOP),
    ]
  }
