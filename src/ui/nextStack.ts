/*
 * Computes the open pages that follow a navigation action. Pages that stay keep their entry and
 * key, while each one opened gets a new entry, even under a name that is there already.
 */
import { createReducer, replaceOn } from '../store/reducer'
import { createId } from '../util/id'
import {
  type NavigationEntry,
  type NavigationStack,
  POPPED_NAVIGATION,
  PUSHED_NAVIGATION,
  REPLACED_NAVIGATION,
  RESET_NAVIGATION,
  WENT_BACK_TO_NAVIGATION,
  WENT_FORWARD_TO_NAVIGATION,
} from './navigation'
import type { PageName } from './pages'

/** Keys are random, so that none is ever that of a page restored from storage. */
const entryFor = (component: PageName): NavigationEntry => ({ component, key: createId() })

/** The open pages after a navigation action. */
export const nextStack = createReducer<NavigationStack>(
  [entryFor('SettingsPage')],
  replaceOn(PUSHED_NAVIGATION, (stack, page) => [...stack, entryFor(page)]),
  replaceOn(POPPED_NAVIGATION, stack => (stack.length > 1 ? stack.slice(0, -1) : stack)),
  replaceOn(REPLACED_NAVIGATION, (stack, page) => [...stack.slice(0, -1), entryFor(page)]),
  replaceOn(RESET_NAVIGATION, (_, pages) => pages.map(entryFor)),
  replaceOn(WENT_BACK_TO_NAVIGATION, (stack, page) => {
    // The topmost match counts: with StopList at 1 and 3, going back cuts after 3 and keeps four
    // pages.
    const place = stack.findLastIndex(({ component }) => component === page)
    return place < 0 ? stack : stack.slice(0, place + 1)
  }),
  replaceOn(WENT_FORWARD_TO_NAVIGATION, (stack, pages) => {
    // Here the lowest match counts. It goes too, with all above it, so none of the pages opens
    // twice.
    const lowest = stack.findIndex(({ component }) => pages.includes(component))
    return [...(lowest < 0 ? stack : stack.slice(0, lowest)), ...pages.map(entryFor)]
  }),
)
