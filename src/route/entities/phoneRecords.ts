import type { NewOrder } from '../../server/operations/orders'
import type { OrderRecord } from '../../server/records'
import { normalizeOrder, normalizeStop } from '../../server/schemas'
import type { PayloadOf } from '../../store/action'
import { type Case, replaceOn } from '../../store/reducer'
import { idsOf } from '../../util/collections'
import { sum } from '../../util/decimal'
import { ADD_ORDER, ADD_SELF_BILLING_STOP, ADD_STOP, ADD_STOP_OFFLINE, CLONE_STOP } from '../actions'
import { orderTakesEffect } from '../orderTakesEffect'
import type { Id, RouteTables, Sizes, Sku, Stop, Table } from '../records'
import { sumInSlots } from '../rules/sizeSums'
import { pickSizes, SIZE_KEY_PREFIXES } from '../rules/sizes'
import { isGivenUp } from '../rules/stopStatus'
import { mapTable, mergeTables, patchAll } from './merge'
import { getNewId } from './nextId'
import { NO_DONE_SIZES, NOTHING_DONE } from './nothingDone'
import { findPhoneIds, getPhoneId, noteServerIds, toPhoneIds } from './phoneIds'
import { asPlanned, forgetNewPrices, NOTHING_PLANNED } from './quantitiesAtStops'
import { type RouteEntitiesState, withTables } from './state'
import { findStopByKey } from './stopByKey'

/** Ids of orders and line items on a route that has none. */
const HIGHEST_OF_NONE = 10_000

/**
 * Gives new orders and their line items the ids under which the phone keeps them. Whoever queues an order calls it first:
 * what's queued after the order names them.
 */
export function assignOfflineOrderIds(
  state: RouteEntitiesState,
  orders: readonly NewOrder[],
): readonly NewOrder[] {
  let orderId = getNewId(state, 'orders', HIGHEST_OF_NONE)
  let itemId = getNewId(state, 'lineItems', HIGHEST_OF_NONE)
  return orders.map(order =>
    order.id && !state.entities.orders[order.id]
      ? order
      : {
          ...order,
          id: orderId++,
          lineItems: order.lineItems.map(item => ({ ...item, id: itemId++ })),
        },
  )
}

/** Tells that a new order says what was handed over or picked up. Of any other all that is planned counts as delivered. */
export const isMadeOfActualSizes = (order: Sizes): boolean =>
  sum(Object.values(pickSizes(order, ['actualSize', 'actualPickupSize']))) > 0

export function unselectSkus(skus: Table<Sku>): Table<Sku> {
  const selected = Object.values(skus).filter(sku => sku.selected)
  return patchAll(skus, idsOf(selected), () => ({ selected: false }))
}

type NewTables = Partial<RouteTables>

/** The server made what the phone has long had: only its ids are new. */
const learnServerIds = (state: RouteEntitiesState, answered: NewTables): RouteEntitiesState => ({
  ...state,
  entities: noteServerIds(state.entities, findPhoneIds(state.entities, answered)),
})

function addOrder(
  state: RouteEntitiesState,
  answered: NewTables,
  { order: sent, stopId, stopKey, fromIntegration }: PayloadOf<typeof ADD_ORDER.QUEUED>['args'],
): RouteEntitiesState {
  const { entities } = state
  const stop = findStopByKey(entities, stopKey) ?? entities.stops[stopId ?? '']
  const getSizes = isMadeOfActualSizes(sent) ? () => ({}) : asPlanned
  const done = isGivenUp(stop) ? () => NO_DONE_SIZES : getSizes
  const marks = fromIntegration ? { fromIntegration } : {}
  const orders = mapTable(answered.orders, order => ({
    ...order,
    ...done(order),
    ...marks,
    stopId: stop?.id ?? stopId,
  }))
  const lineItems = mapTable(answered.lineItems, item => ({ ...item, ...done(item), ...marks, isNew: true }))
  const merged = mergeTables(entities, { ...answered, orders, lineItems })

  const [order] = Object.values(orders)
  const isNew = stop && order && !stop.orders?.includes(order.id)
  const stops = isNew
    ? {
        ...merged.stops,
        [stop.id]: {
          ...stop,
          ...sumInSlots(SIZE_KEY_PREFIXES, [order, stop], stop),
          orders: [...(stop.orders ?? []), order.id],
        },
      }
    : merged.stops
  return { ...state, entities: { ...merged, stops, skus: unselectSkus(merged.skus) } }
}

const addToRoute = (tables: RouteTables, routeId: Id, stopId: Id, isInTotal: boolean): RouteTables => ({
  ...tables,
  routes: patchAll(tables.routes, [routeId], ({ stops = [], totalStops = 0 }) => ({
    stops: [...stops, stopId],
    totalStops: isInTotal ? totalStops + 1 : totalStops,
  })),
})

/** Takes a stop that the server made. A notice of the office may have brought it before the answer. */
function addStop(state: RouteEntitiesState, answered: NewTables, routeId: Id, isInTotal: boolean) {
  const [stop] = Object.values(answered.stops ?? {})
  if (!stop) return state
  const isKnown = stop.id in state.entities.stops
  const entities = mergeTables(state.entities, answered)
  return { ...state, entities: isKnown ? entities : addToRoute(entities, routeId, stop.id, isInTotal) }
}

