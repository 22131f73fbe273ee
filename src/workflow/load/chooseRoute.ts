import { requestApiCall } from '../../calls/connectivity/actions'
import { hasRouteItemInQueue } from '../../calls/queue/selectors'
import {
  CRITERIA_DRIVER,
  CRITERIA_DRIVER_AND_EQUIPMENT,
  CRITERIA_EQUIPMENT,
  CRITERIA_ROUTE,
} from '../../configuration/constants'
import { getRouteListCriteria, getSimplifiedVlDriverWorkflow } from '../../configuration/selectors'
import { ASSIGN_DRIVER } from '../../driver/actions'
import { getDriverUsername } from '../../driver/selectors'
import { getActiveEquipment, getAllEquipment } from '../../equipment/selectors'
import type { FormHandle } from '../../kit/useFormHandle'
import { isOnFirstLoginPage, logOutInPlace } from '../../login/firstPage'
import { formAsyncValidation } from '../../login/form/actions'
import { equipmentFieldCheck } from '../../login/form/fieldChecks'
import { TRY_TO_CONTINUE_LOADING } from '../../login/qrcode/actions'
import { FETCH_ROUTE_DETAILS, FETCH_ROUTE_PATH, REOPEN_ROUTE } from '../../route/actions'
import { NOT_STARTED } from '../../route/routeStatus'
import { getActiveRouteId, getNeededAssignment, isRouteUnderWay } from '../../route/selectors'
import {
  ASSIGN_EQUIPMENT,
  CREATE_TRAILVIEW_ROUTE,
  changeRouteSelection,
  EQUIPMENT_LOAD_SUBMITTED,
  FETCH_ROUTE_VIEW_STOPS,
  FETCH_ROUTE_VIEWS,
  FETCH_ROUTE_VIEWS_BY_CRITERIA,
  FETCH_STARTED_ROUTE_VIEWS,
  fetchRouteViewsByCriteria,
  ROUTE_SELECTION_SUBMITTED,
} from '../../routeView/actions'
import { getActiveRouteViewId, getRouteViews, getSubmittedRouteKey } from '../../routeView/selectors'
import type { ArgsOf } from '../../server/callServer'
import { isLoggedIn } from '../../session/security/selectors'
import { read } from '../../store/effects'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import {
  clearQueuePopupActions,
  goForwardToNavigation,
  pushNavigation,
  ROUTE_LOAD_SUBMITTED,
  routeAssignmentPopupActions,
  showPage,
  submitRouteLoad,
} from '../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import { isOnPage, isPageOpen } from '../../ui/selectors'
import { requestRouteDetails } from './requestRouteDetails'

/** The driver has typed a truck, and it was looked up. */
const chooseTruck =
  (routeKey?: string) =>
  ({ state }: Now): Sendable => {
    if (!isLoggedIn(state)) return []
    const found = Object.keys(getAllEquipment(state)).length
    return [
      hasRouteItemInQueue(state) ? clearQueuePopupActions.showPopUp() : [],
      found === 1 ? fetchRouteViewsByCriteria(routeKey) : [],
      found > 1 ? showPage('EquipmentSelectionPage') : [],
    ]
  }

const SEARCHES = {
  [CRITERIA_ROUTE]: 'fetchRouteViewsByKey',
  [CRITERIA_DRIVER]: 'fetchRouteViewsByDriver',
  [CRITERIA_EQUIPMENT]: 'fetchRouteViewsByEquipment',
  [CRITERIA_DRIVER_AND_EQUIPMENT]: 'fetchRouteViewsByDriverAndEquipment',
} as const
const DEFAULT_SEARCH = 'fetchRouteViewsByDriverOrEquipment'
type Search = (typeof SEARCHES)[keyof typeof SEARCHES] | typeof DEFAULT_SEARCH

/** The login found routes that are under way already. No search does: they're asked for as the login did. */
const isChoosingStarted = (state: RootState) =>
  isOnPage(state, 'RouteSelectionPage') &&
  Object.values(getRouteViews(state)).some(({ route }) => route.status !== NOT_STARTED)

const findStartedRoutes = ({ state }: Now) => {
  const login = getDriverUsername(state) ?? ''
  return requestApiCall('fetchStartedRouteViews', { login }, FETCH_STARTED_ROUTE_VIEWS)
}

/** Each search takes what it needs of the arguments. What isn't known finds nothing. */
const findRoutes =
  (routeKey?: string) =>
  ({ state }: Now): Sendable => {
    if (isChoosingStarted(state)) return findStartedRoutes
    const search: Search =
      (SEARCHES as Partial<Record<string, Search>>)[getRouteListCriteria(state)] ?? DEFAULT_SEARCH
    return requestApiCall<Search, ArgsOf<Search>>(
      search,
      {
        routeId: routeKey ?? getSubmittedRouteKey(state) ?? '',
        login: getDriverUsername(state) ?? '',
        equipmentId: getActiveEquipment(state).id ?? 0,
      },
      FETCH_ROUTE_VIEWS,
    )
  }

/** The load page shows it by itself. */
const tellNothingFound = ({ state }: Now): Sendable =>
  isOnPage(state, 'EquipmentSelectionPage') ? notice('loader.routes.not.found', NOTIFICATION_TYPE_ERROR) : []

