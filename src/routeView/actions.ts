import { createPlainActions } from '../fragments/plainActions'
import type {
  GPS,
  GPS_GET_LAST_KNOWN_POSITION_FUNCTION,
  PhoneCallArgs,
  Position,
} from '../platform/phone/calls'
import { createAnswers } from '../server/callSet'
import type { RouteViewRecord } from '../server/operations/routeViews'
import type { Id, Ref, RouteStatus, StopRecord, Table } from '../server/records'
import { createRequestActionSet } from '../store/requestActionSet'

/** A route that the driver may load. */
export interface RouteView extends RouteViewRecord {
  readonly route: RouteViewRecord['route'] & { readonly stops?: Table<StopRecord> }
  /** Who was assigned to it on this phone. */
  readonly primaryDriver?: Ref
}

const answers = createAnswers('routeView')
const define = createPlainActions('routeView')

/** Answers any of the calls that look for routes: by key, by driver, by equipment … */
export const FETCH_ROUTE_VIEWS = createRequestActionSet<never, Table<RouteViewRecord>>(
  'routeView',
  'FETCH_ROUTE_VIEWS',
)
export const FETCH_STARTED_ROUTE_VIEWS = answers<
  'FETCH_STARTED_ROUTE_VIEWS',
  {
    /** Nobody looked for a route: to find none is no news. */
    readonly fetchedFromLogin?: boolean
  }
>('FETCH_STARTED_ROUTE_VIEWS')
export const FETCH_ROUTE_VIEW_STOPS = answers('FETCH_ROUTE_VIEW_STOPS')

/** Where a route that's built on the go begins; -1 stands for no position. */
type Origin = Position | -1
type OriginArgs = PhoneCallArgs<typeof GPS, typeof GPS_GET_LAST_KNOWN_POSITION_FUNCTION>
export const READ_GPS_ROUTE_ORIGIN = createRequestActionSet<OriginArgs, Origin>(
  'routeView',
  'READ_GPS_ROUTE_ORIGIN',
)
export const RETRY_READ_GPS_ROUTE_ORIGIN = createRequestActionSet<OriginArgs, Origin>(
  'routeView',
  'RETRY_READ_GPS_ROUTE_ORIGIN',
)
export const CREATE_TRAILVIEW_ROUTE = answers('CREATE_TRAILVIEW_ROUTE')
/** Its texts say where it once stood: they never change. */
export const ASSIGN_EQUIPMENT = createAnswers('equipment')('ASSIGN_EQUIPMENT')
export const [ANNOUNCE_TRAILVIEW, announceTrailview] = define('ANNOUNCE_TRAILVIEW')

/** Looks for routes as the company's configuration says; with the key that was typed, where routes have to be named. */
export const [FETCH_ROUTE_VIEWS_BY_CRITERIA, fetchRouteViewsByCriteria] = define(
  'FETCH_ROUTE_VIEWS_BY_CRITERIA',
  (routeKey?: string) => routeKey,
)
export const [CHANGED_FILTER, changeFilter] = define('CHANGED_FILTER', (text?: string) => text)
export const [CHANGED_ROUTE_VIEW_DATE, changeRouteViewDateFilter] = define(
  'CHANGED_ROUTE_VIEW_DATE',
  (date?: string) => date,
)
export const [ROUTE_SELECTION_CHANGED, changeRouteSelection] = define(
  'ROUTE_SELECTION_CHANGED',
  (routeView: RouteView, selection: boolean) => ({ routeView, selection }),
)
export const [ROUTE_SELECTION_SUBMITTED, submitRouteSelection] = define('ROUTE_SELECTION_SUBMITTED')
export const [EQUIPMENT_LOAD_SUBMITTED, submitEquipmentLoad] = define('EQUIPMENT_LOAD_SUBMITTED')
export const [UPDATED_ROUTE_VIEW_STATUS, updateRouteViewStatus] = define(
  'UPDATED_ROUTE_VIEW_STATUS',
  (routeId: Id, status: RouteStatus) => ({ routeId, status }),
)
export const [RESET_ROUTE_VIEW_REDUCER_STATE, resetRouteViewReducerState] = define(
  'RESET_ROUTE_VIEW_REDUCER_STATE',
)
export const [CLEARED_ROUTE_VIEWS_NOT_FOUND, clearRouteViewsNotFound] = define('CLEAR_ROUTE_VIEWS_NOT_FOUND')
