type Id = number
type Table<Item> = Readonly<Record<string, Item>>

/** The records in the order of the ids; ids without a record are skipped. */
export const pickByIds = <Item>(table: Table<Item>, ids: readonly (Id | string)[] = []): readonly Item[] =>
  ids.flatMap(id => table[id] ?? [])

/**
 * The records that the parents list under the key, by id; ids without a record are skipped. `stamp` gives the fields
 * that a child takes from its parent; of two parents the later one counts.
 */
export function collectChildren<
  IdsKey extends string,
  Parent extends { readonly [Key in IdsKey]?: readonly Id[] },
  Child extends object,
>(
  parents: Iterable<Parent>,
  childTable: Table<Child>,
  idsKey: IdsKey,
  stamp?: (parent: Parent) => Partial<Child>,
): Table<Child> {
  const children: Record<string, Child> = {}
  for (const parent of parents) {
    for (const id of parent[idsKey] ?? []) {
      const child = childTable[id]
      if (child) children[id] = stamp ? { ...child, ...stamp(parent) } : child
    }
  }
  return children
}

/**
 * What the items refer to under `refKey`, each record with the ids of its items under `idsKey`. Items hold the record
 * itself, or its key in the table.
 */
export function groupByReference<Owner extends object, RefKey extends string, IdsKey extends string>(
  items: Iterable<{ readonly id: Id } & { readonly [Key in RefKey]?: Owner | Id | string }>,
  table: Table<Owner> | undefined,
  refKey: RefKey,
  idsKey: IdsKey,
): Table<Owner & { readonly [Key in IdsKey]: readonly Id[] }> {
  const groups = new Map<unknown, { readonly owner: Owner; readonly ids: Set<Id> }>()
  for (const item of items) {
    const reference: Owner | Id | string | undefined = item[refKey]
    const refId = typeof reference === 'object' ? (reference as { readonly id?: Id }).id : reference
    const owner = table && refId !== undefined ? table[refId] : reference
    if (!refId || typeof owner !== 'object') continue
    const group = groups.get(refId) ?? { owner, ids: new Set() }
    groups.set(refId, group)
    group.ids.add(item.id)
  }
  return Object.fromEntries(
    [...groups].map(([refId, { owner, ids }]) => [refId, { ...owner, [idsKey]: [...ids] }]),
  )
}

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
