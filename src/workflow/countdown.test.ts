import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { runRoutine } from '../app/testStore'
import { pauseApp, resumeApp } from '../calls/phone/actions'
import { load } from '../persistence/actions'
import * as ui from '../ui/actions'
import { getCountdownTime } from '../ui/selectors'
import { countdownRoutine } from './countdown'

const start = () => runRoutine(countdownRoutine)

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

describe('a countdown', () => {
  const secondsAfter = async (app: ReturnType<typeof start>, seconds: number) => {
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    return app.read(getCountdownTime)
  }

  it("waits while the driver can't see it or a helper logs in, and ends with its dialog", async () => {
    const app = start()
    app.send(ui.hosCountdownPopupActions.showPopUp(), ui.updateCountdownPopup(15))
    expect(await secondsAfter(app, 2)).toBe(13)
    app.send(pauseApp())
    expect(await secondsAfter(app, 10)).toBe(12)
    app.send(resumeApp(), ui.helperLoginPopupActions.showPopUp())
    expect(await secondsAfter(app, 10)).toBe(11)
    app.send(ui.helperLoginPopupActions.resetReducerState())
    expect(await secondsAfter(app, 1)).toBe(10)
    app.send(ui.pushNavigation('LoginPage'))
    expect(await secondsAfter(app, 10)).toBe(10)
    app.send(ui.popNavigation())
    expect(await secondsAfter(app, 1)).toBe(8)
    app.send(ui.hosCountdownPopupActions.closePopUp())
    expect(await secondsAfter(app, 10)).toBe(8)
  })

  const route = (status: string) => ({
    route: { entities: { entities: { routes: { 7: { id: 7, status } } } } },
  })
  const shown = { isVisible: true }
  it.each([
    [
      'the event',
      { hosCountdownPopup: shown, forroPopup: shown, countdownPopup: shown },
      'STARTED',
      'driver/SUBMIT_HOS',
    ],
    [
      'the next stop',
      { forroPopup: { ...shown, stop: { key: 'S1' } }, countdownPopup: shown },
      'STARTED',
      'informNextStop',
    ],
    ['the start of the route', { countdownPopup: shown }, 'NOT_STARTED', 'startRoute'],
    ['the way out of the depot', { countdownPopup: shown }, 'STARTED', 'departOrigin'],
    ['nothing', { countdownPopup: shown }, 'DEPARTED_ORIGIN', undefined],
  ])('sends %s when it ends, and that alone', (_, dialogs, status, expected) => {
    const app = start()
    app.send(load({ ui: { countdownTime: 0, ...dialogs }, ...route(status) }))
    const calls = /"(driver\/SUBMIT_HOS|informNextStop|startRoute|departOrigin)/g
    const found = [...JSON.stringify(app.sent.slice(1)).matchAll(calls)].map(([, call]) => call)
    expect(found).toEqual(expected ? [expected] : [])
  })

  it('goes on after a restart', async () => {
    const app = start()
    app.send(load({ ui: { countdownTime: 4, forroPopup: { isVisible: true } } }))
    expect(await secondsAfter(app, 2)).toBe(2)
  })
})
