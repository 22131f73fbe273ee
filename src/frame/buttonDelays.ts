import { unlessTest } from '../util/timings'

/** After a tap a button hears no other for this time. */
export const ACTION_BUTTON_DEBOUNCE_MS = unlessTest(1000, 0)
/** For buttons whose action takes long. */
export const ACTION_BUTTON_LONG_DEBOUNCE_MS = unlessTest(4000, 0)
