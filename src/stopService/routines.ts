import { arrivalDelayRoutine } from './arrival/arrivalDelay'
import { directionsRoutine } from './arrival/directions'
import { firstViewRoutine } from './arrival/firstView'
import { createDepartureRoutine } from './departure/departStop'
import type { Departure } from './departure/departure'
import { priceRoutine } from './items/checkedPrices'
import { itemCheckingRoutine } from './items/itemLists'
import { itemReasonRoutine } from './items/itemReasons'
import { deliveryRoutine } from './items/updateActuals'
import { positionRoutine } from './positions'

/** A stop from the way there to the next one. */
export const createStopServiceRoutines = (departure: Departure) => ({
  itemCheckingRoutine,
  itemReasonRoutine,
  firstViewRoutine,
  priceRoutine,
  directionsRoutine,
  positionRoutine,
  arrivalDelayRoutine,
  deliveryRoutine,
  departureRoutine: createDepartureRoutine(departure),
})
