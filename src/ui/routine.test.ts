/*
 * Checks, with fake time, that the routine ends a page transition that is stuck.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { runRoutine } from '../app/testStore'
import { load } from '../persistence/actions'
import * as ui from './actions'
import { uiRoutine } from './routine'
import { isNavigating } from './selectors'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

it('never leaves the buttons dead after a transition that did not end', async () => {
  const app = runRoutine(uiRoutine)
  app.send(ui.startNav())
  // Well past the limit of 1000 ms.
  await vi.advanceTimersByTimeAsync(2000)
  expect(app.read(isNavigating)).toBe(false)
  // A transition that was stored while running is ended at once, without a wait.
  app.send(load({ ui: { isNavigating: true } }))
  expect(app.read(isNavigating)).toBe(false)
})
