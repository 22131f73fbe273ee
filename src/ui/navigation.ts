import { type ActionType, action } from '../store/action'
import type { Now } from '../store/state'
import type { PageName } from './pages'

/** A page that is open. Its key tells it from the same page opened again. */
export interface NavigationEntry {
  readonly component: PageName
  readonly key: string
}

/** The open pages, the one on screen last. It's never empty. */
export type NavigationStack = readonly NavigationEntry[]

type PageList = readonly PageName[]

export const PUSHED_NAVIGATION = 'ui/PUSHED_NAVIGATION' as ActionType<PageName>
export const pushNavigation = action(PUSHED_NAVIGATION)

export const POPPED_NAVIGATION = 'ui/POPPED_NAVIGATION' as ActionType
export const popNavigation = action(POPPED_NAVIGATION)

export const REPLACED_NAVIGATION = 'ui/REPLACED_NAVIGATION' as ActionType<PageName>
export const replaceNavigation = action(REPLACED_NAVIGATION)

export const RESET_NAVIGATION = 'ui/RESET_NAVIGATION' as ActionType<PageList>
export const resetNavigation = action(RESET_NAVIGATION)

export const WENT_BACK_TO_NAVIGATION = 'ui/WENT_BACK_TO_NAVIGATION' as ActionType<PageName>
/** For a page that is open. */
export const goBackToNavigation = action(WENT_BACK_TO_NAVIGATION)

export const WENT_FORWARD_TO_NAVIGATION = 'ui/WENT_FORWARD_TO_NAVIGATION' as ActionType<PageList>
/** Opens several pages in one step, the last one on top, leaving those of them that were open. */
export const goForwardToNavigation = action(WENT_FORWARD_TO_NAVIGATION)

/** Whatever changes the stack. */
export const ALL_NAVIGATION_ACTION_TYPES = [
  PUSHED_NAVIGATION,
  POPPED_NAVIGATION,
  REPLACED_NAVIGATION,
  RESET_NAVIGATION,
  WENT_BACK_TO_NAVIGATION,
  WENT_FORWARD_TO_NAVIGATION,
] as const

/** Goes back to the page when it's open, else opens it. */
export const showPage =
  (page: PageName) =>
  ({ state }: Now) =>
    state.ui.navigationStack.some(({ component }) => component === page)
      ? goBackToNavigation(page)
      : pushNavigation(page)

/** Opens exactly these pages; when they're open already, they stay as they are. */
export const showPages =
  (pages: PageList) =>
  ({ state }: Now) => {
    const open = state.ui.navigationStack.map(({ component }) => component)
    return open.join() === pages.join() ? undefined : resetNavigation(pages)
  }
