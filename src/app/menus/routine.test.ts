import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { pauseApp, resumeApp } from '../../calls/phone/actions'
import { load } from '../../persistence/actions'
import { buildInfo } from '../../platform/buildInfo'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'
import { startRoutine } from '../../store/watch'
import * as ui from '../../ui/actions'
import type { PageName } from '../../ui/pages'
import { getCountdownTime, getHosTime, getNavigationStackComponents, isNavigating } from '../../ui/selectors'
import { createTestStore } from '../testStore'
import { uiRoutine } from './routine'

const uploadDump = vi.fn(async (_name: string, _text: string) => {})

/** The real store with the ui's routine alone. Time is the test's. */
function start() {
  const clock = { now: () => Date.now() }
  const { store, routines, sent } = createTestStore(clock)
  const reports = { uploadDump, getReadableExtraInfo: () => '{"state":"señal"}' }
  routines.setContext({ services: { build: buildInfo, clock, reports } })
  routines.run(startRoutine, uiRoutine)
  return {
    sent,
    send: (...sendables: Sendable<RootState>[]) => store.dispatch(sendables as never),
    read: <Value>(selector: (state: RootState) => Value) => selector(store.getState()),
    pages: () => getNavigationStackComponents(store.getState()),
  }
}

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

const stopList: PageName[] = ['RouteLoadPage', 'RouteAtAGlancePage', 'StopListPage']

describe('the back button', () => {
  it.each<[string, PageName[], Sendable<RootState>, Record<string, unknown>]>([
    ['leaves the page', stopList, [], { pages: 2 }],
    ['closes the side menu first', stopList, ui.openSideMenu(), { pages: 3, isSideMenuOpen: false }],
    [
      'does nothing during a survey',
      [...stopList, 'SurveyPage'],
      ui.openSideMenu(),
      { pages: 4, isSideMenuOpen: true },
    ],
    [
      'asks before it leaves the photo album',
      [...stopList, 'PhotoAlbumPage'],
      [],
      { pages: 4, leavePhotoAlbumPopup: { isVisible: true } },
    ],
    ['waits for the end of a running event', stopList, ui.startHOSPopupActions.showPopUp(), { pages: 3 }],
    [
      'closes the stock report and the mail',
      stopList,
      [ui.pendingStockReportPopupActions.showPopUp(), ui.sendEmailPopupActions.showPopUp()],
      { pages: 3, pendingStockReportPopup: { isVisible: false }, sendEmailPopup: { isVisible: false } },
    ],
  ])('%s', (_, pages, before, { pages: left, ...fields }) => {
    const app = start()
    app.send(ui.resetNavigation(pages), before, ui.announcePopNavigation())
    expect(app.pages()).toHaveLength(left as number)
    expect(app.read(state => state.ui)).toMatchObject(fields)
  })

  it('takes one press a second, and forgets none but those between', async () => {
    const app = start()
    app.send(ui.resetNavigation([...stopList, 'StockPage', 'HelpersListPage', 'PrivacyPolicyPage']))
    app.send(ui.announcePopNavigation(), ui.announcePopNavigation(), ui.announcePopNavigation())
    expect(app.pages()).toHaveLength(5)
    await vi.advanceTimersByTimeAsync(1000)
    expect(app.pages()).toHaveLength(4)
    await vi.advanceTimersByTimeAsync(5000)
    expect(app.pages()).toHaveLength(4)
  })

  it('is there wherever there is a way back', () => {
    const app = start()
    const isEnabledOn = (...pages: PageName[]) => {
      app.send(ui.openBottomMenu(), ui.resetNavigation(pages))
      expect(app.read(state => state.ui.isBottomMenuOpen)).toBe(false)
      return app.read(state => state.ui.isBackButtonEnabled)
    }
    expect(isEnabledOn('SettingsPage', 'LoginPage')).toBe(true)
    expect(isEnabledOn('SettingsPage')).toBe(false)
    expect(isEnabledOn('LoginPage', 'SettingsPage')).toBe(false)
    expect(isEnabledOn('SettingsPage', 'LoginPage', 'RouteLoadPage')).toBe(false)
    expect(isEnabledOn(...stopList)).toBe(true)
    app.send(ui.enableReorderPendingStopsByList())
    expect(isEnabledOn(...stopList)).toBe(false)
  })
})

describe('a countdown', () => {
  const secondsAfter = async (app: ReturnType<typeof start>, seconds: number) => {
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    return app.read(getCountdownTime)
  }

  it('waits while the app is in the background or a helper logs in, and ends with its dialog', async () => {
    const app = start()
    app.send(ui.hosCountdownPopupActions.showPopUp(), ui.updateCountdownPopup(15))
    expect(await secondsAfter(app, 2)).toBe(13)
    app.send(pauseApp())
    expect(await secondsAfter(app, 10)).toBe(12)
    app.send(resumeApp(), ui.helperLoginPopupActions.showPopUp())
    expect(await secondsAfter(app, 10)).toBe(11)
    app.send(ui.helperLoginPopupActions.resetReducerState())
    expect(await secondsAfter(app, 1)).toBe(10)
    app.send(ui.hosCountdownPopupActions.closePopUp())
    expect(await secondsAfter(app, 10)).toBe(10)
  })

  const route = (status: string) => ({
    route: { entities: { entities: { routes: { 7: { id: 7, status } } } } },
    routeView: { routeViews: { 7: { route: { id: 7 } } } },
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

it('counts the minutes of a running event from its beginning', async () => {
  const app = start()
  const minutes = () => app.read(getHosTime)
  app.send(ui.startHOSPopupActions.savePopUpData({ isVisible: true, status: 'LUNCH_START' }))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(minutes()).toBe(1)
  app.send(ui.updateHosTimer(new Date(Date.now() - 90_000).toISOString()))
  expect(minutes()).toBe(2)
  await vi.advanceTimersByTimeAsync(120_000)
  expect(minutes()).toBe(4)
})

it('never leaves the buttons dead after a transition that did not end', async () => {
  const app = start()
  app.send(ui.startNav())
  await vi.advanceTimersByTimeAsync(2000)
  expect(app.read(isNavigating)).toBe(false)
  app.send(load({ ui: { isNavigating: true } }))
  expect(app.read(isNavigating)).toBe(false)
})

it('sends a diagnostic at every fifth tap on the logo', () => {
  const app = start()
  const tap = (times: number) => app.send(Array.from({ length: times }, () => ui.sendDiagnostic()))
  app.send(ui.openSideMenu())
  tap(4)
  expect(uploadDump).not.toHaveBeenCalled()
  tap(1)
  expect(uploadDump).toHaveBeenCalledOnce()
  const [name, text] = uploadDump.mock.lastCall ?? []
  expect(name).toMatch(/^Tolvek_UserRequestedDump_.*\.txt$/)
  expect(text).toMatch(
    /^Version: [\d.]+\n(.+: .+\n)*\n\n ------ Actions and State -------- \n{"state":"señal"}$/,
  )
  expect(app.read(state => state.ui.isSideMenuOpen)).toBe(false)
  expect(app.read(state => state.notification.notice?.props)).toMatchObject({ id: 'driver.logs.sent' })
  const mail = JSON.stringify(app.sent.at(-1))
  expect(mail).toContain(`base64:state.txt//${Buffer.from(text ?? '').toString('base64')}`)
  tap(4)
  expect(uploadDump).toHaveBeenCalledOnce()
})
