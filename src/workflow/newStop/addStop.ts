import { requestApiCall } from '../../calls/connectivity/actions'
import { isConnected, isPending } from '../../calls/connectivity/selectors'
import { READ_CURRENT_LOCATION_TO_FETCH_LOCATIONS_NEAR, requestPluginCall } from '../../calls/phone/actions'
import { pushItem } from '../../calls/queue/actions'
import { flushQueueBeforeRouteAction } from '../../calls/queue/flush'
import { getDownloadLocationOffline } from '../../configuration/selectors'
import { GPS, GPS_GET_LAST_KNOWN_POSITION_FUNCTION } from '../../platform/phone/calls'
import {
  ADD_STOP,
  ADD_STOP_OFFLINE,
  ANNOUNCE_ADD_STOP,
  announceAddStop,
  CLONE_STOP,
  CLONE_STOP_ANNOUNCED,
  FETCH_LOCATIONS_NEAR,
  FETCH_STOP_TYPES,
  resetStopTypeSelection,
  selectLocation,
  selectStop,
  syncRoute,
  UPDATE_STOP_SEARCH,
} from '../../route/actions'
import { createCloneRequest } from '../../route/cloneRequest'
import {
  getActiveRouteId,
  getActiveStops,
  getAllStopTypes,
  getSelectedLocationId,
  getSelectedStopKeys,
  getSelectedStopTypeId,
  getShortDeliveredLineItemsSize,
  getUnansweredStopKey,
  isAddingStop,
  isForroEnabled,
  isLeavingRoute,
  isOnBulkArrivalMode,
  isSelectedStopDone,
} from '../../route/selectors'
import type { Id } from '../../server/records'
import { isLoggedIn } from '../../session/security/selectors'
import { askForVisitTime } from '../../stopService/visitTime'
import { read } from '../../store/effects'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { every, latest, type Routine, throttle } from '../../store/watch'
import { pushNavigation, resetNavigation, showPage } from '../../ui/actions'
import { hint, notice } from '../../ui/notification/actions'
import { getNavigationStackComponents, isPageOpen } from '../../ui/selectors'
import { createId } from '../../util/id'
import { unlessTest } from '../../util/timings'

const fetchStopTypes = requestApiCall('fetchStopTypes', { ignoreLoadingFeedback: true }, FETCH_STOP_TYPES)

export const openAddStopPage: Sendable = [
  requestPluginCall(
    GPS,
    GPS_GET_LAST_KNOWN_POSITION_FUNCTION,
    { gpsTimeout: true },
    READ_CURRENT_LOCATION_TO_FETCH_LOCATIONS_NEAR,
  ),
  fetchStopTypes,
  pushNavigation('AddStopPage'),
]

/** Adds a stop there; where there are several kinds of stops, the driver says of which kind. */
export const addStopAt = (locationId: Id): Sendable => [
  fetchStopTypes,
  ({ state }) => {
    const count = Object.keys(getAllStopTypes(state)).length
    if (count === 0) return hint('stop.list.NoStopTypeToList')
    return [
      selectLocation(locationId),
      count === 1 ? announceAddStop() : [resetStopTypeSelection(), pushNavigation('StopTypeSelectionPage')],
    ]
  },
]

/** While the driver was asked, the office may have ended the route. */
const isOver = (state: RootState, routeId: Id) => getActiveRouteId(state) !== routeId || isLeavingRoute(state)

/** From when on the customer wants the visit, where the server plans what comes next. */
function* askWhereItMatters() {
  const tw1Open = (yield* read(isForroEnabled)) ? yield* askForVisitTime() : undefined
  return tw1Open ? { tw1Open } : {}
}

function* addStop() {
  const { routeId, locationId, stopTypeId, isBusy } = yield* read((state: RootState) => ({
    routeId: getActiveRouteId(state),
    locationId: getSelectedLocationId(state),
    stopTypeId: getSelectedStopTypeId(state) ?? Object.values(getAllStopTypes(state))[0]?.id,
    isBusy: isAddingStop(state),
  }))
  if (isBusy || routeId === undefined || locationId === undefined || stopTypeId === undefined) return
  const time = yield* askWhereItMatters()
  if (yield* read(isOver, routeId)) return
  const place = { routeId, locationId, stopTypeId }
  const stopKey =
    (yield* read((state: RootState) => getUnansweredStopKey(state, place))) ?? createId().slice(0, 12)
  const stop = { ...place, stopKey, ...time }
  return (yield* read(isConnected))
    ? requestApiCall('addStop', stop, ADD_STOP)
    : pushItem('addStop', stop, ADD_STOP_OFFLINE)
}

