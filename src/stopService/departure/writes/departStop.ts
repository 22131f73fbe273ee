import { pushItem } from '../../../calls/queue/actions'
import { DEPART_STOP } from '../../../route/actions'
import { getActiveRouteId } from '../../../route/selectors'
import type { Leaving, StopWrite } from '../departure'

export const departStop: StopWrite<[Leaving]> = (state, leaving) => {
  const routeId = getActiveRouteId(state)
  return routeId === undefined ? [] : [pushItem('departStop', { routeId, ...leaving }, DEPART_STOP)]
}
