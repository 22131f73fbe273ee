import { createSelector } from 'reselect'
import { createItemsFilterSelectors } from '../../../fragments/itemsFilter'
import { getActiveRouteViewStops } from '../../../routeView/selectors'
import type { StopRecord } from '../../../server/records'
import { deriveEach } from '../../../store/deriveEach'
import type { RootState } from '../../../store/state'
import { groupBy, sortByKey } from '../../../util/collections'
import type { Id } from '../../records'
import { sumChildSizes } from '../../rules/sizeSums'
import { isStopInProgress, isStopPending } from '../../rules/stopStatus'
import { extend } from '../tables/extend'
import type { JoinedStop } from '../tables/joined'
import { stopField } from '../tables/read'
import { getRawTransports } from '../tables/tables'
import { getActiveRouteId, getLastStopIsDestination, getRouteIdToLoad } from './activeRoute'
import { getAllStops, inSequence, isSelfBillingStop } from './stops'
import { getActiveTransportIds, isOnActive } from './transports'

/** The stops that are the driver's work, in the order of the list. */
export const getActiveStops = createSelector([getAllStops, getActiveTransportIds], (stops, transportIds) =>
  stops.filter(({ transport }) => isOnActive(transportIds, transport)),
)
export const getActiveStopsSize = (state: RootState): number => getActiveStops(state).length

/** A row of the stop list. Stops that several transports make at one location share a row: it's one visit. */
export interface GroupedStop extends JoinedStop {
  /** Of all its stops, first those at which the driver is. All but orders, papers and sizes is that of the first. */
  readonly stopKeys: readonly string[]
  /** Only of pending stops; empty without a transport. */
  readonly transportKey?: string
}

/** Rows that are to become one. */
interface RowGroup {
  /** Of the first. */
  readonly id: Id
  readonly rows: readonly GroupedStop[]
}
type RowOrGroup = GroupedStop | RowGroup

const toRows = (
  isShown: (stop: JoinedStop) => boolean,
  getTransportKey: (stop: JoinedStop, transports: ReturnType<typeof getRawTransports>) => string | undefined,
) =>
  deriveEach({
    items: createSelector([getActiveStops], stops => stops.filter(isShown)),
    inputs: [getRawTransports],
    partsOf: (stop, transports) => ({ stop, transportKey: getTransportKey(stop, transports) }),
    make: ({ stop, transportKey }): GroupedStop => extend(stop, { stopKeys: [stop.key], transportKey }),
  })

/** Rows of one location become one when different transports go there. A second visit stays alone. */
function groupStopsByLocation(rows: readonly GroupedStop[]): readonly RowOrGroup[] {
  const locationOf = ({ redeliveryStop, transport, location }: GroupedStop) =>
    redeliveryStop || !transport ? undefined : location?.id
  const shared = [...groupBy(rows, locationOf)].flatMap(([location, group]) =>
    location && group.some(({ transport }) => transport !== group[0]?.transport)
      ? // The office may add one that comes before the visit under way.
        [sortByKey(group, row => (isStopInProgress(row) ? 0 : 1))]
      : [],
  )
  if (shared.length === 0) return rows
  return rows.flatMap(row => {
    const group = shared.find(others => others.includes(row))
    if (!group) return row
    return group[0] === row ? { id: row.id, rows: group } : []
  })
}

const mergeRows = (rows: readonly GroupedStop[]): GroupedStop =>
  rows.reduce((merged, row) => ({
    ...sumChildSizes(merged, [merged, row]),
    orders: [...(merged.orders ?? []), ...(row.orders ?? [])],
    // Those of an earlier visit go along to the next one.
    stopDocuments: [...new Set([...(merged.stopDocuments ?? []), ...(row.stopDocuments ?? [])])],
    stopKeys: [...merged.stopKeys, ...row.stopKeys],
  }))

const merged = (getRows: (state: RootState) => readonly RowOrGroup[]) =>
  deriveEach({
    items: getRows,
    inputs: [],
    partsOf: row => ({ rows: 'rows' in row ? row.rows : [row] }),
    make: ({ rows }) => mergeRows(rows),
  })

