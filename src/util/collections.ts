type Id = number
type Table<Item> = Readonly<Record<string, Item>>

export const idsOf = (records: readonly { readonly id: Id }[] = []): readonly Id[] =>
  records.map(({ id }) => id)

/** The records in the order of the ids; ids without a record are skipped. */
export const pickByIds = <Item>(table: Table<Item>, ids: readonly (Id | string)[] = []): readonly Item[] =>
  ids.flatMap(id => table[id] ?? [])

/** In the order in which the keys first come. */
export function groupBy<Item, Key>(items: Iterable<Item>, keyOf: (item: Item) => Key): Map<Key, Item[]> {
  const groups = new Map<Key, Item[]>()
  for (const item of items) {
    const key = keyOf(item)
    const group = groups.get(key)
    if (group) group.push(item)
    else groups.set(key, [item])
  }
  return groups
}

export function sortByKey<Item>(
  items: readonly Item[],
  keyOf: (item: Item) => number | string,
  descending = false,
): readonly Item[] {
  const before = descending ? 1 : -1
  return [...items].sort((first, second) => {
    const [a, b] = [keyOf(first), keyOf(second)]
    if (a === b) return 0
    return a < b ? before : -before
  })
}

/** The items by id, numbered anew after one of them was moved. */
export function moveAndResequence<Item extends { readonly id: Id }>(
  items: readonly Item[],
  fromIndex: number,
  toIndex: number,
): Table<Item & { readonly plannedSequenceNum: number }> {
  const moved = [...items]
  moved.splice(toIndex, 0, ...moved.splice(fromIndex, 1))
  return Object.fromEntries(moved.map((item, index) => [item.id, { ...item, plannedSequenceNum: index + 1 }]))
}
