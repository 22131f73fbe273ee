import { createSelector } from 'reselect'
import type { Id, Ref } from '../server/records'
import { action } from '../store/action'
import { createReducer, on } from '../store/reducer'
import { createFragmentTypes } from './fragment'

/** A list from which the driver picks one entry. */
export interface ReasonSelectionFragment {
  readonly selectedItem?: Id
}

export function createReasonSelectionActions(moduleName: string, fragmentName = '') {
  const { typeOf, RESET_REDUCER_STATE } = createFragmentTypes(moduleName, fragmentName)
  const TOGGLE_REASON_SELECTION = typeOf<Id>('TOGGLE_REASON_SELECTION')
  const FINISH_ITEM_SELECTING = typeOf('FINISH_ITEM_SELECTING')
  return {
    TOGGLE_REASON_SELECTION,
    FINISH_ITEM_SELECTING,
    RESET_REDUCER_STATE,
    /** Picks an entry in place of the one that is picked; the same entry again leaves none. */
    toggleReasonSelection: action(TOGGLE_REASON_SELECTION),
    /** The driver is sure: whoever opened the list reads what is picked. */
    finishItemSelecting: action(FINISH_ITEM_SELECTING),
    resetReducerState: action(RESET_REDUCER_STATE),
  }
}

export const createReasonSelectionReducer = (actions: ReturnType<typeof createReasonSelectionActions>) =>
  createReducer<ReasonSelectionFragment>(
    {},
    on(actions.TOGGLE_REASON_SELECTION, ({ selectedItem }, id) =>
      id === selectedItem ? {} : { selectedItem: id },
    ),
    on(actions.RESET_REDUCER_STATE, () => ({})),
  )

export function createReasonSelectionSelectors<State, Item extends Ref>(
  getFragment: (state: State) => ReasonSelectionFragment,
  getItems: (state: State) => readonly Item[],
) {
  const getSelectedItemId = (state: State) => getFragment(state).selectedItem
  return {
    getSelectedItemId,
    getItemsWithSelection: createSelector([getItems, getSelectedItemId], (items, selectedId) =>
      items.map(item => ({ ...item, isSelected: item.id === selectedId })),
    ),
  }
}
