import { getDriverMustDoStartService } from '../../../configuration/selectors'
import { selectStop } from '../../../route/actions'
import { STOP } from '../../../route/recordKinds'
import { type GroupedStop, getActiveDetailLevel, getSpecialStopType } from '../../../route/selectors'
import { forgetSelection } from '../../../stopService/forgetSelection'
import { arrive } from '../../../stopService/pages/arriveAndLeave'
import type { Sendable } from '../../../store/sendable'
import type { RootState } from '../../../store/state'
import { goForwardToNavigation, pushNavigation } from '../../../ui/actions'

/** At most stops the driver goes on to the goods at once. */
const openArrivedStop = (state: RootState, stop: GroupedStop) =>
  getSpecialStopType(stop) || getDriverMustDoStartService(state) || getActiveDetailLevel(state) === STOP
    ? pushNavigation('StopArrivalDetailsPage')
    : goForwardToNavigation(['StopArrivalDetailsPage', 'StopArrivalItemDetailsPage'])

/** To look at it, or to do what it lacks. */
export const openStop = (stop: GroupedStop): Sendable => [
  forgetSelection,
  pushNavigation('StopArrivalDetailsPage'),
  selectStop(stop),
]

/** From the stop list. */
export const arriveAtStop =
  (stop: GroupedStop): Sendable =>
  ({ state }) => [openArrivedStop(state, stop), selectStop(stop), forgetSelection, arrive]