/** The rows of the visits that are still to come, before those of one location are made one. */
const getPendingStopsUnmerged = createSelector(
  [toRows(isStopPending, ({ transport }, transports) => transports[transport ?? '']?.key ?? '')],
  groupStopsByLocation,
)
export const getPendingStops = merged(getPendingStopsUnmerged)

const getDoneStopsUnmerged = createSelector(
  [
    toRows(
      stop => !isStopPending(stop) && !isSelfBillingStop(stop),
      () => undefined,
    ),
  ],
  groupStopsByLocation,
)
export const getDoneStops = merged(getDoneStopsUnmerged)

const getPendingStopsWithLocation = createSelector([getPendingStops], rows =>
  rows.filter(({ location }) => location),
)
export const getPendingStopsSize = (state: RootState): number => getPendingStops(state).length
export const getPendingStopsWithLocationSize = (state: RootState): number =>
  getPendingStopsWithLocation(state).length
export const getDoneStopsSize = (state: RootState): number => getDoneStops(state).length
export const hasPendingStops = (state: RootState): boolean => getPendingStopsSize(state) > 0
/** The list shows the stops of the selected loads; a route ends when all loads are done. */
export const hasOpenStops = (state: RootState): boolean =>
  hasPendingStops(state) || getAllStops(state).some(stop => isStopPending(stop) && !isSelfBillingStop(stop))
/** All is done, and the last visit was the destination itself: nobody has to drive back. */
export const wasLastStopDestination = (state: RootState): boolean =>
  getLastStopIsDestination(state) && !hasOpenStops(state)
/** The driver serves a customer, or several together, whatever page is open. */
export const hasStopsInProgress = (state: RootState): boolean => getPendingStops(state).some(isStopInProgress)

export const NO_STOP: Partial<GroupedStop> = {}
export const getNextPlannedStop = (state: RootState): Partial<GroupedStop> =>
  getPendingStops(state)[0] ?? NO_STOP
export const getNextPlannedStopWithLocation = (state: RootState): Partial<GroupedStop> =>
  getPendingStopsWithLocation(state)[0] ?? NO_STOP

/** Where the driver is billed for what is missing, and credited with what is left over. */
const getSelfBillingStop = createSelector(
  [getActiveStops],
  (stops): Partial<JoinedStop> => stops.find(isSelfBillingStop) ?? NO_STOP,
)
export const isSelfBillingForwarded = (state: RootState): boolean => getSelfBillingStop(state) !== NO_STOP

/** While another route is loaded, or none, the list shows what's known of the one that was chosen. */
export const isShowingRouteViewStops = (state: RootState): boolean =>
  getRouteIdToLoad(state) !== getActiveRouteId(state) &&
  Object.keys(getActiveRouteViewStops(state)).length > 0
const getSortedRouteViewStops = createSelector([getActiveRouteViewStops], stops =>
  inSequence(Object.values(stops)),
)
export const getPendingStopsToPendingStopsTab = (state: RootState): readonly (GroupedStop | StopRecord)[] =>
  isShowingRouteViewStops(state) ? getSortedRouteViewStops(state) : getPendingStops(state)

/** What "cancel all" means: stops at which the driver hasn't arrived. */
export const getStopsToBulkCancel = createSelector([getActiveStops], stops =>
  stops.filter(stop => isStopPending(stop) && !isStopInProgress(stop)).map(({ key }) => ({ key })),
)
/** While the driver moves stops about, the numbers that they'd get. */
export const getTemporaryNewOrderOfPendingStopsByList = createSelector(
  [stopField('temporaryNewOrderOfPendingStopsByList')],
  stops => sortByKey(Object.values(stops), ({ plannedSequenceNum = 0 }) => plannedSequenceNum),
)

export const doneStopsTabSelectors = createItemsFilterSelectors(stopField('doneStopsTab'), {
  getAllItems: getDoneStops,
  fields: [
    ['location', 'description'],
    ['location', 'key'],
  ],
})
export const pendingStopsTabSelectors = createItemsFilterSelectors(stopField('pendingStopsTab'), {
  getAllItems: getPendingStopsToPendingStopsTab,
  fields: [
    ['location', 'description'],
    ['location', 'key'],
  ],
})
export const reorderStopsPageSelectors = createItemsFilterSelectors(stopField('reorderStopsPage'), {
  getAllItems: getPendingStopsWithLocation,
  fields: [['location', 'description']],
})
