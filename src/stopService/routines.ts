import { arrivalDelayRoutine } from './arrival/arrivalDelay'
import { directionsRoutine } from './arrival/directions'
import { firstViewRoutine } from './arrival/firstView'
import { departureRoutine } from './departure/departStop'
import { priceRoutine } from './items/checkedPrices'
import { itemCheckingRoutine } from './items/itemLists'
import { itemReasonRoutine } from './items/itemReasons'
import { deliveryRoutine } from './items/updateActuals'
import { newOrderRoutine } from './newOrders'
import { positionRoutine } from './positions'

/** A stop from the way there to the next one. */
export const stopServiceRoutines = {
  itemCheckingRoutine,
  itemReasonRoutine,
  firstViewRoutine,
  priceRoutine,
  directionsRoutine,
  positionRoutine,
  arrivalDelayRoutine,
  deliveryRoutine,
  newOrderRoutine,
  departureRoutine,
}
