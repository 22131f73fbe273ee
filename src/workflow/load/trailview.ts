import { requestApiCall } from '../../calls/connectivity/actions'
import { isGPSOn } from '../../calls/connectivity/selectors'
import { requestPluginCall } from '../../calls/phone/actions'
import { now } from '../../calls/services'
import { getId, isTrailview } from '../../driver/selectors'
import { getActiveEquipmentId } from '../../equipment/selectors'
import { GPS, GPS_GET_LAST_KNOWN_POSITION_FUNCTION } from '../../platform/phone/calls'
import {
  ANNOUNCE_TRAILVIEW,
  CREATE_TRAILVIEW_ROUTE,
  RETRY_READ_GPS_ROUTE_ORIGIN,
} from '../../routeView/actions'
import { getTrailviewCoordinates } from '../../routeView/selectors'
import { ask, read } from '../../store/effects'
import type { RootState } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'

/** Whether the driver may begin a route without a plan: it's empty until stops are added. */
export const canBuildRoute = (state: RootState): boolean => isTrailview(state)

const LONGEST_SEARCH_MS = 5000

/** Where the driver was when the page opened, or else is now. */
function* findOrigin() {
  const known = yield* read(getTrailviewCoordinates)
  if (known || !(yield* read(isGPSOn))) return known
  const { SUCCEEDED, FAILED, CANCELLED } = RETRY_READ_GPS_ROUTE_ORIGIN
  const search = requestPluginCall(
    GPS,
    GPS_GET_LAST_KNOWN_POSITION_FUNCTION,
    { gpsTimeout: LONGEST_SEARCH_MS },
    RETRY_READ_GPS_ROUTE_ORIGIN,
  )
  yield* ask(search, SUCCEEDED, FAILED, CANCELLED)
  return yield* read(getTrailviewCoordinates)
}

/** A route without a plan begins where the driver is. It's loaded as soon as the server has made it. */
function* createRoute() {
  const actualStart = yield* now()
  const driverId = yield* read(getId)
  const equipmentId = yield* read(getActiveEquipmentId)
  if (driverId === undefined || equipmentId === undefined) return
  const origin = yield* findOrigin()
  return origin
    ? requestApiCall(
        'createTrailviewRoute',
        { origin, driverId, equipmentId, actualStart },
        CREATE_TRAILVIEW_ROUTE,
      )
    : notice('driver.integration.error.no.position.found', NOTIFICATION_TYPE_ERROR)
}

export const trailviewRoutine = [latest(ANNOUNCE_TRAILVIEW, createRoute)] satisfies Routine
