import { idsOf, pickByIds } from '../util/collections'
import { clearSignature } from './actions'
import { getIdsAtStops } from './entities/quantitiesAtStops'
import type { RouteEntitiesState } from './entities/state'
import type { Id, LineItem } from './records'
import { pickSizes } from './rules/sizes'
import { isStopInProgress } from './rules/stopStatus'
import { stopReducer } from './stop/reducer'
import type { StopState } from './stop/state'

interface Signed {
  readonly entities: RouteEntitiesState
  readonly stop: StopState
}

/** What is handed over to a customer, who signs once for all stops that are open there. */
function getGoods({ entities: { entities } }: Signed, location: Id | undefined): string {
  const open = Object.values(entities.stops).filter(
    stop => stop.location === location && isStopInProgress(stop),
  )
  const { lineItems } = getIdsAtStops(entities, idsOf(open))
  const quantities = pickByIds<LineItem>(entities.lineItems, lineItems).map(item => [
    item.sku,
    pickSizes(item, ['actualSize', 'actualPickupSize']),
  ])
  return quantities
    .map(each => JSON.stringify(each))
    .toSorted()
    .join()
}

/** Who signed has signed for the goods that there were before the office changed them, and signs again. */
export function clearOutdatedSignatures<Route extends Signed>(before: Route, route: Route): Route {
  const outdated = Object.keys(route.stop.stopSignatureById).filter(id => {
    const stop = route.entities.entities.stops[id]
    return isStopInProgress(stop) && getGoods(before, stop?.location) !== getGoods(route, stop?.location)
  })
  if (outdated.length === 0) return route
  return {
    ...route,
    stop: outdated.reduce((stop, id) => stopReducer(stop, clearSignature(Number(id))), route.stop),
  }
}
