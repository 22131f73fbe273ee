import { ASSIGN_DRIVER } from '../driver/actions'
import { mergeStored } from '../persistence/record'
import type { Position } from '../platform/phone/calls'
import type { Id, RouteStatus, Table } from '../server/records'
import { LOGIN_OFFLINE } from '../session/security/actions'
import { createReducer, on, replaceOn } from '../store/reducer'
import { ROUTE_LOAD_SUBMITTED } from '../ui/actions'
import type { RouteView } from './actions'
import {
  ASSIGN_EQUIPMENT,
  CHANGED_FILTER,
  CHANGED_ROUTE_VIEW_DATE,
  CLEARED_ROUTE_VIEWS_NOT_FOUND,
  CREATE_TRAILVIEW_ROUTE,
  FETCH_ROUTE_VIEW_STOPS,
  FETCH_ROUTE_VIEWS,
  FETCH_STARTED_ROUTE_VIEWS,
  READ_GPS_ROUTE_ORIGIN,
  RESET_ROUTE_VIEW_REDUCER_STATE,
  RETRY_READ_GPS_ROUTE_ORIGIN,
  ROUTE_SELECTION_CHANGED,
  UPDATED_ROUTE_VIEW_STATUS,
} from './actions'

interface RouteViewState {
  readonly isFetchingRouteViews: boolean
  /** Since a login without the server nobody has asked it what the driver has begun on another phone. */
  readonly isStartedRouteUnknown?: boolean
  /** By the id of the route. */
  readonly routeViews: Table<RouteView>
  readonly routeViewSelected?: RouteView
  /** The route that began without a plan. The server doesn't say so again. */
  readonly routeBuiltOnTheGo?: Id
  /** The route that the driver asked for last, where routes have to be named. */
  readonly submittedRouteKey?: string
  readonly filter: string
  readonly dateFilter?: string
  readonly routesNotFound: boolean
  /** Where a route that's built on the go begins. */
  readonly trailviewCoordinates?: Position
}

const initialState: RouteViewState = {
  isFetchingRouteViews: false,
  routeViews: {},
  filter: '',
  routesNotFound: false,
}

/** The one that the driver selected, or else the first that's offered. */
export const getActive = ({ routeViewSelected, routeViews }: RouteViewState): RouteView | undefined =>
  routeViewSelected ?? Object.values(routeViews)[0]

/** A selection that isn't offered any more would have another route loaded than the one that's shown. */
const takeOffers = (
  state: RouteViewState,
  routeViews: Table<RouteView> = {},
  isSearch = true,
): RouteViewState => ({
  ...state,
  routeViews,
  routeViewSelected: routeViews[state.routeViewSelected?.route.id ?? ''] && state.routeViewSelected,
  isFetchingRouteViews: false,
  trailviewCoordinates: undefined,
  routesNotFound: isSearch && Object.keys(routeViews).length === 0,
})

/** The active one becomes the selected one. */
const assign = (state: RouteViewState, assigned: Partial<RouteView>): RouteViewState => {
  const active = getActive(state)
  return active ? { ...state, routeViewSelected: { ...active, ...assigned } } : state
}

const withStatus = (routeView: RouteView, status: RouteStatus): RouteView => ({
  ...routeView,
  route: { ...routeView.route, status },
})

export const reducer = createReducer<RouteViewState>(
  initialState,
  on(
    [FETCH_ROUTE_VIEWS.REQUESTED, FETCH_STARTED_ROUTE_VIEWS.REQUESTED, CREATE_TRAILVIEW_ROUTE.REQUESTED],
    state => {
      state.isFetchingRouteViews = true
      state.routesNotFound = false
    },
  ),
  replaceOn(FETCH_ROUTE_VIEWS.SUCCEEDED, (state, { data }) => takeOffers(state, data)),
  replaceOn(CREATE_TRAILVIEW_ROUTE.SUCCEEDED, (state, { data }) => ({
    ...takeOffers(state, data),
    routeBuiltOnTheGo: Object.values(data)[0]?.route.id,
  })),
  replaceOn(FETCH_STARTED_ROUTE_VIEWS.SUCCEEDED, (state, { args, data }) =>
    takeOffers({ ...state, isStartedRouteUnknown: false }, data, !args.fetchedFromLogin),
  ),
  on(LOGIN_OFFLINE, state => {
    state.isStartedRouteUnknown = true
  }),
  // Whether there are any, nobody knows then: a notice says what went wrong.
  on([FETCH_ROUTE_VIEWS.FAILED, FETCH_STARTED_ROUTE_VIEWS.FAILED, CREATE_TRAILVIEW_ROUTE.FAILED], state => {
    state.isFetchingRouteViews = false
  }),
  replaceOn(FETCH_ROUTE_VIEW_STOPS.SUCCEEDED, (state, { args: { routeId }, data: stops }) => {
    const routeView = state.routeViews[routeId]
    if (!routeView) return state
    const withStops = { ...routeView, route: { ...routeView.route, stops } }
    return { ...state, routeViews: { ...state.routeViews, [routeId]: withStops } }
  }),
  replaceOn([READ_GPS_ROUTE_ORIGIN.SUCCEEDED, RETRY_READ_GPS_ROUTE_ORIGIN.SUCCEEDED], (state, { data }) =>
    data === -1 ? state : { ...state, trailviewCoordinates: data },
  ),

  on(ROUTE_LOAD_SUBMITTED, (state, routeKey) => {
    state.submittedRouteKey = routeKey
  }),
  on(CHANGED_FILTER, (state, text = '') => {
    state.filter = text.trim()
  }),
  on(CHANGED_ROUTE_VIEW_DATE, (state, date) => {
    state.dateFilter = date
  }),
  replaceOn(ROUTE_SELECTION_CHANGED, (state, { routeView, selection }) => ({
    ...state,
    routeViewSelected: selection ? routeView : undefined,
  })),
  replaceOn(ASSIGN_DRIVER.SUCCEEDED, (state, { args }) => assign(state, { primaryDriver: args.driver })),
  replaceOn(ASSIGN_EQUIPMENT.SUCCEEDED, (state, { args }) =>
    assign(state, { primaryEquipment: args.equipment }),
  ),
  replaceOn(UPDATED_ROUTE_VIEW_STATUS, (state, { routeId, status }) => {
    const { routeViews, routeViewSelected } = state
    const routeView = routeViews[routeId]
    return {
      ...state,
      routeViews: routeView ? { ...routeViews, [routeId]: withStatus(routeView, status) } : routeViews,
      routeViewSelected:
        routeViewSelected?.route.id === routeId ? withStatus(routeViewSelected, status) : routeViewSelected,
    }
  }),
  on(CLEARED_ROUTE_VIEWS_NOT_FOUND, state => {
    state.routesNotFound = false
  }),
  on(RESET_ROUTE_VIEW_REDUCER_STATE, () => initialState),
)

/** A search dies with the page. */
export const toStored = (state: RouteViewState): RouteViewState => ({ ...state, isFetchingRouteViews: false })

/** Older apps stored an empty record when nothing was selected. */
export function restore(initial: RouteViewState, stored: unknown): RouteViewState {
  const { routeViewSelected, ...state } = mergeStored(initial, stored)
  return routeViewSelected?.route ? { ...state, routeViewSelected } : state
}

declare module '../store/state' {
  interface RootState {
    readonly routeView: ReturnType<typeof reducer>
  }
}
