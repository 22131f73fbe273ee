import { pushItem } from '../calls/queue/actions'
import {
  arriveAllStops,
  CANCEL_BULK_ARRIVE,
  cleanBulkArriveInfo,
  PREPARE_BULK_ARRIVE,
  setBulkArriveKey,
  setStartTimeBulkArrive,
} from '../route/actions'
import {
  getActiveRouteId,
  getBulkArriveKey,
  getBulkArriveStops,
  getBulkArriveStopsWithKeyOnly,
} from '../route/selectors'
import type { Sendable } from '../store/sendable'
import { popNavigation, pushNavigation } from '../ui/actions'

// Several stops that the driver serves together, as where one gate leads to many shops. What follows when they're left
// is in `stopService/departure/leaveStop`.

/** The office hears which stops of the list these are. */
export const prepareGroup: Sendable = ({ state, now }) => {
  const routeId = getActiveRouteId(state)
  if (routeId === undefined) return
  const bulkArriveGroupId = Number(getBulkArriveKey(state)) + 1
  return [
    setBulkArriveKey(bulkArriveGroupId),
    pushItem(
      'prepareBulkArrive',
      { routeId, bulkArriveGroupId, stops: getBulkArriveStopsWithKeyOnly(state) },
      PREPARE_BULK_ARRIVE,
    ),
    setStartTimeBulkArrive(now),
    pushNavigation('BulkArrivalPage'),
  ]
}

/** At those of the stops to which the driver hasn't come before. */
export const arriveWithGroup: Sendable = ({ state, now }) =>
  arriveAllStops(
    now,
    getBulkArriveStops(state).flatMap(({ key, actualArrival }) => (actualArrival ? [] : key)),
  )

/** Each stop is one of the list again. */
export const cancelGroup: Sendable = ({ state }) => {
  const routeId = getActiveRouteId(state)
  if (routeId === undefined) return
  return [
    pushItem(
      'cancelBulkArrive',
      {
        routeId,
        bulkArriveGroupId: getBulkArriveKey(state),
        stops: getBulkArriveStopsWithKeyOnly(state),
      },
      CANCEL_BULK_ARRIVE,
    ),
    cleanBulkArriveInfo(),
    popNavigation(),
  ]
}
