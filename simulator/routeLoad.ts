import { project } from './query'
import type { Id, Route } from './records'

/** What the app asks of a route: lists of fields for its parts. */
export interface RouteLoad {
  routeId: Id
  routeFilters?: readonly string[]
  stopFilters?: readonly string[]
  locationsFilters?: readonly string[]
  ordersFilters?: readonly string[]
  lineItemsFilters?: readonly string[]
  locationPendingPaymentFilters?: readonly string[]
  consignedSkuFilters?: readonly string[]
  holderMaterialsFilters?: readonly string[]
}

const below = (place: string, filters: readonly string[] = []) => filters.map(filter => `${place}.${filter}`)

/** A part without a list is left out; the app takes a route without an id for one that is gone. */
export const loadRoute = (route: Route, load: RouteLoad, isTerse: boolean) => {
  const filters = [
    'id',
    ...(load.routeFilters ?? []),
    ...below('stops', load.stopFilters),
    ...below('stops.location', load.locationsFilters),
    ...below('stops.orders', load.ordersFilters),
    ...below('stops.orders.lineItems', load.lineItemsFilters),
    ...below('locationPendingPayments', load.locationPendingPaymentFilters),
    ...below('consignedSkus', load.consignedSkuFilters),
    ...below('holderMaterials', load.holderMaterialsFilters),
  ]
  return project(route, filters, isTerse)
}
