import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { buildInfo } from '../../platform/buildInfo'
import { loginOffline } from '../../session/security/actions'
import type { Sendable } from '../../store/sendable'
import * as ui from '../../ui/actions'
import type { PageName } from '../../ui/pages'
import { getNavigationStackComponents } from '../../ui/selectors'
import { runRoutine } from '../testStore'
import { menuRoutine } from './routine'

const uploadDump = vi.fn(async (_name: string, _text: string) => {})

function start() {
  const reports = { uploadDump, getReadableExtraInfo: () => '{"state":"señal"}' }
  const app = runRoutine(menuRoutine, { build: buildInfo, reports })
  return { ...app, pages: () => app.read(getNavigationStackComponents) }
}

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

const stopList: PageName[] = ['RouteLoadPage', 'RouteAtAGlancePage', 'StopListPage']

describe('the back button', () => {
  it.each<[string, PageName[], Sendable, Record<string, unknown>]>([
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
    expect(isEnabledOn(...stopList, 'SettingsPage')).toBe(false)
    app.send(loginOffline('lucia'))
    expect(isEnabledOn(...stopList, 'SettingsPage')).toBe(true)
    expect(isEnabledOn('SettingsPage', 'LoginPage', 'RouteLoadPage')).toBe(false)
    expect(isEnabledOn(...stopList)).toBe(true)
    app.send(ui.enableReorderPendingStopsByList())
    expect(isEnabledOn(...stopList)).toBe(false)
  })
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
