/*
 * Collects from the state which route, driver, equipment and server a report belongs to.
 */
import { getDriverUsername, getId } from '../../driver/selectors'
import { getActiveEquipmentId, getActiveEquipmentKey } from '../../equipment/selectors'
import { getCurrentRoute } from '../../route/entities/currentRoute'
import { getServer } from '../../session/settings/selectors'
import type { RootState } from '../../store/state'

/** By what error reports can be found again. */
export function getReportTags(state: RootState) {
  // Before a route is loaded there may be none; its three tags are then undefined, and
  // generateDumpName leaves the route out.
  const route = getCurrentRoute(state.route.entities.entities)
  return {
    routeId: route?.id,
    routeKey: route?.key,
    routeDate: route?.date,
    driverId: getId(state),
    driverLogin: getDriverUsername(state),
    equipmentId: getActiveEquipmentId(state),
    equipmentKey: getActiveEquipmentKey(state),
    serverUrl: getServer(state),
  }
}
