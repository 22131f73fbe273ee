import * as driver from '../../../driver/selectors'
import { getActiveEquipmentId } from '../../../equipment/selectors'
import { getActiveRouteView } from '../../../routeView/selectors'
import type { RootState } from '../../../store/state'
import type { Id } from '../../records'

/** Who or what isn't assigned yet to the route that is about to be loaded. */
type NeededAssignment = 'driverAndEnquipment' | 'driver' | 'equipment' | null

export function getNeededAssignment(state: RootState): NeededAssignment {
  const view = getActiveRouteView(state)
  const driverId = driver.getId(state)
  const equipmentId = getActiveEquipmentId(state)
  const isDriver = (id: Id | undefined) => id !== undefined && id === driverId

  const isDriverAssigned =
    isDriver(view?.primaryDriver?.id) ||
    view?.route.driverAssignments?.some(({ driver }) => isDriver(driver?.id)) ||
    view?.route.helperAssignments?.some(({ helper }) => isDriver(helper?.id))
  const isEquipmentAssigned = equipmentId !== undefined && view?.primaryEquipment?.id === equipmentId

  if (isDriverAssigned) return isEquipmentAssigned ? null : 'equipment'
  return isEquipmentAssigned ? 'driver' : 'driverAndEnquipment'
}
