type Selector = (state: never) => unknown
type ValuesOf<Inputs extends readonly Selector[]> = {
  readonly [Index in keyof Inputs]: ReturnType<Inputs[Index]>
}

/** Two lists are the same when their items are. */
const isSame = (one: unknown, other: unknown): boolean =>
  one === other ||
  (Array.isArray(one) &&
    Array.isArray(other) &&
    one.length === other.length &&
    one.every((item, index) => item === other[index]))

function hasSameParts<Parts extends object>(one: Parts, other: Parts): boolean {
  for (const name in one) if (!isSame(one[name], other[name])) return false
  return true
}

interface Kept<Item, Parts, Result> {
  readonly item: Item
  readonly parts: Parts
  readonly result: Result
}

interface Recipe<State, Item, Inputs extends readonly Selector[], Parts, Result> {
  readonly items: (state: State) => readonly Item[]
  /** Where else the parts are found. */
  readonly inputs: Inputs
  /**
   * Everything that one result is made of: records of the tables, values, or lists of them. A record made on the
   * spot would be another part each time.
   */
  readonly partsOf: (item: Item, ...inputs: ValuesOf<Inputs>) => Parts
  readonly make: (parts: Parts) => Result
}

/**
 * A selector that gives one result for each item, and makes it again only when one of its parts has changed. When the
 * driver arrives at a stop, that stop is joined anew, and the 299 others are the very records that they were. While
 * all results stay, so does the list.
 */
export function deriveEach<
  State,
  Item extends { readonly id: unknown },
  const Inputs extends readonly Selector[],
  Parts extends object,
  Result,
>({ items: getItems, inputs: getInputs, partsOf, make }: Recipe<State, Item, Inputs, Parts, Result>) {
  type Entry = Kept<Item, Parts, Result>
  let items: readonly Item[] = []
  let inputs: ValuesOf<Inputs> | undefined
  let entries: readonly Entry[] = []
  let results: readonly Result[] = []

  return (state: State): readonly Result[] => {
    const nextItems = getItems(state)
    const nextInputs = getInputs.map(getInput => getInput(state as never)) as unknown as ValuesOf<Inputs>
    const hasSameInputs = isSame(inputs, nextInputs)
    if (hasSameInputs && items === nextItems) return results

    let byId: Map<unknown, Entry> | undefined
    const findLast = (item: Item, index: number): Entry | undefined => {
      const inPlace = entries[index]
      if (inPlace?.item.id === item.id) return inPlace
      byId ??= new Map(entries.map(entry => [entry.item.id, entry]))
      return byId.get(item.id)
    }
    const nextEntries = nextItems.map((item, index): Entry => {
      const last = findLast(item, index)
      if (last?.item === item && hasSameInputs) return last
      const parts = partsOf(item, ...nextInputs)
      return { item, parts, result: last && hasSameParts(parts, last.parts) ? last.result : make(parts) }
    })
    const nextResults = nextEntries.map(({ result }) => result)

    items = nextItems
    inputs = nextInputs
    entries = nextEntries
    if (!isSame(results, nextResults)) results = nextResults
    return results
  }
}
