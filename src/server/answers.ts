import { isRecord } from '../util/record'
import type { Ref, Table } from './records'

/** Names the type of an answer that's taken as the server sent it. */
export const asSent = <Data>(answer: Data): Data => answer

/** A record as the server should send it, or nothing. */
export function recordIn<Item>(answer: Item | undefined): Item | undefined {
  if (answer !== undefined && !isRecord(answer)) throw new Error('The answer is no record')
  return answer
}

/** A list of records as the server should send it: nothing means none, and what is no record is left out. */
export function recordsIn<Item>(answer: readonly Item[] | undefined): readonly Item[] {
  if (answer === undefined || answer === null) return []
  if (!Array.isArray(answer)) throw new Error('The answer is no list')
  return answer.filter(isRecord) as readonly Item[]
}

/** The first record, or one without fields. */
export const first = <Item>(items?: readonly Item[]): Partial<Item> => recordsIn(items)[0] ?? {}

/** Of two items with the same key the later one stays. One without a key can't be found again. */
export const byKey = <Item, Value = Item>(
  items: readonly Item[] | undefined,
  keyOf: (item: Item) => string | number | undefined,
  toValue: (item: Item) => Value = item => item as unknown as Value,
): Table<Value> =>
  Object.fromEntries(
    recordsIn(items)
      .map(item => [keyOf(item) ?? '', toValue(item)] as const)
      .filter(([key]) => key !== ''),
  )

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
