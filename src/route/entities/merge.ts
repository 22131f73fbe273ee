import { isRecord, type PlainRecord } from '../../util/record'
import type { Id, RecordOf, RouteTableName, RouteTables, Table } from '../records'

// Every function here gives back the very record, list or table that it was given when nothing in it changes: then
// nothing that was computed from it has to be computed again.

/** How records that come in are laid over those that are there. */
export interface MergeRules {
  /** Ids that only the stored list has stay in it. Else the new list takes its place, as other lists do. */
  readonly unitesIds: boolean
  /** An empty list takes nothing away: some servers send one where they weren't asked. */
  readonly ignoresEmptyLists: boolean
}

const PLAIN_RULES: MergeRules = { unitesIds: false, ignoresEmptyLists: false }

const isList = (value: unknown): value is readonly unknown[] => Array.isArray(value)

function isEqual(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true
  if (isList(one) && isList(other)) {
    return one.length === other.length && one.every((item, index) => isEqual(item, other[index]))
  }
  if (!isRecord(one) || !isRecord(other)) return false
  const fields = Object.keys(one)
  return (
    fields.length === Object.keys(other).length &&
    fields.every(field => field in other && isEqual(one[field], other[field]))
  )
}

const isListOfIds = (list: readonly unknown[]): list is readonly Id[] =>
  list.every(item => typeof item === 'number')

function mergeLists(stored: readonly unknown[], incoming: readonly unknown[], rules: MergeRules) {
  const { unitesIds, ignoresEmptyLists } = rules
  if (ignoresEmptyLists && incoming.length === 0) return stored
  if (!unitesIds || !isListOfIds(stored) || !isListOfIds(incoming)) return keepIfEqual(stored, incoming)
  const known = new Set(stored)
  const added = incoming.filter(id => !known.has(id))
  return added.length > 0 ? [...stored, ...added] : stored
}

const isOther = (one: PlainRecord, other: PlainRecord) =>
  one.id !== undefined && other.id !== undefined && one.id !== other.id

function mergeValues(stored: unknown, incoming: unknown, rules: MergeRules): unknown {
  if (incoming === undefined) return stored
  if (incoming === null) return undefined
  if (isList(stored) && isList(incoming)) return mergeLists(stored, incoming, rules)
  if (isRecord(stored) && isRecord(incoming) && !isOther(stored, incoming)) {
    return mergeRecords(stored, incoming, rules)
  }
  return incoming
}

/** Lays a record over another, field by field at every depth. Null takes a field away. */
export function mergeRecords<Item extends object>(
  stored: Item,
  incoming: Incoming<Item>,
  rules: MergeRules = PLAIN_RULES,
): Item {
  let merged: Record<string, unknown> | undefined
  for (const field in incoming) {
    const before = (stored as PlainRecord)[field]
    const after = mergeValues(before, incoming[field], rules)
    if (Object.is(before, after)) continue
    merged ??= { ...(stored as PlainRecord) }
    if (after === undefined) delete merged[field]
    else merged[field] = after
  }
  return (merged as Item | undefined) ?? stored
}

type Incoming<Item> = { readonly [Field in keyof Item]?: Item[Field] | null }

/** Lays the records of a table over those of another. The others stay. */
export function mergeTable<Item extends object>(
  stored: Table<Item>,
  incoming: Table<Incoming<Item>> = {},
  rules?: MergeRules,
): Table<Item> {
  const changes: Record<string, Item> = {}
  for (const id in incoming) {
    const before = stored[id]
    const after = mergeRecords(before ?? ({} as Item), incoming[id] ?? {}, rules)
    if (after !== before) changes[id] = after
  }
  return putAll(stored, changes)
}

/** Does so with every table that comes in. */
export function mergeTables(
  stored: RouteTables,
  incoming: { readonly [Name in RouteTableName]?: Table<Incoming<RecordOf<Name>>> },
  rules?: MergeRules,
): RouteTables {
  const changes: Record<string, unknown> = {}
  for (const [name, table] of Object.entries(incoming)) {
    const before: Table<object> = stored[name as RouteTableName]
    const after = mergeTable(before, table, rules)
    if (after !== before) changes[name] = after
  }
  return Object.keys(changes).length > 0 ? { ...stored, ...changes } : stored
}

const keepIfEqual = <Value>(stored: Value | undefined, next: Value): Value =>
  stored !== undefined && isEqual(stored, next) ? stored : next

/** Puts fields in the place of others. */
export function mergeFields<Item extends object>(stored: Item, fields: Partial<Item>): Item {
  const changes: Partial<Item> = {}
  for (const field in fields) {
    const next = keepIfEqual(stored[field], fields[field])
    if (next !== stored[field]) changes[field] = next
  }
  return Object.keys(changes).length > 0 ? { ...stored, ...changes } : stored
}

/** Puts a table in the place of another. */
export function replaceTable<Item>(stored: Table<Item>, next: Table<Item>): Table<Item> {
  const ids = Object.keys(next)
  const table: Record<string, Item> = {}
  let isSame = ids.length === Object.keys(stored).length
  for (const [id, record] of Object.entries(next)) {
    const kept = keepIfEqual(stored[id], record)
    table[id] = kept
    isSame &&= kept === stored[id]
  }
  return isSame ? stored : table
}

export const putAll = <Item>(table: Table<Item>, records: Table<Item>): Table<Item> =>
  Object.keys(records).length > 0 ? { ...table, ...records } : table

/** Changes some records of a table. Ids without a record are passed over. */
export function patchAll<Item extends object>(
  table: Table<Item>,
  ids: readonly (Id | string)[],
  change: (record: Item) => Partial<Item>,
): Table<Item> {
  const changes: Record<string, Item> = {}
  for (const id of ids) {
    const record = table[id]
    const changed = record && mergeFields(record, change(record))
    if (changed && changed !== record) changes[id] = changed
  }
  return putAll(table, changes)
}

export function dropAll<Item>(table: Table<Item>, ids: readonly (Id | string)[]): Table<Item> {
  const present = ids.filter(id => id in table)
  if (present.length === 0) return table
  const rest: Record<string, Item> = { ...table }
  for (const id of present) delete rest[id]
  return rest
}

export const mapTable = <Item, Result = Item>(
  table: Table<Item> = {},
  change: (item: Item) => Result,
): Table<Result> => Object.fromEntries(Object.entries(table).map(([id, item]) => [id, change(item)]))
