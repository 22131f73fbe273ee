/*
 * Runs the notification routine on a test store with fake timers, to see that a second notice gets
 * its full time.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { createTestStore } from '../../app/testStore'
import { startRoutine } from '../../store/watch'
import { NOTIFICATION_CONDITION_DURATION_LONG, NOTIFICATION_TYPE_ERROR, notice } from './actions'
import { notificationRoutine } from './routine'
import { getNotification } from './selectors'

afterEach(() => {
  vi.useRealTimers()
})

it('shows the newest notice, for as long as if it were the only one', async () => {
  vi.useFakeTimers()
  const { store, routines } = createTestStore()
  routines.run(startRoutine, notificationRoutine)
  const shown = () => getNotification(store.getState())

  store.dispatch(notice('driver.logs.sent'))
  await vi.advanceTimersByTimeAsync(4000)
  store.dispatch(notice('hos.type.noHosType', NOTIFICATION_TYPE_ERROR))
  // Now 8 s after the first notice, whose 5 s would have ended at this notice's first second, but
  // only 4 s after the second.
  await vi.advanceTimersByTimeAsync(4000)
  expect(shown()).toMatchObject({ props: { id: 'hos.type.noHosType' }, type: 'error' })
  await vi.advanceTimersByTimeAsync(NOTIFICATION_CONDITION_DURATION_LONG)
  expect(shown()).toBeUndefined()
})
