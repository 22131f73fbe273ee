import { afterRestartRoutine } from './afterRestart'
import { countdownRoutine } from './countdown'
import { completedRouteRoutine } from './end/completedRoute'
import { endOfRouteRoutine } from './end/endOfRoute'
import { routeLoadRoutine } from './load/chooseRoute'
import { routeDataRoutine } from './load/fetchAtLoad'
import { reloadRouteRoutine } from './load/reloadRoute'
import { showLoadedRouteRoutine } from './load/showLoadedRoute'
import { trailviewRoutine } from './load/trailview'
import { routeDelayRoutine } from './routeDelay'
import { startRouteRoutine } from './startRoute'
import { stopListRoutine } from './stopList'

/** A route from the choice to its end. */
export const workflowRoutines = {
  routeLoadRoutine,
  trailviewRoutine,
  routeDataRoutine,
  showLoadedRouteRoutine,
  countdownRoutine,
  startRouteRoutine,
  stopListRoutine,
  routeDelayRoutine,
  reloadRouteRoutine,
  endOfRouteRoutine,
  completedRouteRoutine,
  afterRestartRoutine,
}
