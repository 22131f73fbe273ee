import { getRowId } from '../itemChecking/itemStatus'
import { LINE_ITEM, ORDER } from '../recordKinds'
import type { StopState } from '../stop/state'
import { isBegun, isFinished } from './phoneWork'
import { forgetNewPrices, getIdsAtStops, goByPlan } from './quantitiesAtStops'
import type { RouteEntitiesState } from './state'

/**
 * At an open stop all that nobody has counted goes as planned, at the planned price: both follow a plan that the office
 * has changed. What the office was told stays.
 */
export function followPlan(
  state: RouteEntitiesState,
  { currentValidations }: StopState['deliveryDetail'],
): RouteEntitiesState {
  const { entities } = state
  const open = Object.values(entities.stops)
    .filter(stop => stop.byPlan && isBegun(stop) && !isFinished(stop))
    .map(({ id }) => id)
  const followed = goByPlan(state, open)
  if (followed === state) return state

  const ids = getIdsAtStops(entities, open)
  const getRepriced = (table: 'orders' | 'lineItems', kind: string) =>
    ids[table].filter(id => {
      const check = currentValidations[getRowId(kind, id)]
      return followed.entities[table][id] !== entities[table][id] && (check === undefined || check === true)
    })
  return forgetNewPrices(followed, {
    orders: getRepriced('orders', ORDER),
    lineItems: getRepriced('lineItems', LINE_ITEM),
  })
}
