import { afterRestartRoutine } from './afterRestart'
import { agendaRoutine } from './agenda'
import { countdownRoutine } from './countdown'
import { endOfRouteRoutine } from './end/endOfRoute'
import { routeLoadRoutine } from './load/chooseRoute'
import { routeDataRoutine } from './load/fetchAtLoad'
import { followLoadRoutine } from './load/followLoad'
import { officeNewsRoutine } from './load/officeNews'
import { reloadRouteRoutine } from './load/reloadRoute'
import { trailviewRoutine } from './load/trailview'
import { newStopRoutine } from './newStop/addStop'
import { nextStopRoutine } from './nextStop/suggestNextStop'
import { routeDelayRoutine } from './routeDelay'
import { startRouteRoutine } from './startRoute'
import { stopListRoutine } from './stopList'

/** A route from the choice to its end. */
export const workflowRoutines = {
  routeLoadRoutine,
  trailviewRoutine,
  routeDataRoutine,
  followLoadRoutine,
  countdownRoutine,
  startRouteRoutine,
  stopListRoutine,
  newStopRoutine,
  nextStopRoutine,
  routeDelayRoutine,
  reloadRouteRoutine,
  officeNewsRoutine,
  endOfRouteRoutine,
  agendaRoutine,
  afterRestartRoutine,
}
