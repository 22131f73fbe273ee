import { byId, byKey } from '../answers'
import { path, post, query } from '../operation'
import {
  ascending,
  type Condition,
  createFilters,
  descending,
  generateLocationFilters,
  generateSizesFilters,
  where,
} from '../query'
import type {
  DriverAssignmentRecord,
  HelperAssignmentRecord,
  Id,
  Named,
  RouteStatus,
  StopRecord,
  Table,
  Time,
} from '../records'
import type { EquipmentRecord } from './driver'

/** A route as it's offered to the driver, before it's loaded. */
export interface RouteViewRecord {
  readonly route: Named & {
    readonly date?: string
    readonly status?: RouteStatus
    readonly plannedStart?: Time
    readonly totalStops?: number
    readonly organization?: Named
    readonly driverAssignments?: readonly DriverAssignmentRecord[]
    readonly helperAssignments?: readonly HelperAssignmentRecord[]
    /** Built on the go. */
    readonly fromTrailview?: boolean
  }
  readonly primaryEquipment?: EquipmentRecord
}

const CRITERIA = createFilters(
  [
    'primaryEquipment.gpsProvider.id',
    'primaryEquipment.gpsUnitId',
    'primaryEquipment.id',
    'primaryEquipment.key',
    'route.date',
    'route.description',
    'route.driverAssignments.driver.id',
    'route.driverAssignments.driver.login',
    'route.driverAssignments.id',
    'route.helperAssignments.helper.id',
    'route.helperAssignments.helper.login',
    'route.helperAssignments.id',
    'route.id',
    'route.key',
    'route.organization.description',
    'route.organization.id',
    'route.organization.key',
    'route.plannedStart',
    'route.status',
    'route.totalStops',
  ],
  51,
)

const views = <Args>(conditions: (args: Args) => readonly Condition[]) =>
  query(
    'RouteView',
    CRITERIA,
    (args: Args) => ({
      sort: [descending('route.date'), ascending('route.key')],
      ...where(...conditions(args)),
    }),
    (found?: readonly RouteViewRecord[]) => byKey(found, ({ route }) => route?.id),
  )

interface OfDriver {
  readonly login: string
}
interface OfEquipment {
  readonly equipmentId: Id
}

const isNotStarted: Condition = { attr: 'route.status', eq: 'NOT_STARTED' }
const hasDriver = ({ login }: OfDriver): Condition => ({
  attr: 'route.driverAssignments.driver.login',
  eq: login,
})
const hasHelper = ({ login }: OfDriver): Condition => ({
  attr: 'route.helperAssignments.helper.login',
  eq: login,
})
const hasEquipment = ({ equipmentId }: OfEquipment): Condition => ({
  attr: 'route.equipmentAssignments.equipment.id',
  eq: equipmentId,
})

interface Trailview {
  readonly actualStart: Time
  readonly origin: { readonly latitude: number; readonly longitude: number }
  readonly driverId: Id
  readonly equipmentId: Id
}

const createRoute = post(
  path`/Route/Trailview/Create?criteria=${CRITERIA}`,
  ({ actualStart, origin, driverId, equipmentId }: Trailview) => ({
    actualStart,
    origLatitude: origin.latitude,
    origLongitude: origin.longitude,
    driverAssignments: [{ driver: { id: driverId } }],
    equipmentAssignments: [{ equipment: { id: equipmentId }, principal: true }],
  }),
  (route: RouteViewRecord['route']): Table<RouteViewRecord> => ({
    [route.id]: { route: { ...route, fromTrailview: true, status: 'DEPARTED_ORIGIN' } },
  }),
)

export const routeViewOperations = {
  fetchRouteViewsByDriver: views((args: OfDriver) => [isNotStarted, hasDriver(args)]),
  fetchRouteViewsByEquipment: views((args: OfEquipment) => [isNotStarted, hasEquipment(args)]),
  fetchRouteViewsByDriverAndEquipment: views((args: OfDriver & OfEquipment) => [
    isNotStarted,
    hasDriver(args),
    hasEquipment(args),
  ]),
  fetchRouteViewsByDriverOrEquipment: views((args: OfDriver & OfEquipment) => [
    isNotStarted,
    { or: [hasDriver(args), hasEquipment(args)] },
  ]),
  fetchRouteViewsById: views(({ routeId }: { readonly routeId: Id }) => [{ attr: 'route.id', eq: routeId }]),
  /** `routeId` holds the key that the driver typed. */
  fetchRouteViewsByKey: views(({ routeId }: { readonly routeId: string }) => [
    isNotStarted,
    { attr: 'route.key', eq: routeId },
  ]),
  fetchStartedRouteViews: views((args: OfDriver) => [
    { attr: 'route.status', in: ['STARTED', 'DEPARTED_ORIGIN', 'ARRIVED_ORIGIN'] },
    { or: [hasDriver(args), hasHelper(args)] },
  ]),

  fetchRouteViewStops: query(
    'Stop',
    createFilters(
      [
        'id',
        ...generateLocationFilters('location.'),
        'transport.id',
        'transport.key',
        'plannedArrival',
        ...generateSizesFilters('', { withAliasConfig: true }),
      ],
      51,
    ),
    ({ routeId }: { readonly routeId: Id }) => ({
      ...where({ attr: 'route.id', eq: routeId }),
      sort: [ascending('plannedSequenceNum')],
    }),
    byId<StopRecord>,
  ),

  createTrailviewRoute: createRoute,
}
