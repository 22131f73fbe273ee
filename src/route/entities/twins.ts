import type { Id, Order, RouteTables, Stop, Table } from '../records'
import { mergeTable } from './merge'
import { nextId } from './nextId'

// A record that was made on the phone has an invented id there. The server gives it another one, and knows it by its
// key.

type Ids = ReadonlyMap<Id, Id>
const NO_IDS: Ids = new Map()
/** Maps the ids that records have to the ids that they should get. */
export interface NewIds {
  readonly stops: Ids
  readonly orders: Ids
  readonly lineItems: Ids
}

interface Keyed {
  readonly id: Id
  readonly key?: string
  readonly serverId?: Id
}

const forEachTable = (find: (table: keyof NewIds) => Ids): NewIds => ({
  stops: find('stops'),
  orders: find('orders'),
  lineItems: find('lineItems'),
})

/** Records that were made on the phone: their ids there, by the server's. */
function findTwins(stored: Table<Keyed>, answered: Table<Keyed> = {}): Ids {
  const twins = new Map<Id, Id>()
  let idsByKey: ReadonlyMap<string | undefined, Id> | undefined
  for (const { id, key } of Object.values(answered)) {
    const holder = stored[id]
    if (!key || (holder?.key === key && holder.serverId === undefined)) continue
    idsByKey ??= new Map(Object.values(stored).map(record => [record.key, record.id]))
    const twin = idsByKey.get(key)
    if (twin !== undefined) twins.set(id, twin)
  }
  return twins
}

/** From the ids that the phone invented to the server's. */
export const findServerIds = (stored: RouteTables, answered: Partial<RouteTables>): NewIds =>
  forEachTable(
    name => new Map([...findTwins(stored[name], answered[name])].map(([serverId, id]) => [id, serverId])),
  )

/**
 * From the server's ids to those on the phone. Where the phone has given an id to a record of its own, the server's
 * record gets another one.
 */
export const findPhoneIds = (stored: RouteTables, answered: Partial<RouteTables>): NewIds =>
  forEachTable(name => {
    const ids = new Map(findTwins(stored[name], answered[name]))
    let free: Id | undefined
    for (const { id, key } of Object.values<Keyed>(answered[name] ?? {})) {
      const holder = stored[name][id]
      if (ids.has(id) || !key || !holder?.key || holder.key === key) continue
      free ??= nextId({ ...stored[name], ...answered[name] })
      ids.set(id, free)
      free += 1
    }
    return ids
  })

/** The phone's id of what the server calls so; none when the phone doesn't have it. */
export function getPhoneId(table: Table<Keyed>, serverId: Id): Id | undefined {
  const isMeant = (record?: Keyed) => record && (record.serverId ?? record.id) === serverId
  return isMeant(table[serverId]) ? serverId : Object.values(table).find(isMeant)?.id
}

/** Notes on the records what the server calls them. */
export function noteServerIds(tables: RouteTables, { stops, orders }: NewIds): RouteTables {
  if (stops.size + orders.size === 0) return tables
  const note = <Item extends Stop | Order>(table: Table<Item>, ids: Ids): Table<Item> => {
    const known = [...ids].filter(([, id]) => id in table)
    const notes = Object.fromEntries(known.map(([serverId, id]) => [id, { serverId }]))
    return mergeTable<Stop | Order>(table, notes) as Table<Item>
  }
  return { ...tables, stops: note(tables.stops, stops), orders: note(tables.orders, orders) }
}

/** Files the entries of a table under the new ids. */
export function renameEntries<Item>(table: Table<Item>, ids: Ids): Table<Item> {
  if (![...ids.keys()].some(id => id in table)) return table
  return Object.fromEntries(Object.entries(table).map(([id, item]) => [ids.get(Number(id)) ?? id, item]))
}

const renameOne = (ids: Ids, id: Id): Id => ids.get(id) ?? id
const renameAll = (ids: Ids, list: readonly Id[]) => list.map(id => renameOne(ids, id))

/** `relate` renames what a record names. */
function renameTable<Item extends Keyed>(
  table: Table<Item> | undefined,
  ids: Ids,
  relate: (item: Item) => Item,
): Table<Item> | undefined {
  if (!table) return undefined
  const renamed = Object.entries(table).map(([before, item]): [Id | string, Item] => {
    const id = ids.get(Number(before))
    if (id === undefined) return [before, relate(item)]
    const { serverId: _, ...fields } = relate(item)
    return [id, { ...fields, id } as Item]
  })
  return Object.fromEntries(renamed)
}

/** Gives records their new ids, also where other records name them. */
export function renameRecords(tables: Partial<RouteTables>, ids: NewIds): Partial<RouteTables> {
  const { stops, orders, lineItems } = ids
  if (stops.size + orders.size + lineItems.size === 0) return tables
  return {
    ...tables,
    routes: renameTable(tables.routes, NO_IDS, route =>
      route.stops && !route.etaRoute ? { ...route, stops: renameAll(stops, route.stops) } : route,
    ),
    stops: renameTable(tables.stops, stops, stop =>
      stop.orders ? { ...stop, orders: renameAll(orders, stop.orders) } : stop,
    ),
    orders: renameTable(tables.orders, orders, order => ({
      ...order,
      ...(order.stopId && { stopId: renameOne(stops, order.stopId) }),
      ...(order.lineItems && { lineItems: renameAll(lineItems, order.lineItems) }),
    })),
    lineItems: renameTable(tables.lineItems, lineItems, item =>
      item.orderId && orders.has(item.orderId) ? { ...item, orderId: renameOne(orders, item.orderId) } : item,
    ),
  }
}
