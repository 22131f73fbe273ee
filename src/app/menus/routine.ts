import { requestApiCall, SERVER_CONNECTIVITY } from '../../calls/connectivity/actions'
import { requestPluginCall } from '../../calls/phone/actions'
import { GET_COORDINATES_QUEUE_SIZE } from '../../calls/queue/actions'
import { LOAD } from '../../persistence/actions'
import { DATABASE, DATABASE_GET_COORDINATES_QUEUE_SIZE_FUNCTION } from '../../platform/phone/calls'
import { latest, type Routine, throttle } from '../../store/watch'
import { ALL_NAVIGATION_ACTION_TYPES, ANNOUNCE_POP_NAVIGATION, OPENED_SIDE_MENU } from '../../ui/actions'
import { goBack, onStackChanged } from './backButton'
import { countDiagnosticTaps } from './diagnostics'

export const menuRoutine = [
  latest([LOAD, ...ALL_NAVIGATION_ACTION_TYPES], () => onStackChanged),
  throttle(1000)(ANNOUNCE_POP_NAVIGATION, () => goBack),

  // The answers refresh the side menu's status rows, and whether it offers to clear data.
  latest(OPENED_SIDE_MENU, () => [
    requestApiCall('serverConnectivity', {}, SERVER_CONNECTIVITY),
    requestPluginCall(DATABASE, DATABASE_GET_COORDINATES_QUEUE_SIZE_FUNCTION, [], GET_COORDINATES_QUEUE_SIZE),
  ]),
  countDiagnosticTaps,
] satisfies Routine
