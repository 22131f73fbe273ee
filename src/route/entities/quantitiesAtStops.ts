import { idsOf, pickByIds } from '../../util/collections'
import type { Id, LineItem, Order, RouteTables, Sizes, Stop, Table } from '../records'
import { isCounted } from '../rules/deliveryOutcome'
import { sumActuals } from '../rules/sizeSums'
import { getCountedKinds, mapSizes } from '../rules/sizes'
import { isGivenUp } from '../rules/stopStatus'
import { dropAll, patchAll } from './merge'
import { noteDeleted } from './nextId'
import { NO_DONE_SIZES, type NOTHING_DONE } from './nothingDone'
import { type RouteEntitiesState, withTables } from './state'

/** A stop, its orders and their line items: all that an event of the stop may touch. */
export function getIdsAtStops(
  tables: Pick<RouteTables, 'stops' | 'orders'>,
  stopIds: readonly (Id | string)[],
) {
  const orders = stopIds.flatMap(id => tables.stops[id]?.orders ?? [])
  const lineItems = orders.flatMap(id => tables.orders[id]?.lineItems ?? [])
  return { stops: stopIds, orders, lineItems }
}

/** How much it was, who said so, and why. */
type Said = Partial<Pick<Order, keyof typeof NOTHING_DONE>>

/** Changes what is said of stops, their orders and their line items. */
export function patchAtStops<Tables extends Partial<RouteTables>>(
  tables: Tables,
  stopIds: readonly (Id | string)[],
  change: (record: Stop | Order | LineItem) => Said,
  changeStop: (stop: Stop) => Partial<Stop> = change,
): Tables {
  if (stopIds.length === 0) return tables
  const { stops = {}, orders = {}, lineItems = {} } = tables
  const ids = getIdsAtStops({ stops, orders }, stopIds)
  return {
    ...tables,
    stops: patchAll(stops, ids.stops, changeStop),
    orders: patchAll(orders, ids.orders, change),
    lineItems: patchAll(lineItems, ids.lineItems, change),
  }
}

export const forgetNewPrices = (
  state: RouteEntitiesState,
  ids: { readonly orders: readonly Id[]; readonly lineItems: readonly Id[] },
): RouteEntitiesState => ({
  ...state,
  newPrices: {
    orders: dropAll(state.newPrices.orders, ids.orders),
    lineItems: dropAll(state.newPrices.lineItems, ids.lineItems),
  },
})

/** The office may not take that: then nobody has counted. */
const nothingDone = () => ({ ...NO_DONE_SIZES, byPlan: undefined })

/** Nothing was delivered or picked up at these stops. */
export const zeroStopQuantities = (state: RouteEntitiesState, stopIds: readonly Id[]): RouteEntitiesState =>
  withTables(
    forgetNewPrices(state, getIdsAtStops(state.entities, stopIds)),
    patchAtStops(state.entities, stopIds, nothingDone),
  )

/**
 * The office has taken these stops away. Other visits may have the same orders, but not what was done here; where it was
 * given up, that's nothing.
 */
export function withoutVisits(state: RouteEntitiesState, gone: readonly Stop[]): RouteEntitiesState {
  const served = gone.filter(stop => !isGivenUp(stop))
  const noted = noteDeleted(state, idsOf(gone))
  return served.length > 0 ? zeroStopQuantities(noted, idsOf(served)) : noted
}

export const NOTHING_PLANNED = mapSizes(['plannedSize', 'plannedPickupSize'], () => 0)

/** All was delivered and picked up as planned. */
export const asPlanned = (record: Sizes) =>
  mapSizes(['actualSize', 'actualPickupSize'], (kind, slot) =>
    kind === 'actualSize' ? record[`plannedSize${slot}`] : record[`plannedPickupSize${slot}`],
  )

const allDamaged = (record: Order | LineItem) => {
  const { planned } = getCountedKinds(record)
  return mapSizes(['damagedSize'], (_, slot) => record[`${planned}${slot}`])
}

/** The same for goods, of which some classes always come back damaged. */
export const goodsAsPlanned = (
  { orderClassList }: RouteEntitiesState,
  record: Order | LineItem,
  orderClassId: Id | undefined,
) => ({
  ...asPlanned(record),
  ...(orderClassList[orderClassId ?? '']?.allDamaged && allDamaged(record)),
})

/** At these stops all that nobody has counted goes as planned, by the plan as it is now. */
export function goByPlan(state: RouteEntitiesState, stopIds: readonly (Id | string)[]): RouteEntitiesState {
  const { entities } = state
  const ids = getIdsAtStops(entities, stopIds)
  /** Parts that were counted, or have just followed the plan, say how much the whole is. */
  const follow = <Part extends LineItem | Order>(
    whole: Order | Stop,
    planned: Sizes,
    parts: readonly Part[],
    before: Table<Part>,
  ) => {
    const isSum = parts.length > 0 && (whole.byPlan || parts.some(isCounted))
    if (isSum) return parts.some(part => part !== before[part.id]) ? sumActuals(parts, whole) : {}
    return isCounted(whole) ? {} : { ...planned, byPlan: true }
  }
  const linesOf = (order: Order, table = entities.lineItems) => pickByIds<LineItem>(table, order.lineItems)
  // Of an order that was counted as a whole nobody knows the lines.
  const open = pickByIds<Order>(entities.orders, ids.orders)
    .filter(order => !isCounted(order) || linesOf(order).some(isCounted))
    .flatMap(order => order.lineItems ?? [])
  const lineItems = patchAll(entities.lineItems, open, item =>
    isCounted(item) ? {} : { ...goodsAsPlanned(state, item, item.orderClassId), byPlan: true },
  )
  const orders = patchAll(entities.orders, ids.orders, order =>
    follow(
      order,
      goodsAsPlanned(state, order, order.orderClass?.id),
      linesOf(order, lineItems),
      entities.lineItems,
    ),
  )
  const stops = patchAll(entities.stops, ids.stops, stop =>
    follow(stop, asPlanned(stop), pickByIds<Order>(orders, stop.orders), entities.orders),
  )
  return withTables(state, { stops, orders, lineItems })
}
