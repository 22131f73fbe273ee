import { isRecord } from '../util/record'
import type { Ref, Table } from './records'

/** Names the type of an answer that's taken as the server sent it. */
export const asSent = <Data>(answer: Data): Data => answer

/** A list of records as the server should send it: nothing means none, and what is no record is left out. */
export function recordsIn<Item>(answer: readonly Item[] | undefined): readonly Item[] {
  if (answer === undefined || answer === null) return []
  if (!Array.isArray(answer)) throw new Error('The answer is no list')
  return answer.filter(isRecord) as readonly Item[]
}

/** A record as the server should send it, or nothing. */
export function recordIn<Item extends object>(answer: Item | undefined): Item | undefined {
  const record = answer ?? undefined
  if (record !== undefined && !isRecord(record)) throw new Error('The answer is no record')
  return record
}

/** The first record, or one without fields. */
export const first = <Item>(items?: readonly Item[]): Partial<Item> => recordsIn(items)[0] ?? {}

/** Of two items with the same key the later one stays. */
export const byKey = <Item, Value = Item>(
  items: readonly Item[] | undefined,
  keyOf: (item: Item) => string | number,
  toValue: (item: Item) => Value = item => item as unknown as Value,
): Table<Value> => Object.fromEntries(recordsIn(items).map(item => [keyOf(item), toValue(item)]))

export const byId = <Item extends Ref>(items?: readonly Item[]): Table<Item> => byKey(items, ({ id }) => id)

interface AuditFields {
  readonly creationDate?: unknown
  readonly creator?: unknown
  readonly lastModificationDate?: unknown
  readonly lastModifier?: unknown
  readonly lastModifierAddress?: unknown
}

/** Without the fields that say who changed the record. */
export function deleteUnwantedProps<Item extends object>(item: Item & AuditFields): Item {
  const { creationDate, creator, lastModificationDate, lastModifier, lastModifierAddress, ...wanted } = item
  return wanted as unknown as Item
}
