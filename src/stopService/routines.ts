import { arrivalDelayRoutine } from './arrival/arrivalDelay'
import { directionsRoutine } from './arrival/directions'
import { firstViewRoutine } from './arrival/firstView'
import { createDepartureRoutine } from './departure/departStop'
import type { Departure } from './departure/departure'
import { signingRoutine } from './departure/reportChecks'
import { approvalRoutine } from './endings/approval'
import { carryOutRoutine } from './endings/carryOut'
import { stopReasonRoutine } from './endings/reasons'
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
  signingRoutine,
  stopReasonRoutine,
  approvalRoutine,
  carryOutRoutine,
  departureRoutine: createDepartureRoutine(departure),
})
