import type { LineItem, Order, Route, RouteTables, Stop } from '../records'
import { ARRIVED_ORIGIN, COMPLETED, DEPARTED_ORIGIN, NOT_STARTED, STARTED } from '../routeStatus'
import { REASON_CODE_KINDS } from '../rules/reasonCodes'
import { getFirstActualSize, mapSizes } from '../rules/sizes'
import { putAll } from './merge'

/** What was delivered, picked up and damaged when nothing was. */
export const NO_DONE_SIZES = mapSizes(['actualSize', 'actualPickupSize', 'damagedSize'], () => 0)
type DoneSizes = typeof NO_DONE_SIZES

const REASONS = REASON_CODE_KINDS.map(kind => `${kind}ReasonCode` as const)
/** Why it was less, or more, and who said so. */
const NOTES = [...REASONS, 'fromIntegration', 'byPlan'] as const
const fill = <Field extends string, Value>(fields: readonly Field[], value: Value) =>
  Object.fromEntries(fields.map(field => [field, value])) as { readonly [Each in Field]: Value }
export const NOTHING_SAID = fill(NOTES, undefined)
/** Nor has anybody said anything of it. */
export const NOTHING_DONE = { ...NO_DONE_SIZES, ...NOTHING_SAID }
/** Why nothing came with an earlier visit says nothing of the next one. */
export const isOfEarlierVisit = (item: Partial<Order>): boolean =>
  Boolean(item.shortReasonCode || item.fromIntegration) && getFirstActualSize(item) === 0
const fillDone = <Value>(value: Value) =>
  fill([...(Object.keys(NO_DONE_SIZES) as (keyof DoneSizes)[]), ...NOTES], value)
/** Fields to lay over an answer before it's merged. Undefined: the phone keeps the value that it has … */
const UNSAID_DONE = fillDone(undefined)
/** … and null: the phone deletes its value. */
export const FORGOTTEN_DONE = fillDone(null)

const MARKS = ['canceled', 'returned', 'redelivered'] as const

export const isBegun = (stop: Stop) => Boolean(stop.actualArrival || stop.actualDeparture)
export const isFinished = (stop: Stop) =>
  Boolean(stop.actualDeparture || stop.cancelCode || stop.undeliverableCode || stop.redeliveryStop)

/** What to take for done at a stop instead of what the answer says. */
function getDone(answered: Stop, own: Stop): DoneSizes | typeof UNSAID_DONE | undefined {
  if (MARKS.some(mark => own[mark] && !answered[mark])) return NO_DONE_SIZES
  return isBegun(own) && !isFinished(answered) ? UNSAID_DONE : undefined
}

const getMarks = (own: Stop) => Object.fromEntries(MARKS.filter(mark => own[mark]).map(mark => [mark, true]))

/** How the driver had orders paid is settled when the stop is left. */
const getPayments = (own?: Order): Partial<Order> => ({
  ...(own?.paymentMethod && { paymentMethod: undefined }),
  ...(own?.orderPayments && { orderPayments: undefined }),
})

const STATUSES = [NOT_STARTED, STARTED, DEPARTED_ORIGIN, ARRIVED_ORIGIN, COMPLETED]
const isAhead = (own: Route, answered: Route) =>
  STATUSES.indexOf(own.status ?? NOT_STARTED) > STATUSES.indexOf(answered.status ?? NOT_STARTED)

/**
 * An answer that doesn't know yet what the driver did is kept from saying anything about it: about the stops that the
 * phone has taken further, their orders and line items, and the order of the stops if the driver changed it.
 */
export function keepPhoneWork(
  answered: Partial<RouteTables>,
  stored: RouteTables,
  isSequenceUnsent: boolean,
): Partial<RouteTables> {
  const routes: Record<string, Route> = {}
  const stops: Record<string, Stop> = {}
  const orders: Record<string, Order> = {}
  const lineItems: Record<string, LineItem> = {}

  for (const route of Object.values(answered.routes ?? {})) {
    const own = stored.routes[route.id]
    if (own && isAhead(own, route)) routes[route.id] = { ...route, status: own.status }
  }
  for (const stop of Object.values(answered.stops ?? {})) {
    const own = stored.stops[stop.id]
    if (!own) continue
    const done = getDone(stop, own)
    stops[stop.id] = {
      ...stop,
      ...getMarks(own),
      ...done,
      ...(isSequenceUnsent && { plannedSequenceNum: undefined }),
    }
    if (!done && !own.actualDeparture) continue
    for (const orderId of stop.orders ?? []) {
      const order = answered.orders?.[orderId]
      if (!order) continue
      orders[orderId] = {
        ...order,
        ...done,
        ...(own.actualDeparture && getPayments(stored.orders[orderId])),
      }
      for (const itemId of (done && order.lineItems) ?? []) {
        const item = answered.lineItems?.[itemId]
        if (item) lineItems[itemId] = { ...item, ...done }
      }
    }
  }
  return {
    ...answered,
    routes: putAll(answered.routes ?? {}, routes),
    stops: putAll(answered.stops ?? {}, stops),
    orders: putAll(answered.orders ?? {}, orders),
    lineItems: putAll(answered.lineItems ?? {}, lineItems),
  }
}
