import { completedRouteRoutine } from './completedRoute'
import { routeDelayRoutine } from './delay'
import { endOfRouteRoutine } from './endOfRoute'
import { routeLoadRoutine } from './load'
import { routeOpeningRoutine } from './openRoute'
import { routeResumeRoutine } from './resume'
import { routeResyncRoutine } from './resync'
import { routeDataRoutine } from './sideData'
import { routeStartRoutine } from './start'
import { trailviewRoutine } from './trailview'

/** A route from the choice to its end. */
export const workflowRoutines = {
  routeLoadRoutine,
  trailviewRoutine,
  routeDataRoutine,
  routeOpeningRoutine,
  routeStartRoutine,
  routeDelayRoutine,
  routeResyncRoutine,
  endOfRouteRoutine,
  completedRouteRoutine,
  routeResumeRoutine,
}
