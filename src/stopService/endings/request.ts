import { getId } from '../../driver/selectors'
import type { Ending } from '../../route/endings'
import { getActiveRouteId, getAllStops } from '../../route/selectors'
import type { RootState } from '../../store/state'
import { endingKinds } from './kinds'

/** What a manager reads of an ending. */
export function describeRequest(state: RootState, { action, reasonId, stopKeys }: Ending) {
  const routeId = getActiveRouteId(state)
  const driverId = getId(state)
  if (routeId === undefined || driverId === undefined) return
  // A stop that was made on the phone has no id of the server's until the route has come again.
  const { id, serverId = id } = getAllStops(state).find(({ key }) => stopKeys.includes(key)) ?? {}
  return {
    action,
    [endingKinds[action].code]: { id: reasonId },
    route: { id: routeId },
    driver: { id: driverId },
    ...(action !== 'CANCEL_ALL_STOPS' && serverId && { stop: { id: serverId } }),
  }
}
