import type { Id, RouteTables, Sizes, Table } from '../records'
import { getFirstActualSize } from '../rules/sizes'
import { patchAll } from './merge'
import { isBegun, isFinished } from './phoneWork'
import { asPlanned, getIdsAtStops } from './quantitiesAtStops'

const hasSizes = (record: Sizes, sizes: Sizes): boolean =>
  Object.entries(sizes).every(([field, size]) => (record[field as keyof Sizes] ?? 0) === size)

/**
 * At an open stop all that nobody has counted goes as planned: it follows a plan that the office has changed. What was
 * delivered already stays.
 */
export function followPlan(
  tables: RouteTables,
  before: RouteTables,
  deliveredStops: Table<true>,
): RouteTables {
  const open = Object.values(tables.stops).filter(
    stop => isBegun(stop) && !isFinished(stop) && !deliveredStops[stop.id],
  )
  const ids = getIdsAtStops(
    tables,
    open.map(({ id }) => id),
  )
  const follow = <Item extends Sizes>(table: Table<Item>, old: Table<Item>, of: readonly (Id | string)[]) => {
    const isOutdated = (id: Id | string) => {
      const [record, own] = [table[id], old[id]]
      if (!record || !own || getFirstActualSize(own) === 0) return false
      return hasSizes(record, asPlanned(own)) && !hasSizes(record, asPlanned(record))
    }
    return patchAll(table, of.filter(isOutdated), record => asPlanned(record) as Partial<Item>)
  }
  const stops = follow(tables.stops, before.stops, ids.stops)
  const orders = follow(tables.orders, before.orders, ids.orders)
  const lineItems = follow(tables.lineItems, before.lineItems, ids.lineItems)
  const isSame = stops === tables.stops && orders === tables.orders && lineItems === tables.lineItems
  return isSame ? tables : { ...tables, stops, orders, lineItems }
}
