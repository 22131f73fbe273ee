import { arrivalDelayRoutine } from './arrivalDelay'
import { deliveryRoutine } from './delivery'
import { departureRoutine } from './departure'
import { directionsRoutine } from './directions'
import { firstViewRoutine } from './firstView'
import { itemCheckingRoutine } from './itemLists'
import { itemReasonRoutine } from './itemReasons'
import { newOrderRoutine } from './newOrders'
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
