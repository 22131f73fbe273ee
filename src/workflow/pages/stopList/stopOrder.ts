import { createSelector } from 'reselect'
import { pushItem } from '../../../calls/queue/actions'
import {
  deleteTemporaryNewOrderPendingStops,
  pendingStopsTabActions,
  SEND_STOPS_TO_REORDER,
  saveTemporaryNewOrderOfPendingStops,
  syncRoute,
} from '../../../route/actions'
import {
  getActiveRouteId,
  getAllStops,
  getPendingStops,
  getTemporaryNewOrderOfPendingStopsByList,
} from '../../../route/selectors'
import type { Sendable } from '../../../store/sendable'
import type { RootState } from '../../../store/state'
import {
  allowBackButton,
  disableReorderPendingStopsByList,
  enableReorderPendingStopsByList,
} from '../../../ui/actions'
import { moveAndResequence, sortByKey } from '../../../util/collections'

// The driver puts the stops in another order, and sends it once it's right.

/** The pending rows in the driver's order. Stops that came meanwhile are the last ones. */
export const getReorderedStops = createSelector(
  [getPendingStops, getTemporaryNewOrderOfPendingStopsByList],
  (rows, order) => {
    const places = new Map(order.map(({ id }, place) => [id, place]))
    return sortByKey(rows, ({ id }) => places.get(id) ?? rows.length)
  },
)

/** Without a search: the place in the whole list counts. */
export const startReordering: Sendable = [
  pendingStopsTabActions.resetReducerState(),
  allowBackButton(false),
  enableReorderPendingStopsByList(),
]
export const endReordering: Sendable = [
  deleteTemporaryNewOrderPendingStops(),
  disableReorderPendingStopsByList(),
  allowBackButton(true),
]

export const moveStop =
  (from: number, to: number): Sendable =>
  ({ state }) => {
    const ids = getReorderedStops(state).map(({ id }) => ({ id }))
    return saveTemporaryNewOrderOfPendingStops(moveAndResequence(ids, from, to))
  }

/** The numbers of all stops: those that are done keep theirs, and stops that aren't listed now follow the others. */
function numberStops(state: RootState) {
  const stops = getAllStops(state)
  const done = stops.filter(({ actualSequenceNum }) => actualSequenceNum)
  const listed = getReorderedStops(state).flatMap(({ stopKeys }) => stopKeys)
  const places = new Map(listed.map((key, place) => [key, place]))
  const open = sortByKey(
    stops.filter(stop => !done.includes(stop)),
    ({ key }) => places.get(key) ?? listed.length,
  )
  return [...done, ...open].map(({ key, actualSequenceNum }, place) => ({
    key,
    plannedSequenceNum: actualSequenceNum || place + 1,
  }))
}

export const saveOrder: Sendable = ({ state }) => {
  const routeId = getActiveRouteId(state)
  const hasMoved = getTemporaryNewOrderOfPendingStopsByList(state).length > 0
  if (routeId === undefined || !hasMoved) return endReordering
  return [
    pushItem('sendStopsToReorder', { routeId, stops: numberStops(state) }, SEND_STOPS_TO_REORDER),
    syncRoute(true),
    endReordering,
  ]
}