function* cloneStops(stopKeys: readonly string[]) {
  const routeId = yield* read(getActiveRouteId)
  if (routeId === undefined || stopKeys.length === 0 || (yield* read(isPending, 'cloneStop'))) return
  const time = yield* askWhereItMatters()
  // What the office hears of the first visit only later would count for the second one.
  if (!(yield* flushQueueBeforeRouteAction()) || (yield* read(isOver, routeId))) return
  return ({ state }: Now) =>
    stopKeys.map(key =>
      requestApiCall('cloneStop', { ...createCloneRequest(state, routeId, key), ...time }, CLONE_STOP),
    )
}

interface NewStop {
  readonly routeId: Id
  readonly key?: string
  readonly isClone?: boolean
}

/** The driver has gone on to another stop before the new one was there. */
const isAtAnotherStop = (state: RootState) =>
  isPageOpen(state, 'StopArrivalDetailsPage') &&
  getSelectedStopKeys(state).length > 0 &&
  !isSelectedStopDone(state)

/** The new stop above the list, and above it what's left on the truck: it may be for this customer. */
const openNewStop =
  ({ routeId, key, isClone = false }: NewStop) =>
  ({ state }: Now): Sendable => {
    // The answer may come after a logout, or on another route.
    if (!isLoggedIn(state) || getActiveRouteId(state) !== routeId) return []
    const open = getNavigationStackComponents(state)
    const list = open.indexOf('StopListPage')
    const toList = [...(list < 0 ? open : open.slice(0, list)), 'StopListPage'] as const
    const stop = getActiveStops(state).find(each => each.key === key)
    const tell = stop ? [] : notice('route.stop.comesLater')
    if (isAtAnotherStop(state)) return tell
    // Those that are served together come first.
    if (isOnBulkArrivalMode(state)) return [showPage('BulkArrivalPage'), selectStop(), tell]
    if (!stop) return [selectStop(), resetNavigation([...toList]), tell]
    const hasLeftovers = !isClone && getShortDeliveredLineItemsSize(state) > 0
    return [
      selectStop(stop),
      resetNavigation([
        ...toList,
        'StopArrivalDetailsPage',
        ...(hasLeftovers ? (['AddOrderPage'] as const) : []),
      ]),
    ]
  }

export const newStopRoutine = [
  every(ANNOUNCE_ADD_STOP, addStop),
  latest(CLONE_STOP_ANNOUNCED, ({ payload }) => cloneStops(payload)),
  latest([ADD_STOP.SUCCEEDED, ADD_STOP_OFFLINE.QUEUED], ({ payload: { args } }) =>
    openNewStop({ routeId: args.routeId, key: args.stopKey }),
  ),
  // Only at a place that was downloaded could the phone make the stop itself.
  every(
    ADD_STOP_OFFLINE.SUCCEEDED,
    ({ payload: { args } }) =>
      ({ state }: Now) =>
        getActiveStops(state).some(({ key }) => key === args.stopKey) ? undefined : syncRoute(),
  ),
  latest(CLONE_STOP.SUCCEEDED, ({ payload: { args } }) =>
    openNewStop({ routeId: args.routeId, key: args.newStopKey, isClone: true }),
  ),
  throttle(unlessTest(600, 20))(
    UPDATE_STOP_SEARCH,
    ({ payload: { query, lastPosition: { latitude = 0, longitude = 0 } = {} } }) =>
      ({ state }: Now) =>
        getDownloadLocationOffline(state) && !isConnected(state)
          ? undefined
          : requestApiCall('fetchLocationsNear', { query, latitude, longitude }, FETCH_LOCATIONS_NEAR),
  ),
] satisfies Routine
