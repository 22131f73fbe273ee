import { createSelector } from 'reselect'
import { action } from '../store/action'
import { createReducer, on } from '../store/reducer'
import { createFragmentTypes } from './fragment'

/** The search box of a list. */
export interface ItemsFilterState {
  /** The text by which the list is filtered now. */
  readonly filter: string
  /** The text in the field, where it isn't applied at once. */
  readonly fieldValue: string
  readonly isOpen: boolean
}

const initialState: ItemsFilterState = { filter: '', fieldValue: '', isOpen: false }

export function createItemsFilterActions(moduleName: string, fragmentName = '') {
  const { typeOf, RESET_REDUCER_STATE } = createFragmentTypes(moduleName, fragmentName)
  const FILTER = typeOf<string>('FILTER')
  const SET_SEARCH_FIELD_VALUE = typeOf<string>('SET_SEARCH_FIELD_VALUE')
  const OPEN_SEARCH = typeOf('OPEN_SEARCH')
  const CLOSE_SEARCH = typeOf('CLOSE_SEARCH')
  return {
    FILTER,
    SET_SEARCH_FIELD_VALUE,
    OPEN_SEARCH,
    CLOSE_SEARCH,
    RESET_REDUCER_STATE,
    filter: action(FILTER),
    setSearchFieldValue: action(SET_SEARCH_FIELD_VALUE),
    openSearch: action(OPEN_SEARCH),
    closeSearch: action(CLOSE_SEARCH),
    resetReducerState: action(RESET_REDUCER_STATE),
  }
}

export const createItemsFilterReducer = (actions: ReturnType<typeof createItemsFilterActions>) =>
  createReducer<ItemsFilterState>(
    initialState,
    on(actions.FILTER, (search, filter) => {
      search.filter = filter
    }),
    on(actions.SET_SEARCH_FIELD_VALUE, (search, text) => {
      search.fieldValue = text
    }),
    on(actions.OPEN_SEARCH, search => {
      search.isOpen = true
    }),
    on(actions.CLOSE_SEARCH, search => {
      search.isOpen = false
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

interface ItemsFilterSelectors<State> {
  readonly getFilter: (state: State) => string
  readonly getSearchFieldValue: (state: State) => string
  readonly isSearchOpen: (state: State) => boolean
}

/** `getFragment` finds the search box in the state. With a list it also gives the items that are left of it. */
export function createItemsFilterSelectors<State>(
  getFragment: (state: State) => ItemsFilterState | undefined,
): ItemsFilterSelectors<State>
export function createItemsFilterSelectors<State, Item>(
  getFragment: (state: State) => ItemsFilterState | undefined,
  list: FilteredList<State, Item>,
): ItemsFilterSelectors<State> & { readonly getFilteredItems: (state: State) => readonly Item[] }
export function createItemsFilterSelectors<State, Item>(
  getFragment: (state: State) => ItemsFilterState | undefined,
  list?: FilteredList<State, Item>,
) {
  const read = (state: State) => getFragment(state) ?? initialState
  const selectors: ItemsFilterSelectors<State> = {
    getFilter: state => read(state).filter,
    getSearchFieldValue: state => read(state).fieldValue,
    isSearchOpen: state => read(state).isOpen,
  }
  if (!list) return selectors
  const getFilteredItems = createSelector([list.getAllItems, selectors.getFilter], (items, filter) =>
    filterItems(items, filter, list.fields),
  )
  return { ...selectors, getFilteredItems }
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
