import type { Id, LineItem, Order, RouteTables, Sizes, Stop } from '../records'
import { getCountedKinds, mapSizes } from '../rules/sizes'
import { dropAll, patchAll } from './merge'
import { NO_DONE_SIZES } from './phoneWork'
import type { RouteEntitiesState } from './state'

/** A stop, its orders and their line items: all that an event of the stop may touch. */
export function getIdsAtStops(
  tables: Pick<RouteTables, 'stops' | 'orders'>,
  stopIds: readonly (Id | string)[],
) {
  const orders = stopIds.flatMap(id => tables.stops[id]?.orders ?? [])
  const lineItems = orders.flatMap(id => tables.orders[id]?.lineItems ?? [])
  return { stops: stopIds, orders, lineItems }
}

type Change<Item> = (record: Item) => Partial<Item>

export function patchAtStops(
  state: RouteEntitiesState,
  stopIds: readonly (Id | string)[],
  change: { readonly stop: Change<Stop>; readonly order: Change<Order>; readonly lineItem: Change<LineItem> },
): RouteEntitiesState {
  const { entities } = state
  const ids = getIdsAtStops(state.entities, stopIds)
  return {
    ...state,
    entities: {
      ...entities,
      stops: patchAll(entities.stops, ids.stops, change.stop),
      orders: patchAll(entities.orders, ids.orders, change.order),
      lineItems: patchAll(entities.lineItems, ids.lineItems, change.lineItem),
    },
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

const nothingDone = () => NO_DONE_SIZES

/** Nothing was delivered or picked up at these stops. */
export const zeroStopQuantities = (state: RouteEntitiesState, stopIds: readonly Id[]): RouteEntitiesState =>
  patchAtStops(forgetNewPrices(state, getIdsAtStops(state.entities, stopIds)), stopIds, {
    stop: nothingDone,
    order: nothingDone,
    lineItem: nothingDone,
  })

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
