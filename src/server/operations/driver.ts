import { asSent, byId } from '../answers'
import { isId } from '../fields'
import { isFailed } from '../http'
import { type Operation, patch, path, post, query, remove } from '../operation'
import { ascending, type Condition, createFilters, where } from '../query'
import type { DriverRecord, Id, Named, Ref, Table, Udf } from '../records'
import { normalizeDrivers } from '../schemas'

export interface LoggedInDriver extends DriverRecord {
  /** Whether the driver may start a route that the office didn't plan. */
  readonly trailview?: boolean
  /** "METRIC" or another system. */
  readonly unitSystem?: string
  readonly udfs?: Table<Udf>
}

type DriverAnswer = Omit<LoggedInDriver, 'udfs'> & { readonly udfs?: readonly Udf[] }

const DRIVER = ['id', 'login', 'name', 'key', 'organization.id', 'organization.key', 'driverType']

const findDriver = query(
  'Driver',
  createFilters([...DRIVER, 'trailview', 'unitSystem', 'udfs.key', 'udfs.id', 'udfs.value'], 51),
  ({ username }: { readonly username: string }) => where({ attr: 'login', eq: username }),
  asSent<readonly DriverAnswer[] | undefined>,
)

const fetchDriver: Operation<{ readonly username: string }, LoggedInDriver> = async (server, args) => {
  const answer = await findDriver(server, args)
  if (isFailed(answer)) return answer
  const driver = answer.data?.[0]
  if (!driver) return { error: { message: 'User is not a driver', notDriver: true } }
  // All that the driver does is sent with it.
  if (!isId(driver.id)) return { error: { message: 'The driver has no id' } }
  const { udfs, ...rest } = driver
  return { data: { ...rest, ...(udfs && { udfs: byId(udfs) }) } }
}

const contains = (attr: string, text: string): Condition => ({ attr, eq: text, matchMode: 'ANYWHERE' })

export interface EquipmentRecord extends Named {
  readonly organization?: Named
  readonly gpsProvider?: Ref
  readonly gpsUnitId?: string
}

export const driverOperations = {
  fetchDriver,
  updateDriverSequence: patch(
    '/Driver',
    ({ driverId, udf }: { readonly driverId: Id; readonly udf: Udf }) => ({ id: driverId, udfs: [udf] }),
  ),

  fetchHelpers: query(
    'Driver',
    createFilters(DRIVER, 4),
    ({
      query,
      driversAndHelpersId,
    }: {
      readonly query?: string
      /** Who is on the route already. */
      readonly driversAndHelpersId: readonly Id[]
    }) =>
      where(
        { attr: 'driverType', eq: 'HELPER' },
        ...driversAndHelpersId.map(id => ({ attr: 'id', neq: id })),
        { or: [contains('login', query ?? ''), ...(query ? [contains('name', query)] : [])] },
      ),
    normalizeDrivers,
  ),
  assignHelper: post(
    '/RouteHelper',
    ({ routeId, helperId }: { readonly routeId: Id; readonly helperId: Id }) => ({
      route: { id: routeId },
      helper: { id: helperId },
    }),
    asSent<Partial<Ref> | undefined>,
  ),
  unassignHelper: remove(
    ({ helperAssignmentId }: { readonly helperAssignmentId: Id }) => path`/RouteHelper/${helperAssignmentId}`,
  ),

  fetchEquipment: query(
    'Equipment',
    createFilters(
      [
        'id',
        'key',
        'description',
        'organization.id',
        'organization.key',
        'organization.description',
        'gpsProvider.id',
        'gpsUnitId',
      ],
      51,
    ),
    ({ equipmentKey }: { readonly equipmentKey: string }) => ({
      ...where({ matchMode: 'EXACT', attr: 'key', eq: equipmentKey }, { attr: 'enabled', eq: true }),
      sort: [ascending('key')],
    }),
    byId<EquipmentRecord>,
  ),
}
