import { LOAD } from '../persistence/actions'
import { wait } from '../store/effects'
import type { Now } from '../store/state'
import { latest, type Routine } from '../store/watch'
import { finishNav, NAV_STARTED } from './actions'
import { isNavigating } from './selectors'

/** Buttons take no taps during a transition: one that never ends must not leave them dead. */
const LONGEST_TRANSITION_MS = 1000

const endTransition = ({ state }: Now) => (isNavigating(state) ? finishNav() : undefined)

export const uiRoutine = [
  latest(LOAD, () => endTransition),
  latest(NAV_STARTED, function* () {
    yield* wait(LONGEST_TRANSITION_MS)
    return endTransition
  }),
] satisfies Routine
