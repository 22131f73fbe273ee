import type { Clock } from '../platform/clock'
import type { Action } from '../store/action'
import type { Sendable } from '../store/sendable'
import type { RootState } from '../store/state'
import { type Routine, startRoutine } from '../store/watch'
import { createStore } from './createStore'

/**
 * The store without the app around it, and all that was sent to it. The test runs the routines that it wants, and
 * fails when a reducer does.
 */
export function createTestStore(clock: Clock = { now: () => 0 }) {
  const sent: Action[] = []
  const { store, routines } = createStore({
    clock,
    recorder: { record: action => sent.push(action), actions: () => sent },
    onError: error => {
      throw error
    },
  })
  return { store, routines, sent }
}

/** The same with one routine at work. Time is the test's. */
export function runRoutine(routine: Routine, services: object = {}) {
  const clock = { now: () => Date.now() }
  const { store, routines, sent } = createTestStore(clock)
  routines.setContext({ services: { clock, ...services } })
  routines.run(startRoutine, routine)
  return {
    sent,
    send: (...sendables: Sendable[]) => store.dispatch(sendables as never),
    read: <Value>(selector: (state: RootState) => Value) => selector(store.getState()),
  }
}
