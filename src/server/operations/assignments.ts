import { recordsIn } from '../answers'
import { isFailed } from '../http'
import { type Operation, path, post, remove, together } from '../operation'
import { createFilters } from '../query'
import type { Id, Ref } from '../records'

type Holder = 'driver' | 'equipment'
type Holders = { readonly [Name in Holder]?: Ref }

interface OnRoute {
  readonly routeId?: Id
}

/**
 * Makes the driver, or the equipment, the route's only one. Others go first: a new assignment is made once they
 * are gone, and none when there already was one.
 */
const assign =
  <Name extends Holder>(
    holder: Name,
    entity: 'RouteDriver' | 'RouteEquipment',
    fields: readonly string[],
    create: Operation<OnRoute & { readonly [Key in Name]: Ref }, unknown>,
  ): typeof create =>
  async (server, args) => {
    const { routeId } = args
    if (!routeId) {
      return { error: { message: `Route ID is null to assign ${entity.replace('Route', '')}`, status: 400 } }
    }
    const find = post(
      path`/${entity}/filter?criteria=${createFilters(fields)}`,
      () => ({ route: { id: routeId } }),
      recordsIn<Ref & Holders>,
    )
    const found = await find(server, {})
    if (isFailed(found)) return found
    const isAsked = (assignment: Holders) => assignment[holder]?.id === args[holder].id
    const others = found.data.filter(assignment => !isAsked(assignment))
    const removed = await together(others.map(({ id }) => remove(path`/${entity}/${id}`)(server, {})))
    return isFailed(removed) || found.data.some(isAsked) ? removed : create(server, args)
  }

export const assignmentOperations = {
  assignDriver: assign(
    'driver',
    'RouteDriver',
    ['id', 'driver.name', 'driver.id'],
    post('/RouteDriver', ({ routeId, driver }: OnRoute & { readonly driver: Ref }) => ({
      route: { id: routeId },
      driver: { id: driver.id },
    })),
  ),
  assignEquipment: assign(
    'equipment',
    'RouteEquipment',
    ['id', 'equipment.key', 'equipment.id'],
    post('/RouteEquipment/batch', ({ routeId, equipment }: OnRoute & { readonly equipment: Ref }) => [
      { route: { id: routeId }, equipment: { id: equipment.id }, principal: true },
    ]),
  ),
}
