import { requestApiCall } from '../../calls/connectivity/actions'
import { pushItem } from '../../calls/queue/actions'
import { hasWorkInQueue } from '../../calls/queue/selectors'
import {
  ACK_NOTIFICATION_MESSAGES,
  RETRIEVE_NOTIFICATION_FROM_SEQUENCE,
  updateLastSequence,
} from '../../plugins/pushNotification/actions'
import {
  getHighestSequence,
  getNamedIds,
  type PushMessage,
  takeNew,
} from '../../plugins/pushNotification/pushes'
import { getLastSequence, getPushKey } from '../../plugins/pushNotification/selectors'
import {
  checkApproval,
  FETCH_ROUTE_PATH,
  removeStops,
  SYNC_ROUTE_BY_NOTIFICATION,
  syncRoute,
} from '../../route/actions'
import { getPhoneId } from '../../route/entities/phoneIds'
import {
  getActiveRouteId,
  getRawStops,
  getRequestApprovalIds,
  isFetchingRouteDetails,
  isForroEnabled,
  isRouteLeftOver,
} from '../../route/selectors'
import { NOTIFICATION_SYNC_FILTERS } from '../../server/operations/notificationFilters'
import { getBillingRulesEnabled, orderWithKeyEnabled } from '../../session/featureToggle/selectors'
import { type ActionOf, is } from '../../store/action'
import { ask, read, send, until } from '../../store/effects'
import type { Now, RootState } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { loadRouteAgain } from './requestRouteDetails'

/** Plans of the office, which don't take the driver to another page. */
const PLANS = ['ROUTE_PROJECTED_UPDATE', 'ROUTE_PLANNED_UPDATE']
const FINISHED = ['DEPART_STOP', 'REDELIVERY_STOP', 'CANCEL_STOP', 'RETURN_STOP']

type Batch = readonly PushMessage[]
const ofType = (batch: Batch, type: string) => batch.filter(message => message.type === type)
const has = (messages: Batch, ...actions: readonly string[]) =>
  messages.some(({ action = '' }) => actions.includes(action))

/** The request may have been attended meanwhile: then nobody waits for it. */
const checkApprovals =
  (batch: Batch) =>
  ({ state }: Now) => {
    const named = ofType(batch, 'APPROVAL_REQUEST').flatMap(getNamedIds)
    return getRequestApprovalIds(state)
      .filter(id => named.includes(String(id)))
      .map(checkApproval)
  }

const syncRouteByNotification =
  (
    flags: { readonly preventNavigationOnSuccess: boolean; readonly shouldShowForroPopup: boolean },
    isReplanned: boolean,
  ) =>
  ({ state }: Now) => {
    const { routeFilters, ordersFilters, lineItemsFilters } = NOTIFICATION_SYNC_FILTERS
    // By their keys the phone knows the orders that it made itself.
    const keys = orderWithKeyEnabled(state) ? ['key'] : []
    return requestApiCall(
      'syncRouteByNotification',
      {
        routeId: getActiveRouteId(state) ?? 0,
        payloadFilter: {
          ...NOTIFICATION_SYNC_FILTERS,
          ordersFilters: [...ordersFilters, ...keys],
          lineItemsFilters: [...lineItemsFilters, ...keys],
          routeFilters: isReplanned ? [...routeFilters, 'proactiveRouteOptApplied'] : routeFilters,
        },
        isForroEnabled: isForroEnabled(state),
        billingRulesEnabled: getBillingRulesEnabled(state),
        ignoreClientSide: !hasWorkInQueue(state),
        hasLoadedRouteBefore: true,
        cameFromNotification: true,
        ...flags,
      },
      SYNC_ROUTE_BY_NOTIFICATION,
    )
  }

/** Of a second visit that was made here the phone may not have learned yet what the office calls it. */
const isPerhapsMade = (state: RootState, stopIds: readonly (string | number)[]) => {
  const stops = getRawStops(state)
  return (
    Object.values(stops).some(({ serverId }) => serverId === 0) &&
    stopIds.some(id => getPhoneId(stops, Number(id)) === undefined)
  )
}

/** Brings what the office changed to the phone. Tells whether that's done. */
function* updateRoute(batch: Batch) {
  // A route that's on its way may not know of it yet.
  yield* until((state: RootState) => !isFetchingRouteDetails(state))
  const routeId = yield* read(getActiveRouteId)
  if (routeId === undefined) return true
  // After a login it's loaded whole, once its work is sent.
  if (yield* read(isRouteLeftOver)) return true
  const stops = ofType(batch, 'STOP')
  const routes = ofType(batch, 'ROUTE')
  const removed = stops.filter(stop => has([stop], 'REMOVE_STOP')).flatMap(getNamedIds)
  if (yield* read(isPerhapsMade, removed)) yield* send(syncRoute(true))
  if (removed.length > 0) yield* send(removeStops(removed.map(Number)))

  const isReplanned = has(routes, 'ROUTE_PLANNED_UPDATE')
  if (isReplanned) yield* send(requestApiCall('fetchRoutePath', { routeId }, FETCH_ROUTE_PATH))
  const concernsRoute = routes.some(route => getNamedIds(route).includes(String(routeId)))
  const concernsStops = stops.some(stop => !has([stop], 'REMOVE_STOP'))
  if (!concernsRoute && !concernsStops && ofType(batch, 'ETA').length === 0) return true

  const flags = {
    preventNavigationOnSuccess: routes.every(route => has([route], ...PLANS)),
    shouldShowForroPopup: has(stops, ...FINISHED) || has(routes, 'DEPART_ROUTE'),
  }
  if (has(stops, 'ADD_STOP')) {
    return yield* loadRouteAgain({
      ...flags,
      cameFromNotification: true,
      payloadFilter: {
        routeFilters: isReplanned ? ['proactiveRouteOptApplied'] : [],
        // The same news may have brought the stops into another order.
        stopFilters: ['plannedSequenceNum'],
      },
    })
  }
  const answer = yield* ask(
    syncRouteByNotification(flags, isReplanned),
    SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED,
    SYNC_ROUTE_BY_NOTIFICATION.FAILED,
  )
  return is(answer, SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED)
}

type Retrieved = ActionOf<typeof RETRIEVE_NOTIFICATION_FROM_SEQUENCE.SUCCEEDED>

/** Only what has been applied counts as handled: the rest comes again with the next push. */
function* applyNews({ payload: { args, data } }: Retrieved) {
  if (args.pushKey !== (yield* read(getPushKey))) return
  const lastSequence = yield* read(getLastSequence)
  const batch = takeNew([...args.messages, ...data], lastSequence)
  if (batch.length === 0) return
  yield* send(checkApprovals(batch))
  if (!(yield* updateRoute(batch))) return
  const notifications = batch.flatMap(({ id }) => id ?? [])
  return [
    updateLastSequence(getHighestSequence(batch, lastSequence)),
    pushItem('ackNotificationMessages', { notifications }, ACK_NOTIFICATION_MESSAGES),
  ]
}

/** What the office tells the phone, as soon as it happens. */
export const officeNewsRoutine = [
  latest(RETRIEVE_NOTIFICATION_FROM_SEQUENCE.SUCCEEDED, applyNews),
] satisfies Routine