/** Without a network a stop can only be made at a location that was downloaded. */
function addStopOffline(
  state: RouteEntitiesState,
  { routeId, locationId, stopKey, stopTypeId }: PayloadOf<typeof ADD_STOP_OFFLINE.QUEUED>['args'],
): RouteEntitiesState {
  const location = state.locationsOffline[locationId]
  if (!location) return state
  const { stops } = state.entities
  const placeOf = (stop?: Stop) => stop?.plannedSequenceNum ?? 0
  const last = Object.values(stops).reduce<Stop | undefined>(
    (latest, stop) => (latest && placeOf(latest) >= placeOf(stop) ? latest : stop),
    undefined,
  )
  const stop = {
    id: getNewId(state, 'stops'),
    key: stopKey,
    location,
    stopType: { id: stopTypeId },
    plannedArrival: last?.plannedArrival,
    plannedDeparture: last?.plannedDeparture,
    projectedArrival: last?.projectedArrival,
    projectedDeparture: last?.projectedDeparture,
    plannedSequenceNum: placeOf(last) + 1,
    returned: false,
    canceled: false,
    redelivered: false,
    serverId: 0,
  }
  const entities = mergeTables(state.entities, normalizeStop(stop).entities)
  return { ...state, entities: addToRoute(entities, routeId, stop.id, false) }
}

/** The orders move from the stop that was left to its clone, which starts with nothing done. */
export function takeClone(
  state: RouteEntitiesState,
  tables: NewTables,
  { routeId, originalStopKey }: { readonly routeId: Id; readonly originalStopKey: string },
): RouteEntitiesState {
  const [clone] = Object.values(tables.stops ?? {})
  if (!clone) return state
  const { entities } = state
  const orders = (clone.orders ?? []).filter(id => id in entities.orders)
  const ids = { orders, lineItems: orders.flatMap(id => entities.orders[id]?.lineItems ?? []) }
  const original = findStopByKey(entities, originalStopKey)
  const stops = { [clone.id]: { ...clone, orders, ...NOTHING_DONE } }
  const withClone = addStop(state, { ...tables, stops }, routeId, false).entities
  return {
    ...forgetNewPrices(state, ids),
    entities: {
      ...withClone,
      stops: patchAll(withClone.stops, original ? [original.id] : [], stop => {
        const left = stop.orders?.filter(id => !orders.includes(id)) ?? []
        const sizes = left.length > 0 ? {} : { ...NOTHING_DONE, ...NOTHING_PLANNED }
        return { orders: left, cloneKey: undefined, ...sizes }
      }),
      orders: patchAll(withClone.orders, ids.orders, order => ({
        ...NOTHING_DONE,
        orderPayments: undefined,
        stopId: clone.id,
        orderInvoices: order.orderInvoices?.filter(invoice => invoice.orderInvoiceSource !== 'SYSTEM'),
      })),
      lineItems: patchAll(withClone.lineItems, ids.lineItems, () => NOTHING_DONE),
    },
  }
}

/** Orders and stops that are made on the road, by the phone or by the server for it. */
export const phoneRecordCases: readonly Case<RouteEntitiesState>[] = [
  replaceOn(ADD_ORDER.QUEUED, (state, { args }, action) => {
    const [order] = assignOfflineOrderIds(state, [args.order])
    if (!orderTakesEffect(action)) return state
    return addOrder(state, normalizeOrder({ ...order, serverId: 0 } as OrderRecord).entities, args)
  }),
  replaceOn(ADD_ORDER.SUCCEEDED, (state, { args, data }) =>
    args.orderWithKeyEnabled
      ? learnServerIds(state, data.entities)
      : addOrder(state, toPhoneIds(state.entities, data.entities), args),
  ),

  replaceOn(ADD_STOP.REQUESTED, (state, { args }) => ({
    ...state,
    isAddingStop: true,
    unansweredStop: args,
  })),
  replaceOn([ADD_STOP.FAILED, ADD_STOP.DEQUEUED], state => ({ ...state, isAddingStop: false })),
  replaceOn(ADD_STOP.SUCCEEDED, (state, { args, data: { entities } }) => ({
    ...(entities.locations
      ? addStop(state, toPhoneIds(state.entities, entities), args.routeId, true)
      : state),
    isAddingStop: false,
    unansweredStop: undefined,
  })),
  replaceOn(ADD_STOP_OFFLINE.QUEUED, (state, { args }) => addStopOffline(state, args)),
  replaceOn(ADD_STOP_OFFLINE.SUCCEEDED, (state, { data }) => learnServerIds(state, data.entities)),
  replaceOn(ADD_SELF_BILLING_STOP.SUCCEEDED, (state, { args, data }) =>
    addStop(state, toPhoneIds(state.entities, data.entities), args.routeId, false),
  ),
  replaceOn(CLONE_STOP.REQUESTED, (state, { args: { originalStopKey, newStopKey } }) => {
    const original = findStopByKey(state.entities, originalStopKey)
    const stops = patchAll(state.entities.stops, original ? [original.id] : [], () => ({
      cloneKey: newStopKey,
    }))
    return withTables(state, { stops })
  }),
  replaceOn(CLONE_STOP.SUCCEEDED, (state, { args, data }) => {
    // Of the customer it knows only a part. Of the orders the ids count: whether more is there or not, they're the server's.
    const { orders: _orders, lineItems: _lineItems, locations: _locations, ...tables } = data.entities
    const answered = toPhoneIds(state.entities, tables)
    const stops = mapTable(answered.stops, stop => ({
      ...stop,
      orders: stop.orders?.flatMap(id => getPhoneId(state.entities.orders, id) ?? []),
    }))
    return takeClone(state, { ...answered, stops }, args)
  }),
]
