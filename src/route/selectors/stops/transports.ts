import { createSelector } from 'reselect'
import { deriveEach } from '../../../store/deriveEach'
import type { RootState } from '../../../store/state'
import { groupBy, idsOf, pickByIds } from '../../../util/collections'
import type { Id, RecordOf, Table } from '../../records'
import { sumChildSizes } from '../../rules/sizeSums'
import { extend } from '../tables/extend'
import { getAllManifests } from '../tables/goods'
import { getRawManifests, getRawOrders, getRawStops, getRawTransports } from '../tables/tables'
import { getActiveRouteId } from './activeRoute'
import { getStopsOfRoute } from './stops'

/** By route, then by transport. */
const getSelectedTransportsIds = ({ route }: RootState) => route.transport.transportsSelected
export const getTransportsFilter = ({ route }: RootState): string => route.transport.transportsFilter

const NOTHING_SELECTED: Table<true> = {}
const getSelection = (state: RootState): Table<true> =>
  getSelectedTransportsIds(state)[getActiveRouteId(state) ?? ''] ?? NOTHING_SELECTED

/** On which the driver works: the selected transports, or all. */
export const getActiveTransportIds = createSelector(
  [getRawTransports, getSelection],
  (transports, selection): ReadonlySet<Id> => {
    const ids = idsOf(Object.values(transports))
    const selected = ids.filter(id => selection[id])
    return new Set(selected.length > 0 ? selected : ids)
  },
)

/** Whether something belongs to the driver's work: it's on an active transport, or on none. */
export const isOnActive = (transportIds: ReadonlySet<Id>, transport: Id | undefined): boolean =>
  transportIds.size === 0 || !transport || transportIds.has(transport)

/** A transport with the ids of what it carries. */
export interface LoadedTransport extends RecordOf<'transports'> {
  readonly manifests: readonly Id[]
  readonly stops: readonly Id[]
  readonly orders: readonly Id[]
  readonly lineItems: readonly Id[]
}

const getContents = createSelector([getRawManifests, getRawStops], (manifests, stops) => ({
  manifests: groupBy(Object.values(manifests), ({ transport }) => transport),
  stops: groupBy(Object.values(stops), ({ transport }) => transport),
}))
export const getAllTransports = deriveEach({
  items: createSelector([getRawTransports], transports => Object.values(transports)),
  inputs: [getContents, getRawOrders],
  partsOf: (transport, contents, allOrders) => {
    const stops = contents.stops.get(transport.id) ?? []
    const orders = stops.flatMap(stop => stop.orders ?? [])
    return {
      transport,
      manifests: idsOf(contents.manifests.get(transport.id)),
      stops: idsOf(stops),
      orders,
      lineItems: pickByIds(allOrders, orders).flatMap(({ lineItems = [] }) => lineItems),
    }
  },
  make: ({ transport, ...contents }): LoadedTransport => extend(transport, contents),
})

const getSelectedTransports = createSelector([getAllTransports, getSelection], (transports, selection) =>
  transports.filter(({ id }) => selection[id]),
)
export const getActiveTransports = createSelector(
  [getAllTransports, getActiveTransportIds],
  (transports, ids) => transports.filter(({ id }) => ids.has(id)),
)
export const hasSelectedTransports = (state: RootState): boolean => getSelectedTransports(state).length > 0
/** Whether a selection leaves some out. */
export const hasPendingTransports = (state: RootState): boolean =>
  Object.keys(getRawTransports(state)).length > getActiveTransportIds(state).size

/** By what the driver typed, as it was typed. */
export const getFilteredTransports = createSelector(
  [getAllTransports, getTransportsFilter],
  (transports, filter) =>
    filter.trim() ? transports.filter(({ key = '' }) => key.includes(filter)) : transports,
)

interface TransportRow {
  readonly transport: { readonly id: Id }
}

export const makeIsTransportSelectedSelector =
  () =>
  (state: RootState, { transport }: TransportRow): boolean =>
    Boolean(getSelection(state)[transport.id])

const getManifestSizes = createSelector([getAllManifests], manifests => {
  const groups = groupBy(Object.values(manifests), ({ transport }) => transport?.id)
  return new Map([...groups].map(([id, items]) => [id, sumChildSizes({}, items)]))
})
const NO_MANIFESTS = sumChildSizes({}, [])
/** The quantities of all that was loaded onto the transport. */
export const makeGetTotalSizesFromTransport =
  () =>
  (state: RootState, { transport }: TransportRow) =>
    getManifestSizes(state).get(transport.id) ?? NO_MANIFESTS

/** To whose customers the driver has been: without them, their money would leave the day's sums. */
export const getVisitedTransportIds = createSelector([getStopsOfRoute], stops =>
  stops.flatMap(stop => (stop.actualArrival && stop.transport) || []),
)
/** One that was visited stays chosen. */
export const makeHasPendingStopsOnTransport =
  () =>
  (state: RootState, { transport }: TransportRow): boolean =>
    !getSelection(state)[transport.id] || !getVisitedTransportIds(state).includes(transport.id)
