import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { runRoutine } from '../app/testStore'
import { fulfillApiCall } from '../calls/connectivity/actions'
import { resumeApp } from '../calls/phone/actions'
import { FETCH_DRIVER, FETCH_DRIVER_STATUS } from '../driver/actions'
import * as ui from '../ui/actions'
import { getHosTime, startHOSPopUpSelectors } from '../ui/selectors'
import { runningEventRoutine } from './runningEvent'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

it('counts the minutes of a running event from its beginning', async () => {
  const app = runRoutine(runningEventRoutine)
  const minutes = () => app.read(getHosTime)
  app.send(ui.startHOSPopupActions.savePopUpData({ isVisible: true, status: 'LUNCH_START' }))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(minutes()).toBe(1)
  app.send(ui.updateHosTimer(new Date(Date.now() - 90_000).toISOString()))
  expect(minutes()).toBe(2)
  await vi.advanceTimersByTimeAsync(120_000)
  expect(minutes()).toBe(4)
  // Asleep, the phone runs no timers.
  vi.setSystemTime(Date.now() + 35 * 60_000)
  app.send(resumeApp())
  expect(minutes()).toBe(39)
})

it.each([
  ['LUNCH_START', true],
  ['ON_DUTY', false],
] as const)('a pause of which the office says %s is open: %s', async (eventType, isOpen) => {
  const app = runRoutine(runningEventRoutine)
  app.send(fulfillApiCall(FETCH_DRIVER.SUCCEEDED, { username: 'dana' }, { id: 3 }))
  app.send(ui.startHOSPopupActions.savePopUpData({ isVisible: true, status: 'LUNCH_START' }))
  const status = { eventType, eventTime: new Date().toISOString() }
  app.send(fulfillApiCall(FETCH_DRIVER_STATUS.SUCCEEDED, { driverId: 3 }, status))
  expect(app.read(startHOSPopUpSelectors.isVisible)).toBe(isOpen)
})
