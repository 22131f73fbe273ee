import type { Id, Order, RouteTables, Stop, Table } from '../records'
import { mergeTable } from './merge'
import { nextId } from './nextId'

// A record that was made on the phone has an invented id, and keeps it: what the phone remembers of it is kept by id. The
// server knows it by its key, and gives it another id. So whatever names it by that one is translated first.

type Ids = ReadonlyMap<Id, Id>
const NO_IDS: Ids = new Map()
/** From the ids that records have elsewhere to those on the phone, where they differ. */
interface NewIds {
  readonly stops: Ids
  readonly orders: Ids
  readonly lineItems: Ids
}

interface Keyed {
  readonly id: Id
  readonly key?: string
  readonly serverId?: Id
}

/** Where the phone has given an id to a record of its own, another one with that id gets a new one. */
function findIds(stored: Table<Keyed>, named: Table<Keyed> = {}): Ids {
  const ids = new Map<Id, Id>()
  let idsByKey: ReadonlyMap<string | undefined, Id> | undefined
  let free: Id | undefined
  for (const { id, key } of Object.values(named)) {
    const holder = stored[id]
    if (!key || (holder?.key === key && holder.serverId === undefined)) continue
    idsByKey ??= new Map(Object.values(stored).map(record => [record.key, record.id]))
    const own = idsByKey.get(key)
    if (own !== undefined) ids.set(id, own)
    else if (holder?.key) {
      free ??= nextId({ ...stored, ...named })
      ids.set(id, free)
      free += 1
    }
  }
  return ids
}

export const findPhoneIds = (stored: RouteTables, named: Partial<RouteTables>): NewIds => ({
  stops: findIds(stored.stops, named.stops),
  orders: findIds(stored.orders, named.orders),
  lineItems: findIds(stored.lineItems, named.lineItems),
})

/** The phone's id of what the server calls so; none when the phone doesn't have it. */
export function getPhoneId(table: Table<Keyed>, serverId: Id): Id | undefined {
  const isMeant = (record?: Keyed) => record && (record.serverId ?? record.id) === serverId
  return isMeant(table[serverId]) ? serverId : Object.values(table).find(isMeant)?.id
}

/** Notes on the records what the server calls them. */
export function noteServerIds<Tables extends Partial<RouteTables>>(
  tables: Tables,
  { stops, orders }: NewIds,
): Tables {
  if (stops.size + orders.size === 0) return tables
  const note = <Item extends Stop | Order>(table: Table<Item> = {}, ids: Ids): Table<Item> => {
    const known = [...ids].filter(([, id]) => id in table)
    const notes = Object.fromEntries(known.map(([serverId, id]) => [id, { serverId }]))
    return mergeTable<Stop | Order>(table, notes) as Table<Item>
  }
  return { ...tables, stops: note(tables.stops, stops), orders: note(tables.orders, orders) }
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
    return [id, { ...relate(item), id }]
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

/** An answer of the server with the phone's ids. */
export function toPhoneIds(stored: RouteTables, answered: Partial<RouteTables>): Partial<RouteTables> {
  const ids = findPhoneIds(stored, answered)
  return noteServerIds(renameRecords(answered, ids), ids)
}