/** Loads the only route that was found, or has the driver choose. */
function chooseRoute({ state }: Now, ifNone: Sendable = tellNothingFound): Sendable {
  // The answer may come after a logout, or to a second tap when the route has already started.
  if (!isLoggedIn(state) || isRouteUnderWay(state)) return []
  const [found, ...others] = Object.values(getRouteViews(state))
  if (!found) return ifNone
  if (others.length > 0) {
    // After a login the way back from the choice isn't there yet.
    return isPageOpen(state, 'RouteLoadPage')
      ? showPage('RouteSelectionPage')
      : goForwardToNavigation(['RouteLoadPage', 'RouteSelectionPage'])
  }
  // The truck of a route under way has to be named first: the load page asks for it.
  return found.route.status === NOT_STARTED || found.primaryEquipment ? checkAssignment : []
}

/** A route that is someone else's, or another truck's, is loaded once the driver has taken it over. */
const checkAssignment = ({ state }: Now): Sendable =>
  getNeededAssignment(state) ? routeAssignmentPopupActions.showPopUp() : loadRoute

const assignEquipment = ({ state }: Now): Sendable => {
  const { id, ...equipment } = getActiveEquipment(state)
  return id === undefined
    ? []
    : requestApiCall(
        'assignEquipment',
        { routeId: getActiveRouteViewId(state), equipment: { ...equipment, id } },
        ASSIGN_EQUIPMENT,
      )
}

/** The driver has been assigned to the route. Now the truck follows if it must, or else the load. */
const afterDriverAssigned = ({ state }: Now): Sendable => {
  const needed = getNeededAssignment(state)
  if (!needed) return loadRoute
  return needed === 'equipment' ? assignEquipment : []
}

const loadRoute = ({ state }: Now): Sendable => {
  const routeId = getActiveRouteViewId(state)
  return routeId === undefined
    ? []
    : [
        requestApiCall('fetchRoutePath', { routeId }, FETCH_ROUTE_PATH),
        // The warehouse may have changed what is on the truck since the driver loaded the route before.
        requestRouteDetails(false, { hasLoadedRouteBefore: false }),
      ]
}

/** Not while a route is still loaded: at the end of the day this page opens shortly before the logout. */
const mayLoadWithoutTap = (state: RootState) =>
  getSimplifiedVlDriverWorkflow(state) &&
  isOnPage(state, 'RouteLoadPage') &&
  getActiveRouteId(state) === undefined

/** In the simplified workflow each truck has its driver's login for a key, so nobody has to type one. */
function* loadWithoutTap(form: FormHandle) {
  const equipment = yield* read(getDriverUsername)
  if (!equipment || !(yield* read(mayLoadWithoutTap))) return
  form.setValue('equipment', equipment)
  return formAsyncValidation(
    equipmentFieldCheck({ form, equipment, afterSuccessAsyncValidation: submitRouteLoad() }),
  )
}

/** From what the driver typed to the request for the route. What happens when it comes stands in `followLoad`. */
export const routeLoadRoutine = [
  latest(ROUTE_LOAD_SUBMITTED, ({ payload }) => chooseTruck(payload)),
  latest(TRY_TO_CONTINUE_LOADING, ({ payload }) => loadWithoutTap(payload)),
  latest(FETCH_ROUTE_VIEWS_BY_CRITERIA, ({ payload }) => findRoutes(payload)),
  latest(REOPEN_ROUTE.SUCCEEDED, ({ payload: { args } }) =>
    requestApiCall<'fetchRouteViewsById', ArgsOf<'fetchRouteViewsById'>>(
      'fetchRouteViewsById',
      { routeId: args.routeId },
      FETCH_ROUTE_VIEWS,
    ),
  ),
  // A colleague may have begun the route that the driver takes over.
  latest(FETCH_ROUTE_VIEWS.SUCCEEDED, () => now => chooseRoute(now, findStartedRoutes)),
  latest(FETCH_STARTED_ROUTE_VIEWS.SUCCEEDED, () => now => chooseRoute(now)),
  latest(ROUTE_SELECTION_SUBMITTED, () => checkAssignment),
  latest(EQUIPMENT_LOAD_SUBMITTED, () => assignEquipment),
  latest(ASSIGN_DRIVER.SUCCEEDED, () => afterDriverAssigned),
  latest([ASSIGN_EQUIPMENT.SUCCEEDED, CREATE_TRAILVIEW_ROUTE.SUCCEEDED], () => loadRoute),

  // A login that was to go on with a route ends here. Who is asked for the password at work stays there.
  latest(
    FETCH_ROUTE_DETAILS.FAILED,
    () =>
      ({ state }: Now) =>
        isOnFirstLoginPage(state) ? logOutInPlace() : undefined,
  ),

  // A look at the stops of a route before it's loaded. By now the driver may have loaded another one.
  latest(FETCH_ROUTE_VIEW_STOPS.SUCCEEDED, ({ payload: { args } }) => ({ state }: Now) => {
    const routeView = getRouteViews(state)[args.routeId]
    return routeView && isOnPage(state, 'RouteSelectionPage')
      ? [changeRouteSelection(routeView, true), pushNavigation('StopListPage')]
      : undefined
  }),
] satisfies Routine
