import { action } from '../store/action'
import { createReducer, on, replaceOn } from '../store/reducer'
import { createFragmentTypes } from './fragment'

type NoData = Record<never, never>

/** A dialog: whether it's shown, and what it keeps. The one doesn't change the other. */
export type PopupFragment<Data extends object = NoData> = { readonly isVisible: boolean } & Readonly<
  Partial<Data>
>

type PopupFragmentActions<Data extends object = NoData> = ReturnType<typeof createPopupFragmentActions<Data>>

export function createPopupFragmentActions<Data extends object = NoData>(
  moduleName: string,
  fragmentName = '',
) {
  const { typeOf, RESET_REDUCER_STATE } = createFragmentTypes(moduleName, fragmentName)
  const SHOWED_POPUP = typeOf('SHOWED_POPUP')
  const CLOSED_POPUP = typeOf('CLOSED_POPUP')
  const SAVE_POPUP_DATA = typeOf<Partial<PopupFragment<Data>>>('SAVE_POPUP_DATA')
  return {
    SHOWED_POPUP,
    CLOSED_POPUP,
    SAVE_POPUP_DATA,
    RESET_REDUCER_STATE,
    showPopUp: action(SHOWED_POPUP),
    closePopUp: action(CLOSED_POPUP),
    /** Adds to what the dialog keeps; `isVisible` may be among it. */
    savePopUpData: action(SAVE_POPUP_DATA),
    resetReducerState: action(RESET_REDUCER_STATE),
  }
}

const closed = { isVisible: false }

export const createPopupFragmentReducer = <Data extends object>(actions: PopupFragmentActions<Data>) =>
  createReducer<PopupFragment<Data>>(
    closed as PopupFragment<Data>,
    replaceOn(actions.SHOWED_POPUP, popup => ({ ...popup, isVisible: true })),
    replaceOn(actions.CLOSED_POPUP, popup => ({ ...popup, isVisible: false })),
    replaceOn(actions.SAVE_POPUP_DATA, (popup, data) => ({ ...popup, ...data })),
    on(actions.RESET_REDUCER_STATE, () => closed as PopupFragment<Data>),
  )

/** `getFragment` finds the dialog's state, which isn't there before the dialog is first used. */
export const createPopupFragmentSelectors = <State, Data extends object>(
  getFragment: (state: State) => PopupFragment<Data> | undefined,
) => ({
  isVisible: (state: State): boolean => getFragment(state)?.isVisible ?? false,
  getData: (state: State): PopupFragment<Data> => getFragment(state) ?? (closed as PopupFragment<Data>),
})
