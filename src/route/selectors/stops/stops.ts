import { createSelector } from 'reselect'
import { byId } from '../../../server/answers'
import { deriveEach } from '../../../store/deriveEach'
import type { RootState } from '../../../store/state'
import { pickByIds } from '../../../util/collections'
import type { Id, Stop, StopType, Table } from '../../records'
import { SELF_BILLING_STOP_TYPE } from '../../rules/stopTypes'
import { extend } from '../tables/extend'
import type { JoinedStop, JoinedVisit } from '../tables/joined'
import { getAllLocations } from '../tables/places'
import { getResolveUnits } from '../tables/resolveUnits'
import {
  getAllStopTypes,
  getRawDriverAssignments,
  getRawDrivers,
  getRawEtaRoutes,
  getRawOrganizations,
  getRawRoute,
  getRawStopEtaListeners,
  getRawStops,
} from '../tables/tables'

const getVisits = deriveEach({
  items: createSelector([getRawStopEtaListeners], visits => Object.values(visits)),
  inputs: [getRawEtaRoutes, getRawOrganizations, getRawDriverAssignments, getRawDrivers],
  partsOf: (visit, routes, organizations, assignments, drivers) => {
    const route = routes[visit.route ?? '']
    const { driver } = assignments[route?.driverAssignments?.[0] ?? ''] ?? {}
    return {
      visit,
      driverUserName: drivers[driver ?? '']?.name ?? '',
      driverOrganization: organizations[route?.organization ?? '']?.description ?? '',
    }
  },
  make: ({ visit, ...visitor }): JoinedVisit => extend(visit, visitor),
})
const getVisitsById = createSelector([getVisits], (visits): Table<JoinedVisit> => byId(visits))

export const getAllStopEtaListeners = createSelector(
  [getRawStopEtaListeners, getRawOrganizations, getAllLocations, getRawEtaRoutes],
  (visits, organizations, locations, routes) =>
    Object.values(visits).map(visit => ({
      ...visit,
      location: locations[visit.location ?? ''],
      organization: organizations[routes[visit.route ?? '']?.organization ?? ''],
    })),
)

const NO_IDS: readonly Id[] = []
/** The stops of the route as they're kept, in the order of its list. */
export const getStopsOfRoute = createSelector(
  [(state: RootState) => getRawRoute(state)?.stops ?? NO_IDS, getRawStops],
  (ids, stops): readonly Stop[] => pickByIds(stops, ids),
)

const NO_TYPE: Partial<StopType> = {}
const getJoinedStops = deriveEach({
  items: getStopsOfRoute,
  inputs: [getAllLocations, getAllStopTypes, getVisitsById, getResolveUnits],
  partsOf: (stop, locations, stopTypes, visits, resolveUnits) => ({
    stop,
    location: locations[stop.location ?? ''],
    stopType: stopTypes[stop.stopType ?? ''],
    stopEtaListeners: stop.stopEtaListeners && pickByIds(visits, stop.stopEtaListeners),
    resolveUnits,
  }),
  make: ({ stop, location, stopType = NO_TYPE, stopEtaListeners, resolveUnits }): JoinedStop =>
    extend(stop, resolveUnits(stop, 'Config'), { location, stopType, stopEtaListeners }),
})

interface Sequenced {
  readonly actualSequenceNum?: number
  readonly plannedSequenceNum?: number
}
const getPlace = ({ actualSequenceNum, plannedSequenceNum }: Sequenced): number =>
  actualSequenceNum || (plannedSequenceNum ?? Number.MAX_SAFE_INTEGER)
/** As they're done, and then as they're planned. */
export const inSequence = <Item extends Sequenced>(stops: readonly Item[]): readonly Item[] =>
  [...stops].sort((one, other) => getPlace(one) - getPlace(other))

/** The stops of the route in the order of the stop list. */
export const getAllStops = createSelector([getJoinedStops], inSequence)

export const isSelfBillingStop = ({ stopType }: { readonly stopType?: Partial<StopType> }): boolean =>
  stopType?.type === SELF_BILLING_STOP_TYPE

export const getAllVisibleStopTypes = createSelector([getAllStopTypes], stopTypes =>
  Object.values(stopTypes).filter(({ visibleToDriver }) => visibleToDriver),
)
export const getSelfBillingStopType = (state: RootState): StopType | undefined =>
  Object.values(getAllStopTypes(state)).find(({ type }) => type === SELF_BILLING_STOP_TYPE)
