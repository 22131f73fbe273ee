import { createSelector } from 'reselect'
import { action } from '../store/action'
import { createReducer, on } from '../store/reducer'
import { createFragmentTypes } from './fragment'

/** The search box of a list. */
export interface ItemsFilterState {
  /** The text by which the list is filtered now. */
  readonly filter: string
}

const initialState: ItemsFilterState = { filter: '' }

export function createItemsFilterActions(moduleName: string, fragmentName = '') {
  const { typeOf, RESET_REDUCER_STATE } = createFragmentTypes(moduleName, fragmentName)
  const FILTER = typeOf<string>('FILTER')
  return {
    FILTER,
    RESET_REDUCER_STATE,
    filter: action(FILTER),
    resetReducerState: action(RESET_REDUCER_STATE),
  }
}

export const createItemsFilterReducer = (actions: ReturnType<typeof createItemsFilterActions>) =>
  createReducer<ItemsFilterState>(
    initialState,
    on(actions.FILTER, (search, filter) => {
      search.filter = filter
    }),
    on(actions.RESET_REDUCER_STATE, () => initialState),
  )

/** A field by its name, or one that lies deeper by the names that lead there. */
type FieldPath<Item> = (keyof Item & string) | readonly [keyof Item & string, ...string[]]

interface FilteredList<State, Item> {
  readonly getAllItems: (state: State) => readonly Item[]
  /** Where the text is looked for. */
  readonly fields: readonly FieldPath<Item>[]
}

/** `getFragment` finds the search box in the state. */
export function createItemsFilterSelectors<State, Item>(
  getFragment: (state: State) => ItemsFilterState | undefined,
  { getAllItems, fields }: FilteredList<State, Item>,
) {
  const getFilter = (state: State) => (getFragment(state) ?? initialState).filter
  const getFilteredItems = createSelector([getAllItems, getFilter], (items, filter) =>
    filterItems(items, filter, fields),
  )
  return { getFilter, getFilteredItems }
}

function filterItems<Item>(items: readonly Item[], filter: string, fields: readonly FieldPath<Item>[]) {
  if (!filter) return items
  const text = filter.trim().toUpperCase()
  return items.filter(item =>
    fields.some(field => {
      const value = getIn(item, [field].flat())
      return Boolean(value) && String(value).toUpperCase().includes(text)
    }),
  )
}

const getIn = (value: unknown, path: readonly string[]): unknown =>
  path.reduce((inner, name) => (inner as Record<string, unknown> | null | undefined)?.[name], value)
