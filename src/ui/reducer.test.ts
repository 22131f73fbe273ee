/*
 * Runs real actions through the UI reducer without a store, and checks what a logout keeps, what
 * is stored and restored, and how rows are selected.
 */
import { expect, it } from 'vitest'
import type { Action } from '../store/action'
import * as ui from './actions'
import { initialState, reducer, restore, toStored } from './reducer'

const after = (...actions: Action[]) => actions.reduce(reducer, initialState)

it('closes everything at a logout, but leaves the driver on the page and the tour finished', () => {
  const before = [
    ui.pushNavigation('LoginPage'),
    ui.finishOnBoardPage(),
    ui.allowBackButton(true),
    ui.startNav(),
  ]
  // These touch a tab, a menu and a dialog, which the reset has to undo; it starts from `kept`, so
  // the result must equal that state again.
  const rest = [ui.setStopListTab(1), ui.openSideMenu(), ui.forroPopupActions.showPopUp()]
  const kept = after(...before)
  expect([...rest, ui.resetUi()].reduce(reducer, kept)).toEqual(kept)
})

it('stores the dialog of a helper without the password', () => {
  const state = after(ui.helperLoginPopupActions.savePopUpData({ isVisible: true, password: 'secret' }))
  expect(toStored(state)).toMatchObject({ helperLoginPopup: { isVisible: true }, isFirstTime: true })
  // Searches the whole text, so the password would be found under any key.
  expect(JSON.stringify(toStored(state))).not.toMatch(/secret/)
})

it('comes back without the pages that the app no longer has', () => {
  const open = (...names: string[]) => ({ navigationStack: names.map(component => ({ component, key: '' })) })
  const pagesAfter = (stored: object) =>
    restore(initialState, stored).navigationStack.map(({ component }) => component)
  expect(pagesAfter(open('LoginPage', 'FormerPage'))).toEqual(['LoginPage'])
  // With its only page dropped the stack would be empty, so the initial one takes over.
  expect(pagesAfter(open('FormerPage'))).toEqual(['SettingsPage'])
})

it('opens one day of the mileage report at a time, and any number of the summary', () => {
  const state = after(
    ...[1, 2].flatMap(day => [
      ui.changeMileageReportSelection(day, true),
      ui.changeHosSummarySelection(day, true),
    ]),
  )
  // Day 2 came after day 1 and replaced it; in the summary both stay.
  expect(state.mileageReportGroupListSelection).toEqual({ 2: true })
  expect(state.hosSummaryGroupListSelection).toEqual({ 1: true, 2: true })
  // Without a day, the selection is emptied.
  expect(reducer(state, ui.changeMileageReportSelection()).mileageReportGroupListSelection).toEqual({})
})
