import type { Id, RouteTables } from '../records'

const NO_IDS: readonly Id[] = []

/**
 * Tells that an answer names other stops, orders or line items than the phone has: the office has added some, or taken
 * some away. Of what was made on the phone the office may not know yet.
 */
export function namesOthers(stored: RouteTables, answered: Partial<RouteTables>): boolean {
  const { routes = {}, stops = {}, orders = {} } = answered
  const isMade = (table: 'stops' | 'orders') => (id: Id) => stored[table][id]?.serverId === 0
  const differ = (named: readonly Id[] | undefined, known = NO_IDS, isOwn?: (id: Id) => boolean) =>
    named !== undefined &&
    (named.some(id => !known.includes(id)) || known.some(id => !named.includes(id) && !isOwn?.(id)))
  return (
    Object.values(routes).some(
      route => !route.etaRoute && differ(route.stops, stored.routes[route.id]?.stops, isMade('stops')),
    ) ||
    Object.values(stops).some(stop => differ(stop.orders, stored.stops[stop.id]?.orders, isMade('orders'))) ||
    Object.values(orders).some(order => differ(order.lineItems, stored.orders[order.id]?.lineItems))
  )
}
