import { FAILURES, Refusal } from './failures'
import type { Data, Route } from './records'

const viewOf = (route: Route) => ({
  route,
  primaryEquipment: route.equipmentAssignments.find(({ principal }) => principal)?.equipment,
})

const TABLES: Readonly<Record<string, (data: Data) => readonly object[]>> = {
  Driver: data => data.drivers,
  Equipment: data => data.equipment,
  Location: data => data.locations,
  Route: data => data.routes,
  RouteDriver: ({ routes }) =>
    routes.flatMap(route => route.driverAssignments.map(assignment => ({ ...assignment, route }))),
  RouteEquipment: ({ routes }) =>
    routes.flatMap(route => route.equipmentAssignments.map(assignment => ({ ...assignment, route }))),
  RouteView: data => data.routes.map(viewOf),
  Sku: data => data.skus,
  SkuOrganizationPriceList: data => data.skuPrices,
  SkuSizeConversion: data => data.skuSizeConversions,
  Stop: ({ routes }) => routes.flatMap(route => route.stops.map(stop => ({ ...stop, route }))),
  Survey: data => data.surveys,
}

/** The records of an entity, by the name that the queries give it. */
export function tableOf(data: Data, entity: string): readonly object[] {
  const records = TABLES[entity]?.(data) ?? data.lookups[entity]
  if (!records) throw new Refusal(FAILURES['unknown call'], `Entity ${entity}`)
  return records
}
