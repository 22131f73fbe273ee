import { requestApiCall } from '../../calls/connectivity/actions'
import { ASSIGN_DRIVER } from '../../driver/actions'
import { getActiveDriver } from '../../driver/selectors'
import { createTextDialog } from '../../frame/TextDialog'
import { getNeededAssignment } from '../../route/selectors'
import { submitEquipmentLoad, submitRouteSelection } from '../../routeView/actions'
import { getActiveRouteViewId } from '../../routeView/selectors'
import type { Sendable } from '../../store/sendable'
import { routeAssignmentPopupActions } from '../../ui/actions'

const TEXTS = {
  driver: 'route.different.driver',
  equipment: 'route.different.equipment',
  driverAndEnquipment: 'route.different.driverAndEnquipment',
} as const

/** When both are missing, the truck follows once the driver is assigned. When none is any more, the route is loaded. */
const assign: Sendable = ({ state }) => {
  const needed = getNeededAssignment(state)
  if (!needed) return submitRouteSelection()
  if (needed === 'equipment') return submitEquipmentLoad()
  const { id, ...driver } = getActiveDriver(state)
  return id === undefined
    ? []
    : requestApiCall(
        'assignDriver',
        { routeId: getActiveRouteViewId(state), driver: { ...driver, id } },
        ASSIGN_DRIVER,
      )
}

/** The chosen route was meant for someone else, or for another truck. */
export const RouteAssignmentPopup = createTextDialog({
  text: state => TEXTS[getNeededAssignment(state) ?? 'driver'],
  positive: { label: 'general.button.ok', send: [routeAssignmentPopupActions.closePopUp(), assign] },
  negative: { label: 'general.button.cancel', send: routeAssignmentPopupActions.closePopUp() },
})
