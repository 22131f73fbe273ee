import { confirmPickupOrderDetailsWithMultipleUnits } from '../route/actions'
import { getNewPickupOrderDetailsWithMultipleUnits } from '../route/selectors'
import type { Sendable } from '../store/sendable'
import { popNavigation } from '../ui/actions'

/** What the driver typed counts from now on, with all that stands beside it in the same row. */
export const confirmPickups: Sendable = ({ state }) => {
  const typed = state.route.stop.pickupProductsPage.newPickupOrderDetailsWithMultipleUnits ?? {}
  const counted = getNewPickupOrderDetailsWithMultipleUnits(state)
    .filter(({ id }) => typed[id]?.typed)
    .map(({ id, shown, expected }) => [id, { ...shown, expected }])
  return [confirmPickupOrderDetailsWithMultipleUnits(Object.fromEntries(counted)), popNavigation()]
}
