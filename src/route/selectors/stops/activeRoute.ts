import { createSelector } from 'reselect'
import { getDriverNextStop } from '../../../configuration/selectors'
import { getActiveRouteViewId, getActiveRouteViewTotalStops } from '../../../routeView/selectors'
import type { Time } from '../../../server/records'
import type { RootState } from '../../../store/state'
import { isPageOpen } from '../../../ui/selectors'
import { getDiffBetweenDates } from '../../../util/dates'
import { AGENDA, type AgendaItem } from '../../agenda'
import type { Id, Location, RouteStatus } from '../../records'
import { ARRIVED_ORIGIN, COMPLETED, DEPARTED_ORIGIN, NOT_STARTED, STARTED } from '../../routeStatus'
import { pickSizes } from '../../rules/sizes'
import type { JoinedRoute } from '../tables/joined'
import { routeField } from '../tables/read'
import { getResolveUnits } from '../tables/resolveUnits'
import { getLastSyncDate, getRawLocations, getRawOrganizations, getRawRoute } from '../tables/tables'

/** For this time a loaded route counts as up to date. */
const MIN_INTERVAL_FOR_ROUTE_SYNCS_IN_SECS = 300

export const getActiveRouteId = (state: RootState): Id | undefined => getRawRoute(state)?.id
export const getActiveRouteKey = (state: RootState) => getRawRoute(state)?.key
export const getActiveRouteStatus = (state: RootState): RouteStatus =>
  getRawRoute(state)?.status ?? NOT_STARTED

export const hasStartedRoute = (state: RootState): boolean => getActiveRouteStatus(state) !== NOT_STARTED
/** The driver has still to leave the depot. */
export const shouldLeaveDC = (state: RootState): boolean => getActiveRouteStatus(state) === STARTED
export const hasDepartedOrigin = (state: RootState): boolean =>
  getActiveRouteStatus(state) === DEPARTED_ORIGIN
export const hasArrivedAtOrigin = (state: RootState): boolean =>
  getActiveRouteStatus(state) === ARRIVED_ORIGIN

const NO_ROUTE: Partial<JoinedRoute> = {}
export const getActiveRoute = createSelector(
  [getRawRoute, getResolveUnits, getRawLocations, getRawOrganizations],
  (route, resolveUnits, locations, organizations): Partial<JoinedRoute> =>
    route
      ? {
          ...route,
          ...resolveUnits(route, 'Config'),
          origin: locations[route.origin ?? ''],
          destination: locations[route.destination ?? ''],
          organization: organizations[route.organization ?? ''],
        }
      : NO_ROUTE,
)

const NO_LOCATION: Partial<Location> = {}
/** Without fields while no route is loaded; a loaded one may lack its origin. */
export const getActiveRouteOrigin = (state: RootState): Partial<Location> | undefined => {
  const route = getRawRoute(state)
  return route ? getRawLocations(state)[route.origin ?? ''] : NO_LOCATION
}
export const getRouteOrganizationKey = (state: RootState) =>
  getRawOrganizations(state)[getRawRoute(state)?.organization ?? '']?.key

export const getActiveRoutePlannedSizes = createSelector([getRawRoute], route =>
  pickSizes(route ?? {}, ['plannedSize', 'plannedPickupSize']),
)
export const getActiveRouteTotalStops = (state: RootState): number =>
  getRawRoute(state)?.totalStops ?? getActiveRouteViewTotalStops(state)
export const getLastStopIsDestination = (state: RootState): boolean =>
  getRawRoute(state)?.lastStopIsDestination ?? false

export const getActualStartRoute = (state: RootState): Time => getRawRoute(state)?.actualStart ?? ''
export const getPlannedStartRoute = (state: RootState): Time => getRawRoute(state)?.plannedStart ?? ''
export const getActualCompleteRoute = (state: RootState): Time => getRawRoute(state)?.actualComplete ?? ''
export const getPlannedCompleteRoute = (state: RootState): Time => getRawRoute(state)?.plannedComplete ?? ''

/** Whether the server suggests which stop comes next. */
export const isForroEnabled = (state: RootState): boolean =>
  getDriverNextStop(state) || Object.keys(getRawRoute(state)?.proactiveRouteOptConfig ?? {}).length > 0
export const getProactiveRouteOptApplied = (state: RootState) => getRawRoute(state)?.proactiveRouteOptApplied

export function isRouteUpToDate(state: RootState, now: Time): boolean {
  const lastSync = getLastSyncDate(state)
  return (
    !isRouteDoubtful(state) &&
    Boolean(lastSync) &&
    getDiffBetweenDates(lastSync ?? '', now) <= MIN_INTERVAL_FOR_ROUTE_SYNCS_IN_SECS * 1000
  )
}

/** The route is of an earlier login, and wasn't loaded since. */
export const isRouteLeftOver = routeField('isLeftOver')
/** The driver works on the loaded route, and chooses no other one before its end. */
export const isRouteUnderWay = (state: RootState): boolean =>
  hasStartedRoute(state) &&
  getActiveRouteStatus(state) !== COMPLETED &&
  isPageOpen(state, 'RouteAtAGlancePage')
/** The route that a load brings. A search that is answered late may offer others, or none. */
export const getRouteIdToLoad = (state: RootState): Id | undefined =>
  (isRouteUnderWay(state) ? undefined : getActiveRouteViewId(state)) ?? getActiveRouteId(state)
/** Something was refused, and the reload that decides hasn't come yet. */
export const isRouteDoubtful = routeField('isDoubtful')
/** What became of the last answer that brought a route, for those who follow it. */
export const getLoadOutcome = routeField('loadOutcome')
/** Money that the driver hands back. */
export const getReturnedValue = routeField('returnedValue')
export const isReturnedValueSent = routeField('isReturnedValueSent')
/** 0: none. */
export const getRouteIdToReopen = routeField('lastCompletedRouteId')
export const getSavedLastCompletedRouteId = (state: RootState): boolean => getRouteIdToReopen(state) !== 0
export const isArrivingDestinationOrCompletingRoute = routeField('isArrivingDestinationOrCompletingRoute')
export const isArrivalRefused = routeField('isArrivalRefused')
export const getNextAgendaItem = ({ route }: RootState): AgendaItem | undefined =>
  AGENDA.find(item => route.agenda.includes(item))
export const isLeavingRoute = ({ route }: RootState): boolean => route.agenda.includes('leaveRoute')
/** The quantities of the delivered items are being computed. */
export const isLoadingDeliver = ({ route }: RootState): boolean => Boolean(route.deliveriesInWork)
