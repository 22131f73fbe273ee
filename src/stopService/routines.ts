import { arrivalDelayRoutine } from './arrivalDelay'
import { deliveryRoutine } from './delivery'
import { departureRoutine } from './departure'
import { directionsRoutine } from './directions'
import { itemCheckingRoutine } from './itemLists'
import { newOrderRoutine } from './newOrders'
import { firstViewRoutine } from './pages/firstView'
import { itemReasonRoutine } from './pages/itemReasons'
import { positionRoutine } from './positions'
import { priceRoutine } from './prices'
import { stopListRoutine } from './stopList'

/** A stop from the way there to the next one. */
export const stopServiceRoutines = {
  itemCheckingRoutine,
  itemReasonRoutine,
  firstViewRoutine,
  priceRoutine,
  stopListRoutine,
  directionsRoutine,
  positionRoutine,
  arrivalDelayRoutine,
  deliveryRoutine,
  newOrderRoutine,
  departureRoutine,
}
