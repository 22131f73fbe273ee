/*
 * Answers the calls a driver's phone makes about a route as a whole: loading it, creating one
 * without a plan, assigning people and equipment, and moving it from start to completion. The
 * exported table ties each operation name to a path, a handler and the body fields it requires.
 * Handlers look records up in the shared data and change them in place, so a later load shows what
 * earlier calls did. The four progress calls come from one factory and depend on the order of the
 * status list.
 */
import { later, makeRoute } from '../factory'
import { conflict } from '../failures'
import { encodePath, pathOf } from '../geography'
import { ask, byId, get, type Operations, post, remove, routeOf, type ServerCall } from '../operation'
import type { Driver, Equipment, Ref, RouteStatus, Time } from '../records'
import { loadRoute, type RouteLoad } from '../routeLoad'
import { filterOf } from './queries'

/**
 * The order carries meaning: step compares positions in this list, so a status inserted or moved
 * here changes which steps are refused.
 */
const STATUSES: readonly RouteStatus[] = [
  'NOT_STARTED',
  'STARTED',
  'DEPARTED_ORIGIN',
  'ARRIVED_ORIGIN',
  'COMPLETED',
]

/** Moves a route on and notes what came with it; a step that was taken before is refused. */
const step = <Field extends string>(path: string, status: RouteStatus, time: Field) =>
  post<Record<Field, Time>>(
    `/Route/:routeId/${path}`,
    call => {
      const route = routeOf(call)
      // Equal positions are refused too, which catches a repeated call. From STARTED (1),
      // departing (2) passes; sent again, 2 >= 2 is a conflict. Skipping ahead is allowed:
      // NOT_STARTED (0) may go straight to COMPLETED (4).
      if (STATUSES.indexOf(route.status) >= STATUSES.indexOf(status))
        throw conflict(`Route ${route.key} is ${route.status}`)
      // The status comes last, so it wins over any status in the body.
      Object.assign(route, call.body, { status })
    },
    [time],
  )

/**
 * Goes back to position 2 in STATUSES, so arriving (3) and completing (4) are accepted again.
 * Their old times are cleared, while start and departure stay.
 */
function reopen(call: ServerCall) {
  Object.assign(routeOf(call), {
    status: 'DEPARTED_ORIGIN',
    actualArrival: undefined,
    actualComplete: undefined,
  })
}

function load({ data, body, isTerse }: ServerCall<RouteLoad>) {
  const route = byId('Route', data.routes, body.routeId)
  const enabled = route.proactiveRouteOptConfig !== undefined
  return {
    route: loadRoute(route, body, isTerse),
    featureStates: [{ name: 'PROACTIVE_ROUTE_OPTIMIZATION', enabled }],
  }
}

interface TrailviewRoute {
  actualStart: Time
  origLatitude: number
  origLongitude: number
  driverAssignments: { driver: Ref }[]
  equipmentAssignments: { equipment: Ref }[]
}

/** A route that begins where the driver is, without a plan. */
function createTrailview({ data, body }: ServerCall<TrailviewRoute>) {
  const { actualStart, origLatitude, origLongitude } = body
  // The route starts out as already departed, so the start and departure steps are refused for it.
  // With no plan to name a destination, it ends where it began.
  const route = makeRoute(data, {
    plannedStart: actualStart,
    actualStart,
    actualDeparture: later(actualStart, 1),
    status: 'DEPARTED_ORIGIN',
    origLatitude,
    origLongitude,
    destLatitude: origLatitude,
    destLongitude: origLongitude,
    driverAssignments: body.driverAssignments.map(({ driver }) => ({
      id: data.nextId('routeDriver'),
      driver: byId('Driver', data.drivers, driver.id),
    })),
    equipmentAssignments: body.equipmentAssignments.map(({ equipment }) => ({
      id: data.nextId('routeEquipment'),
      equipment: byId('Equipment', data.equipment, equipment.id),
      principal: true,
    })),
  })
  // Drivers and equipment are looked up while the route is being built, so a lookup that throws
  // leaves no half-made route in the list.
  data.routes.push(route)
  return route
}

interface Assignment {
  route: Ref
}

