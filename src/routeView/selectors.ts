import { createSelector } from 'reselect'
import type { Id, StopRecord, Table } from '../server/records'
import type { RootState } from '../store/state'
import type { RouteView } from './actions'
import { getActive } from './reducer'

const NO_STOPS: Table<StopRecord> = {}

export const isFetchingRouteViews = ({ routeView }: RootState): boolean => routeView.isFetchingRouteViews
export const isStartedRouteUnknown = ({ routeView }: RootState) => routeView.isStartedRouteUnknown
export const isRoutesNotFound = ({ routeView }: RootState): boolean => routeView.routesNotFound
export const getSubmittedRouteKey = ({ routeView }: RootState) => routeView.submittedRouteKey
export const getFilter = ({ routeView }: RootState): string => routeView.filter
export const getDateFilter = ({ routeView }: RootState) => routeView.dateFilter
export const getRouteViews = ({ routeView }: RootState): Table<RouteView> => routeView.routeViews
export const getSelectedRouteView = ({ routeView }: RootState) => routeView.routeViewSelected
export const getTrailviewCoordinates = ({ routeView }: RootState) => routeView.trailviewCoordinates

/** The route that would be loaded now. */
export const getActiveRouteView = ({ routeView }: RootState) => getActive(routeView)
export const getActiveRouteViewId = (state: RootState): Id | undefined => getActiveRouteView(state)?.route.id
/** The route began without a plan: it ends when the driver says so, not when its stops are done. */
export const isBuiltOnTheGo = (state: RootState): boolean => {
  const { routeBuiltOnTheGo } = state.routeView
  return routeBuiltOnTheGo !== undefined && routeBuiltOnTheGo === getActiveRouteViewId(state)
}
export const getActiveRouteViewTotalStops = (state: RootState): number =>
  getActiveRouteView(state)?.route.totalStops ?? 0
export const getActiveRouteViewStops = (state: RootState): Table<StopRecord> =>
  getActiveRouteView(state)?.route.stops ?? NO_STOPS

/** The driver looks for a route by its key, its name or its equipment, and may choose a day. */
export const getFilteredRouteViews = createSelector(
  [getRouteViews, getFilter, getDateFilter],
  (routeViews, filter, dateFilter): readonly RouteView[] => {
    const text = filter.toUpperCase()
    return Object.values(routeViews).filter(
      ({ route, primaryEquipment }) =>
        (!dateFilter || route.date?.startsWith(dateFilter)) &&
        [route.key, route.description, primaryEquipment?.key].some(field =>
          (field ?? '').toUpperCase().includes(text),
        ),
    )
  },
)

export const makeIsRouteSelectedSelector =
  () =>
  (state: RootState, { routeView }: { readonly routeView: RouteView }): boolean =>
    getSelectedRouteView(state)?.route.id === routeView.route.id
