import type { Clock } from '../platform/clock'
import type { Action } from '../store/action'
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