/**
 * Ids from a path are strings, hence the conversion: '12' removes the item with id 12. An id that
 * matches nothing leaves the items as they were.
 */
const withoutId = <Item extends Ref>(items: readonly Item[], id: unknown) =>
  items.filter(item => item.id !== Number(id))

function assignDriver({ data, body }: ServerCall<Assignment & { driver: Ref }>) {
  const driver: Driver = byId('Driver', data.drivers, body.driver.id)
  const { driverAssignments } = byId('Route', data.routes, body.route.id)
  // The entry gets an id of its own, and unassign matches that one, not the driver's.
  driverAssignments.push({ id: data.nextId('routeDriver'), driver })
}

/**
 * The body is itself a list and each entry names its route, so one call can equip several routes.
 */
function assignEquipment({
  data,
  body,
}: ServerCall<readonly (Assignment & { equipment: Ref; principal: boolean })[]>) {
  for (const { route, equipment, principal } of body) {
    const assigned: Equipment = byId('Equipment', data.equipment, equipment.id)
    const { equipmentAssignments } = byId('Route', data.routes, route.id)
    equipmentAssignments.push({ id: data.nextId('routeEquipment'), equipment: assigned, principal })
  }
}

const unassign = (path: string, list: 'driverAssignments' | 'equipmentAssignments' | 'helperAssignments') =>
  remove(`/${path}/:id`, ({ data, params }) => {
    // The path names only the assignment, not its route, so every route is searched. Each gets a
    // new array in place of the old one.
    for (const route of data.routes) Object.assign(route, { [list]: withoutId<Ref>(route[list], params.id) })
  })

function assignHelper({ data, body }: ServerCall<Assignment & { helper: Ref }>) {
  const { helperAssignments } = byId('Route', data.routes, body.route.id)
  // A helper who is on the route already is answered with the existing assignment, so a repeated
  // call adds no second entry.
  const known = helperAssignments.find(({ helper }) => helper.id === body.helper.id)
  if (known) return known
  const assignment = {
    id: data.nextId('routeHelper'),
    helper: byId('Driver', data.drivers, body.helper.id),
  }
  helperAssignments.push(assignment)
  return assignment
}

export const routeOperations = {
  syncRouteByNotification: ask('/ApplicationLoadDriver', load, ['routeId'], {
    // Shares its path and handler with fetchRouteDetails; a body without locationsFilters is what
    // sets this call apart.
    appliesTo: ({ body }) => body.locationsFilters === undefined,
  }),
  fetchRouteDetails: ask('/ApplicationLoadDriver', load, ['routeId']),
  fetchRoutePath: get('/Route/:routeId/EncodedPath', call => encodePath(pathOf(routeOf(call)))),
  createTrailviewRoute: post('/Route/Trailview/Create', createTrailview, [
    'actualStart',
    'driverAssignments',
    'equipmentAssignments',
  ]),
  assignDriver: [
    filterOf('RouteDriver'),
    post('/RouteDriver', assignDriver, ['route', 'driver']),
    unassign('RouteDriver', 'driverAssignments'),
  ],
  assignEquipment: [
    filterOf('RouteEquipment'),
    post('/RouteEquipment/batch', assignEquipment),
    unassign('RouteEquipment', 'equipmentAssignments'),
  ],
  assignHelper: post('/RouteHelper', assignHelper, ['route', 'helper']),
  unassignHelper: unassign('RouteHelper', 'helperAssignments'),
  startRoute: step('Start', 'STARTED', 'actualStart'),
  departOrigin: step('DepartOrigin', 'DEPARTED_ORIGIN', 'actualDeparture'),
  arriveDestination: step('ArriveDestination', 'ARRIVED_ORIGIN', 'actualArrival'),
  completeRoute: step('Complete', 'COMPLETED', 'actualComplete'),
  reopenRoute: post('/Route/ReopenRoute/:routeId', reopen),
  sendRouteDelay: post<{ delayReason: Ref; delayMinutes: number; delayType: string } & Assignment>(
    '/RouteDelay',
    ({ data, body }) => {
      // The report is only stored; the route and its planned times stay as they are.
      data.submissions.delays.push(body)
    },
    ['route', 'delayReason', 'delayMinutes', 'delayType'],
  ),
} satisfies Operations
