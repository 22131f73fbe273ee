import { idsOf, pickByIds } from '../../util/collections'
import type { LineItem, Order, Route, RouteTables, Sizes, Stop } from '../records'
import { ARRIVED_ORIGIN, COMPLETED, DEPARTED_ORIGIN, NOT_STARTED, STARTED } from '../routeStatus'
import { isCounted } from '../rules/deliveryOutcome'
import { isGivenUp, isStopInProgress, isStopPending } from '../rules/stopStatus'
import type { StopState } from '../stop/state'
import { mapTable, patchAll } from './merge'
import { NO_DONE_SIZES, NOTHING_SAID, UNSAID_DONE } from './nothingDone'
import { getIdsAtStops, patchAtStops } from './quantitiesAtStops'

// Who is believed when the route comes? What is planned the office knows. What was done at the stops
//
// - the office knows too when the route is loaded from the start: another phone may have served them (`withCounts`);
// - the phone knows at a visit that is under way, whatever comes after the first load (`leaveVisits`);
// - the phone knows wherever it has taken a stop further than the answer, which came too early (`leaveUnsent`).
//
// What the phone knows better is taken out of the answer: then all of it can be laid over what is there.

type Answer = Partial<RouteTables>

const DONE_SIZES = Object.keys(NO_DONE_SIZES) as (keyof typeof NO_DONE_SIZES)[]
const isUnknown = (item: Sizes) => DONE_SIZES.every(size => item[size] === undefined)

/**
 * Of a visit that is under way the office may have heard how much it was: then that was counted, also where it's 0. Where
 * all is 0, and nobody said why, it may only not have heard yet.
 */
export function withCounts(answered: Answer): Answer {
  const { stops = {}, orders = {}, lineItems = {} } = answered
  const linesOf = (order: Order) => pickByIds<LineItem>(lineItems, order.lineItems)
  const isHeard = (order: Order) => (!order.newOrder && isCounted(order)) || linesOf(order).some(isUnknown)
  const counted = Object.values(stops).filter(
    stop => isStopInProgress(stop) && pickByIds<Order>(orders, stop.orders).some(isHeard),
  )
  return patchAtStops(
    answered,
    idsOf(counted),
    item => (('lineItems' in item ? linesOf(item) : [item]).some(isUnknown) ? {} : { byPlan: false }),
    () => ({}),
  )
}

export const leaveVisits = (answered: Answer): Answer =>
  patchAtStops(
    answered,
    idsOf(Object.values(answered.stops ?? {}).filter(isStopInProgress)),
    () => UNSAID_DONE,
  )

const isBegun = (stop?: Stop) => Boolean(stop?.actualArrival || stop?.actualDeparture)

/** The driver has cleared what wasn't sent yet. */
export const isDiscarded = (answered: Stop, stored?: Stop): boolean => isBegun(stored) && !isBegun(answered)

const UNSAID_VISIT = { ...UNSAID_DONE, canceled: undefined, returned: undefined, redelivered: undefined }

/** How the driver had orders paid is settled when the stop is left. */
const leavePayments = (own?: Order): Partial<Order> => ({
  ...(own?.paymentMethod && { paymentMethod: undefined }),
  ...(own?.orderPayments && { orderPayments: undefined }),
})

const STATUSES = [NOT_STARTED, STARTED, DEPARTED_ORIGIN, ARRIVED_ORIGIN, COMPLETED]
const isAhead = (answered: Route, { status }: Partial<Route> = {}) =>
  STATUSES.indexOf(status ?? NOT_STARTED) > STATUSES.indexOf(answered.status ?? NOT_STARTED)

/** Another phone may have served a stop that the driver has given up here. */
const isFurther = (own: Stop | undefined, answered: Stop) =>
  isBegun(own) && (isStopPending(answered) || (isGivenUp(own) && !isGivenUp(answered)))

export function leaveUnsent(answered: Answer, stored: RouteTables, isSequenceUnsent: boolean): Answer {
  const known = Object.values(answered.stops ?? {}).filter(({ id }) => id in stored.stops)
  const further = known.filter(stop => isFurther(stored.stops[stop.id], stop))
  const left = known.filter(({ id }) => stored.stops[id]?.actualDeparture)
  const said = patchAtStops(
    answered,
    idsOf(further),
    () => UNSAID_DONE,
    () => UNSAID_VISIT,
  )
  const { routes = {}, stops = {}, orders = {} } = said
  return {
    ...said,
    routes: mapTable(routes, route =>
      isAhead(route, stored.routes[route.id]) ? { ...route, status: undefined } : route,
    ),
    stops: patchAll(stops, isSequenceUnsent ? idsOf(known) : [], () => ({ plannedSequenceNum: undefined })),
    orders: patchAll(orders, getIdsAtStops({ stops, orders }, idsOf(left)).orders, ({ id }) =>
      leavePayments(stored.orders[id]),
    ),
  }
}

const withoutUnreported = (answered: Sizes): Sizes & typeof NOTHING_SAID => ({
  ...NOTHING_SAID,
  ...Object.fromEntries(DONE_SIZES.filter(size => !answered[size]).map(size => [size, undefined])),
})

/** The office hears only at its end that a group of stops has arrived: to its answer they are still to come. */
export function withGroupArrival(
  answered: Answer,
  { arriveAllDate: actualArrival, bulkArrivalStops }: Pick<StopState, 'arriveAllDate' | 'bulkArrivalStops'>,
): Answer {
  if (!actualArrival) return answered
  const group = Object.values(answered.stops ?? {}).filter(
    stop => bulkArrivalStops.includes(stop.key) && !isBegun(stop) && isStopPending(stop),
  )
  return patchAtStops(answered, idsOf(group), withoutUnreported, stop => ({
    ...withoutUnreported(stop),
    actualArrival,
  }))
}
