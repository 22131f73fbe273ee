interface Offer<State, Args extends readonly unknown[]> {
  readonly isOffered: (state: State, ...args: Args) => boolean
}

const known = new WeakMap<object, Map<string, readonly unknown[]>>()

/** The rows of an ordered table that are offered now: the very same list as long as they're the same rows. */
export function getOffered<State, Args extends readonly unknown[], Row extends Offer<State, Args>>(
  table: readonly (Row & Offer<State, Args>)[],
  state: State,
  ...args: Args
): readonly Row[] {
  const offered = table.filter(({ isOffered }) => isOffered(state, ...args))
  const lists = known.get(table) ?? new Map<string, readonly unknown[]>()
  known.set(table, lists)
  const name = offered.map(row => table.indexOf(row)).join()
  const list = lists.get(name) ?? offered
  lists.set(name, list)
  return list as readonly Row[]
}
