/*
 * Checks the dialog fragment's actions, reducer and selectors by running them directly, with no
 * store. The `consignee` creators serve the first two tests: one reads their type strings, the
 * other feeds what they create through the reducer. The last test needs neither, since it covers
 * the time before there is any state.
 */
import { expect, it } from 'vitest'
import { createPopupFragmentActions, createPopupFragmentReducer, createPopupFragmentSelectors } from './popup'

const consignee = createPopupFragmentActions<{ name: string; jobTitle: string }>('ui', 'addConsigneePopup')

it('names its actions after the module and the dialog', () => {
  expect(consignee).toMatchObject({
    SHOWED_POPUP: 'ui/ADD_CONSIGNEE_POPUP_SHOWED_POPUP',
    CLOSED_POPUP: 'ui/ADD_CONSIGNEE_POPUP_CLOSED_POPUP',
    SAVE_POPUP_DATA: 'ui/ADD_CONSIGNEE_POPUP_SAVE_POPUP_DATA',
    RESET_REDUCER_STATE: 'ui/RESET_UI_ADD_CONSIGNEE_POPUP_REDUCER_STATE',
  })
  // Without a dialog name the types carry the module's alone.
  expect(createPopupFragmentActions('audit')).toMatchObject({
    SHOWED_POPUP: 'audit/SHOWED_POPUP',
    RESET_REDUCER_STATE: 'audit/RESET_AUDIT_REDUCER_STATE',
  })
})

it('keeps its data apart from whether it is shown', () => {
  const reducer = createPopupFragmentReducer(consignee)
  // Each call starts again from the initial state, so the sequences below don't affect one
  // another.
  const after = (...actions: Parameters<typeof reducer>[1][]) => actions.reduce(reducer, reducer.initialState)
  // Each save carries one field. The second must leave the first in place.
  const filled = [consignee.savePopUpData({ name: 'Ana' }), consignee.savePopUpData({ jobTitle: 'Clerk' })]

  expect(after(...filled)).toEqual({ isVisible: false, name: 'Ana', jobTitle: 'Clerk' })
  expect(after(...filled, consignee.showPopUp(), consignee.closePopUp())).toEqual(after(...filled))
  // What is saved is spread over the whole state, so it can open the dialog too.
  expect(after(consignee.savePopUpData({ isVisible: true })).isVisible).toBe(true)
  expect(after(...filled, consignee.showPopUp(), consignee.resetReducerState())).toEqual({ isVisible: false })
})

it('reads as closed and empty before its first use, and always as the same record', () => {
  const { isVisible, getData } = createPopupFragmentSelectors((_: object) => undefined)
  expect(isVisible({})).toBe(false)
  // `toBe`, not `toEqual`: a new object on each read would look like a change to whoever compares
  // by reference.
  expect(getData({})).toBe(getData({}))
})
