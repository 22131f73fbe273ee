import { askForNeeded } from '../../calls/neededCalls/routine'
import {
  getNormalPriorityRequests,
  hasFetchRouteDetailsInQueue,
  hasWorkInQueue,
} from '../../calls/queue/selectors'
import { getUserConfiguration, shouldNotifyNoHosTypeError } from '../../configuration/selectors'
import { fetchHelpersStatus } from '../../hours/hosEvents'
import { RESUMED_ROUTE } from '../../login/actions'
import { isOnFirstLoginPage } from '../../login/firstPage'
import {
  arriveDestinationIfPossible,
  FETCH_ROUTE_DETAILS,
  planAgenda,
  SYNC_ROUTE_BY_NOTIFICATION,
  syncRoute,
  updateEntities,
} from '../../route/actions'
import type { LineItem } from '../../route/records'
import { COMPLETED } from '../../route/routeStatus'
import {
  getActiveRouteStatus,
  getLoadOutcome,
  hasDepartedOrigin,
  hasStartedRoute,
  hasStopsInProgress,
  isArrivalRefused,
  isArrivingDestinationOrCompletingRoute,
  isLeavingRoute,
  wasLastStopDestination,
} from '../../route/selectors'
import { byId } from '../../server/answers'
import type { ArgsOf } from '../../server/callServer'
import type { OrderRecord } from '../../server/records'
import { normalizeOrders } from '../../server/schemas'
import { isLoggedIn, isSessionStarting } from '../../session/security/selectors'
import { type ActionOf, is } from '../../store/action'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { NOTIFICATION_TYPE_WARNING, notice } from '../../ui/notification/actions'
import { fetchRouteData } from './fetchAtLoad'
import { openRoute } from './openRoute'
import { requestRouteDetails } from './requestRouteDetails'

type Loaded = ActionOf<typeof FETCH_ROUTE_DETAILS.SUCCEEDED | typeof SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED>

/** Otherwise no page of the route opens, and `login/startSession` tells the driver what is missing. */
const isReady = (state: RootState) =>
  isLoggedIn(state) &&
  !shouldNotifyNoHosTypeError(state) &&
  Object.keys(getUserConfiguration(state)).length > 0

/** After a login the driver waits for the route, whoever has asked for the answer that brings it. */
const isWaitedFor = (state: RootState) => isOnFirstLoginPage(state) && !isSessionStarting(state)

/** What was counted at open stops, and waits to be sent: the phone has forgotten it with the route. */
function recallCounts({ state }: Now) {
  const waiting = getNormalPriorityRequests(state)
  // A second visit has the same goods, and begins with nothing.
  const redelivery = waiting.findLastIndex(item => 'callName' in item && item.callName === 'redeliverStop')
  return waiting
    .slice(redelivery + 1)
    .map(({ args }) => args as Partial<ArgsOf<'sendLineItemList'> & ArgsOf<'sendOrderList'>>)
    .filter(({ lineItemList, orderList }) => lineItemList ?? orderList)
    .map(({ lineItemList = [], orderList = [] }) => {
      const { orders } = normalizeOrders(orderList as readonly OrderRecord[]).entities
      return updateEntities({ orders, lineItems: byId(lineItemList as readonly LineItem[]) })
    })
}

/** All that follows when a route has come. What became of it in the tables was decided before, by the reducer. */
const followLoad =
  (event: Loaded) =>
  ({ state }: Now): Sendable => {
    const { args } = event.payload
    const outcome = getLoadOutcome(state)
    if (outcome === 'ignored') return []
    // The office has completed the route, or taken it away.
    if (outcome === 'gone' || getActiveRouteStatus(state) === COMPLETED) {
      return isLeavingRoute(state)
        ? []
        : [notice('route.ended', NOTIFICATION_TYPE_WARNING), planAgenda('endDuty', 'leaveRoute')]
    }
    const isFirst = is(event, FETCH_ROUTE_DETAILS.SUCCEEDED) && !args.hasLoadedRouteBefore
    const isAtDestination = hasDepartedOrigin(state) && wasLastStopDestination(state)
    // A route that was open already stays as it is until the arrival is reported.
    const opensPages =
      (!args.preventNavigationOnSuccess || isWaitedFor(state)) &&
      // A customer may be signing: nobody is taken away from there by what the office has changed.
      !(args.cameFromNotification && hasStopsInProgress(state)) &&
      isReady(state) &&
      (isFirst || !isAtDestination)
    // The arrival itself may have asked for this load. One that the office refused is the driver's to repeat.
    const arrives =
      isAtDestination && !isArrivingDestinationOrCompletingRoute(state) && !isArrivalRefused(state)
    return [
      isFirst && !args.hasRouteData ? fetchRouteData : askForNeeded,
      isFirst && hasStartedRoute(state) ? fetchHelpersStatus : [],
      // The office hasn't heard yet of what waits: stops that are done look open until then.
      outcome === 'first' && hasWorkInQueue(state) ? [recallCounts, syncRoute(true)] : [],
      // An answer that only adds can't take old bills away that are paid by now: it comes whole once all is sent.
      isFirst && outcome === 'news' && !hasFetchRouteDetailsInQueue(state)
        ? requestRouteDetails(true, {
            hasLoadedRouteBefore: false,
            hasRouteData: true,
            preventNavigationOnSuccess: true,
          })
        : [],
      opensPages ? openRoute(args.cameFromNotification) : [],
      arrives ? arriveDestinationIfPossible() : [],
    ]
  }

export const followLoadRoutine = [
  latest([FETCH_ROUTE_DETAILS.SUCCEEDED, SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED], followLoad),
  latest(RESUMED_ROUTE, () => openRoute()),
] satisfies Routine
