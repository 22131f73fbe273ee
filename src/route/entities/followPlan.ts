import { idsOf, pickByIds } from '../../util/collections'
import { isUntold } from '../itemChecking/itemChecking'
import { getRowId } from '../itemChecking/itemStatus'
import type { ItemValidation } from '../itemChecking/rows'
import { LINE_ITEM, ORDER } from '../recordKinds'
import type { LineItem, Order } from '../records'
import { pickSizes } from '../rules/sizes'
import { isStopInProgress } from '../rules/stopStatus'
import type { StopState } from '../stop/state'
import { dropAll } from './merge'
import { forgetNewPrices, goByPlan } from './quantitiesAtStops'
import type { RouteEntitiesState } from './state'

/** At an open stop all that nobody has counted follows a plan that the office has changed. What it was told stays. */
export function followPlan(state: RouteEntitiesState): RouteEntitiesState {
  const open = Object.values(state.entities.stops).filter(stop => stop.byPlan && isStopInProgress(stop))
  return goByPlan(state, idsOf(open))
}

const getPlan = ({ entities }: RouteEntitiesState, rowId: string) => {
  const item =
    entities.lineItems[rowId.replace(`${LINE_ITEM}_`, '')] ?? entities.orders[rowId.replace(`${ORDER}_`, '')]
  return item && JSON.stringify(pickSizes(item, ['plannedSize', 'plannedPickupSize']))
}

/** A tick says that there was as much as planned. It doesn't say so of a plan that the driver hasn't seen. */
export function forgetOutdatedTicks(
  before: RouteEntitiesState,
  state: RouteEntitiesState,
  stop: StopState,
): StopState {
  const { currentValidations, unreportedChecks = [] } = stop.deliveryDetail
  const isTicked = (validation?: ItemValidation) =>
    validation === true || (typeof validation === 'object' && !('quantity1' in validation))
  const outdated = unreportedChecks.filter(rowId => {
    const plan = getPlan(before, rowId)
    return plan && plan !== getPlan(state, rowId) && isTicked(currentValidations[rowId])
  })
  if (outdated.length === 0) return stop
  const deliveryDetail = { ...stop.deliveryDetail, currentValidations: dropAll(currentValidations, outdated) }
  return { ...stop, deliveryDetail }
}

/** All that a price rests on: how much was counted of which goods, how much was planned of them, and for how much. */
function getTerms({ entities }: RouteEntitiesState, item: LineItem | Order): string {
  const parts: readonly LineItem[] =
    'lineItems' in item ? pickByIds(entities.lineItems, item.lineItems) : [item]
  return JSON.stringify([
    pickSizes(item, ['actualSize', 'actualPickupSize']),
    parts.map(part => [
      ...[part.id, part.totalPrice, part.unitPrice],
      pickSizes(part, ['plannedSize', 'plannedPickupSize']),
    ]),
  ])
}

/**
 * When the office changes what a new price rests on, it's void. What the driver has counted since, and not told yet, keeps
 * one: no quantity in the tables says what that costs.
 */
export function forgetOutdatedPrices(
  before: RouteEntitiesState,
  state: RouteEntitiesState,
  checks: StopState['deliveryDetail'],
): RouteEntitiesState {
  const getOutdated = (table: 'orders' | 'lineItems', kind: string) =>
    Object.keys(state.newPrices[table])
      .map(Number)
      .filter(id => {
        const old = before.entities[table][id]
        const now = state.entities[table][id]
        return (
          old &&
          now &&
          !isUntold(checks, getRowId(kind, id)) &&
          getTerms(before, old) !== getTerms(state, now)
        )
      })
  const ids = { orders: getOutdated('orders', ORDER), lineItems: getOutdated('lineItems', LINE_ITEM) }
  return ids.orders.length + ids.lineItems.length > 0 ? forgetNewPrices(state, ids) : state
}
