import { idsOf, pickByIds } from '../../util/collections'
import type { Id, LineItem, Order } from '../records'
import { sumActuals } from '../rules/sizeSums'
import { isStopInProgress } from '../rules/stopStatus'
import { patchAll } from './merge'
import { getIdsAtStops } from './quantitiesAtStops'
import { type RouteEntitiesState, withTables } from './state'

const lacks = (now: readonly Id[] = [], before: readonly Id[] = []) => before.some(id => !now.includes(id))

/** Where the office has taken goods off open stops, what was counted of the others is all that's left. */
export function countRest(before: RouteEntitiesState, state: RouteEntitiesState): RouteEntitiesState {
  const { stops, orders, lineItems } = state.entities
  const open = Object.values(stops).filter(isStopInProgress)
  const ids = getIdsAtStops(state.entities, idsOf(open))
  const counted = patchAll(orders, ids.orders, order =>
    lacks(order.lineItems, before.entities.orders[order.id]?.lineItems)
      ? sumActuals(pickByIds<LineItem>(lineItems, order.lineItems), order)
      : {},
  )
  const isLess = ({ id, orders: left = [] }: (typeof open)[number]) =>
    lacks(left, before.entities.stops[id]?.orders) || left.some(order => counted[order] !== orders[order])
  const lessened = patchAll(stops, idsOf(open.filter(isLess)), stop =>
    sumActuals(pickByIds<Order>(counted, stop.orders), stop),
  )
  return withTables(state, { orders: counted, stops: lessened })
}
