import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { fulfillApiCall, requestApiCall, serverOff, serverOn } from '../calls/connectivity/actions'
import { hosTypesSelectionActions } from '../configuration/actions'
import { requestConfiguration } from '../configuration/requestConfiguration'
import { getDriverUsername } from '../driver/selectors'
import { FETCH_EQUIPMENT } from '../equipment/actions'
import { buildInfo } from '../platform/buildInfo'
import * as phoneServices from '../platform/phone/calls'
import { setPrePrintedNumber } from '../route/actions'
import { getPrePrintedNumber } from '../route/selectors'
import type { ApiCallName } from '../server/callNames'
import type { Answer } from '../server/http'
import { getBillingRulesEnabled, getMobileDocumentsEnabled } from '../session/featureToggle/selectors'
import { BIND_MODULE, FETCH_APP_VERSION } from '../session/mobileDevice/actions'
import { LOGIN, LOGOUT, loseSession } from '../session/security/actions'
import { hasValidSession, isAuthenticating, isLoggedIn } from '../session/security/selectors'
import { popNavigation, resetNavigation } from '../ui/actions'
import { removeNotification } from '../ui/notification/actions'
import type { PageName } from '../ui/pages'
import { getLoginErrorText } from './errorTexts'
import { createTestApp, refused, type TestApp, unreachable } from './testApp'

const login = (changes: object = {}) =>
  requestApiCall('login', { username: 'dana', password: 'secret', ...changes }, LOGIN)

const newerApp = { data: { url: 'https://a.velmora.example/8.apk', checksum: 'c' } }

const LOGIN_PAGE = 'SettingsPage > LoginPage'
const ROUTE_LOAD_PAGE = `${LOGIN_PAGE} > RouteLoadPage`

/** A phone on which nobody has logged in yet. */
async function logIn(prepare: (app: TestApp) => void = () => {}, duration = 100) {
  const app = await createTestApp()
  app.send(resetNavigation(['SettingsPage', 'LoginPage']))
  prepare(app)
  app.send(login())
  await vi.advanceTimersByTimeAsync(duration)
  return app
}

const what = (app: TestApp) => ({
  page: app.pages(),
  message: app.message(),
  isLoggedIn: app.read(isLoggedIn),
})
const countCalls = (app: TestApp, name: ApiCallName) => app.calls.filter(call => call.name === name).length

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

describe('the start of a session', () => {
  /** Without any of these there is no day's work. */
  const needed: [ApiCallName, Answer, message: string, staysLoggedIn?: true][] = [
    ['login', refused(403, { resourceKey: 'x' }), 'loader.login.error'],
    ['login', refused(401), 'loader.permissions.error'],
    ['login', unreachable, 'loader.server.unreachable'],
    ['login', refused(503), 'loader.server.unreachable'],
    ['fetchDriver', refused(500), 'server.error', true],
    ['fetchDriver', { error: { notDriver: true } }, 'Driver.userIsNotDriver', true],
    ['registerDevice', refused(500), 'server.error'],
    ['bindModule', refused(500), 'server.error'],
    ['fetchAppVersion', refused(500), 'server.error'],
    ['fetchUserConfiguration', refused(500), 'server.error'],
    ['fetchUserConfiguration', refused(403), 'loader.session.notKept'],
    ['fetchUserConfiguration', { data: {} }, 'Configuration.isEmpty'],
    ['fetchHosServiceTypeList', refused(500), 'server.error'],
    ['fetchHosServiceTypeList', { data: {} }, 'hos.type.noHosType'],
    ['fetchSurveys', refused(500), 'server.error'],
    ['fetchStartedRouteViews', refused(500), 'server.error'],
  ]
  it.each(needed)(
    'says on the login page why it ends when %s answers %j',
    async (name, answer, message, stays) => {
      const app = await logIn(({ answers }) => {
        answers[name] = answer
      })
      expect(what(app)).toEqual({ page: LOGIN_PAGE, message, isLoggedIn: stays ?? false })

      delete app.answers[name]
      app.send(login({ ignoreCallsAfterLogin: stays }))
      await vi.advanceTimersByTimeAsync(10_000)
      expect(what(app)).toEqual({ page: ROUTE_LOAD_PAGE, message: '', isLoggedIn: true })
    },
  )

  it.each<ApiCallName>([
    'fetchApprovalRequestConfiguration',
    'fetchDeliverySkuAvailability',
    'fetchDriverStatus',
    'fetchGlobalConfiguration',
    'fetchHosServiceTypeDaysList',
    'fetchI18nData',
    'fetchMapConfiguration',
    'fetchMobileDocumentTemplate',
    'fetchNodeConfiguration',
    'fetchReasonCodeList',
    'fetchReasonDelayTypes',
    'logDevice',
  ])('goes on without %s', async name => {
    const app = await logIn(({ answers }) => {
      answers[name] = refused(500)
    })
    expect(what(app)).toMatchObject({ page: ROUTE_LOAD_PAGE, isLoggedIn: true })
  })

  it.each<[ApiCallName, string]>([
    ['login', 'Progress.Authenticating'],
    ['fetchDriver', 'push.bindModule'],
    ['registerDevice', 'loading.downloading.configurations'],
    ['bindModule', 'loading.downloading.configurations'],
    ['fetchAppVersion', 'loading.downloading.configurations'],
    ['fetchUserConfiguration', 'loading.downloading.configurations'],
    ['fetchHosServiceTypeList', 'loading.downloading.configurations'],
    ['fetchSurveys', 'loading.downloading.configurations'],
    ['fetchStartedRouteViews', 'loading.downloading.configurations'],
  ])('waits for %s with a word', async (name, message) => {
    const app = await logIn(({ delays }) => {
      delays[name] = 60_000
    })
    expect(what(app)).toMatchObject({ page: LOGIN_PAGE, message })
    await vi.advanceTimersByTimeAsync(60_000)
    expect(what(app)).toEqual({ page: ROUTE_LOAD_PAGE, message: '', isLoggedIn: true })
  })

  it('takes nothing that was answered to an earlier login for its own', async () => {
    const app = await logIn(({ delays }) => {
      delays.fetchStartedRouteViews = 1000
    })
    app.delays.fetchHosServiceTypeList = 5000
    app.send(login())
    await vi.advanceTimersByTimeAsync(4000)
    expect(what(app)).toMatchObject({ page: LOGIN_PAGE, isLoggedIn: true })
    await vi.advanceTimersByTimeAsync(4000)
    expect(app.pages()).toBe(ROUTE_LOAD_PAGE)
  })

  it.each([
    ['before', 2000, ['dana', 'robin']],
    ['after', 1, ['robin', 'dana']],
  ])("takes no earlier driver's record for the new one's when it comes %s it", async (_, delay, logins) => {
    const app = await logIn(({ answers, delays }) => {
      delays.fetchDriver = 1000
      answers.registerDevice = refused(500)
    })
    expect(app.read(isLoggedIn)).toBe(false)
    delete app.answers.registerDevice
    app.answers.fetchDriver = logins.map((login, id) => ({ data: { id, login } }))
    app.delays.fetchDriver = delay
    app.send(login({ username: 'robin' }))
    await vi.advanceTimersByTimeAsync(4000)
    expect([app.pages(), app.read(getDriverUsername)]).toEqual([ROUTE_LOAD_PAGE, 'robin'])
    const lookUps = app.calls.filter(({ name }) => name === 'fetchStartedRouteViews')
    expect(lookUps).toMatchObject([{ args: { login: 'robin' } }])
  })

  const { DEVICE, GPS, NETWORK } = phoneServices
  it.each<[string, (phone: TestApp['phone']) => void, object]>([
    [
      'a phone without a position',
      ({ controls }) => controls.failNext(GPS, 'getLastKnownPosition'),
      { registrationGPSProvider: 'NETWORK' },
    ],
    [
      'a phone without a network address',
      ({ controls }) => controls.failNext(NETWORK, 'getIpAddress'),
      { registrationLatitude: 19.4 },
    ],
    [
      'a phone that never says where it is',
      phone => {
        const { call } = phone
        vi.spyOn(phone, 'call').mockImplementation((service, name, args) =>
          service === GPS ? new Promise(() => {}) : call(service, name, args),
        )
      },
      { platform: 'ANDROID' },
    ],
  ])('registers %s', async (_, prepare, mobileDevice) => {
    const app = await logIn(({ phone }) => prepare(phone), 20_000)
    expect(app.pages()).toBe(ROUTE_LOAD_PAGE)
    expect(app.calls.find(({ name }) => name === 'registerDevice')?.args).toMatchObject({ mobileDevice })
  })

  it('does not register a phone that has no name', async () => {
    const app = await logIn(({ phone }) => phone.controls.failNext(DEVICE, 'getInfo'))
    expect(what(app)).toEqual({ page: LOGIN_PAGE, message: 'plugin.error', isLoggedIn: false })
    expect(countCalls(app, 'registerDevice')).toBe(0)
  })

  it('installs a newer app before any route is loaded', async () => {
    const app = await logIn(({ answers }) => {
      answers.fetchAppVersion = newerApp
    })
    expect(what(app)).toMatchObject({
      page: LOGIN_PAGE,
      message: 'driver.integration.update.version.error',
    })
    expect(countCalls(app, 'fetchStartedRouteViews')).toBe(0)
    expect(app.phone.controls.calls).toContainEqual({
      service: 'UpdaterManager',
      functionName: 'dispatchUpdaterEvent',
      args: ['https://a.velmora.example/8.apk', 'c', 'Driver'],
    })
  })

  it('lets the driver choose between several rules for the working hours', async () => {
    const app = await logIn(({ answers }) => {
      answers.fetchHosServiceTypeList = { data: { 1: { id: 1 }, 2: { id: 2 } } }
    })
    expect(app.pages()).toBe(`${LOGIN_PAGE} > HosTypeSelectionPage`)
    expect(countCalls(app, 'fetchHosServiceTypeDaysList')).toBe(0)

    const { toggleReasonSelection, finishItemSelecting } = hosTypesSelectionActions
    app.send(toggleReasonSelection(2), finishItemSelecting())
    await vi.advanceTimersByTimeAsync(100)
    expect(app.pages()).toBe(ROUTE_LOAD_PAGE)
    expect(app.calls.at(-1)).toMatchObject({
      name: 'fetchHosServiceTypeDaysList',
      args: { activeHosTypeId: 2 },
    })
  })
})

describe('a driver with a route under way', () => {
  const route = {
    id: 5,
    status: 'STARTED',
    driverAssignments: [{ id: 1, driver: { id: 3 } }],
  }
  const started = { data: { 5: { route, primaryEquipment: { id: 9, key: 'T-12' } } } }

  it('waits on the login page until it is loaded, but not without the server', async () => {
    const app = await logIn(({ answers }) => {
      answers.fetchStartedRouteViews = started
    })
    expect(app.pages()).toBe(LOGIN_PAGE)

    app.send(requestApiCall('logout', {}, LOGOUT))
    app.answers.login = unreachable
    app.send(login())
    await vi.advanceTimersByTimeAsync(100)
    expect(app.pages()).toBe(ROUTE_LOAD_PAGE)
  })

  const other = { 6: { ...started.data[5], route: { ...route, id: 6 } } }
  it.each<[string, object, loads: number]>([
    ['is loaded again', {}, 1],
    ['is chosen first, where there are several', other, 0],
  ])('whose load failed while the rules for the working hours were chosen %s', async (_, others, loads) => {
    const app = await logIn(({ answers }) => {
      answers.fetchStartedRouteViews = { data: { ...started.data, ...others } }
      answers.fetchHosServiceTypeList = { data: { 1: { id: 1 }, 2: { id: 2 } } }
      answers.fetchRouteDetails = refused(503)
    })
    const asked = countCalls(app, 'fetchRouteDetails')
    app.send(
      hosTypesSelectionActions.toggleReasonSelection(2),
      hosTypesSelectionActions.finishItemSelecting(),
    )
    await vi.advanceTimersByTimeAsync(100)
    expect(countCalls(app, 'fetchRouteDetails')).toBe(asked + loads)
  })
})

it.each<[string, Answer | Answer[], { billing: boolean; documents: boolean }]>([
  ['has no such thing', refused(404), { billing: false, documents: false }],
  ['fails', refused(500), { billing: false, documents: false }],
  ['fails once', [refused(500)], { billing: true, documents: true }],
  ["can't be reached", unreachable, { billing: true, documents: true }],
  ['is busy', refused(503), { billing: true, documents: true }],
])('a server that %s says by that what it can do', async (_, answer, expected) => {
  const app = await logIn(({ answers }) => {
    answers.fetchDeliverySkuAvailability = answer
  })
  expect({
    billing: app.read(getBillingRulesEnabled),
    documents: app.read(getMobileDocumentsEnabled),
  }).toEqual(expected)
})

describe('a login during the work', () => {
  const work: PageName[] = ['RouteAtAGlancePage', 'StopListPage']

  /** The driver is on the list of stops when the server forgets the session. */
  async function startWork(page?: PageName) {
    const app = await logIn()
    app.send(
      loseSession('https://test.velmora.example', {}),
      resetNavigation(page ? [...work, page] : work),
      setPrePrintedNumber('00412'),
    )
    return app
  }

  it.each<[string, PageName | undefined]>([
    ['silently', undefined],
    ['on the login page', 'LoginPage'],
  ])('leads back to it: %s', async (_, page) => {
    const app = await startWork(page)
    app.send(login({ ignoreCallsAfterLogin: true }))
    await vi.advanceTimersByTimeAsync(100)
    expect(app.pages()).toBe(work.join(' > '))
    expect(app.read(hasValidSession)).toBe(true)
    expect(countCalls(app, 'fetchDriver')).toBe(1)
  })

  it.each<[string, Answer | undefined]>([
    ['with a yes', undefined],
    ['with a no', refused(403)],
    ['never', unreachable],
  ])('logs nobody in again who has logged out before the server answered %s', async (_, answer) => {
    const app = await startWork()
    if (answer) app.answers.login = answer
    app.delays.login = 500
    app.send(serverOff(), serverOn())
    await vi.advanceTimersByTimeAsync(100)
    expect(app.read(isAuthenticating)).toBe(true)
    app.send(requestApiCall('logout', {}, LOGOUT))
    await vi.advanceTimersByTimeAsync(1000)
    expect(what(app)).toMatchObject({ page: LOGIN_PAGE, isLoggedIn: false })
    expect(app.read(getLoginErrorText)).toBe(undefined)
    expect([app.read(isAuthenticating), await app.credentials.get()]).toEqual([false, undefined])
  })

  it.each<[string, lastAnswer: Answer, newAnswer: Answer, object]>([
    [
      'without settings asks for them',
      { data: {} },
      { data: { allowOver: true } },
      { page: work.join(' > ') },
    ],
    ['without settings goes on when none come', { data: {} }, unreachable, { page: work.join(' > ') }],
    [
      'where there are no settings says so on the login page',
      { data: {} },
      { data: {} },
      { page: LOGIN_PAGE, message: 'Configuration.isEmpty' },
    ],
  ])('%s', async (_, lastAnswer, newAnswer, expected) => {
    const app = await startWork()
    app.answers.fetchUserConfiguration = [lastAnswer, newAnswer]
    app.send(requestConfiguration())
    await vi.advanceTimersByTimeAsync(100)
    app.send(login({ ignoreCallsAfterLogin: true }))
    await vi.advanceTimersByTimeAsync(100)
    expect(what(app)).toMatchObject({ ...expected, isLoggedIn: !('message' in expected) })
  })

  it('keeps the settings while new ones are asked for, and does not come', async () => {
    const app = await startWork()
    const settings = app.read(({ configuration }) => configuration)
    for (const name of [
      'fetchUserConfiguration',
      'fetchGlobalConfiguration',
      'fetchMapConfiguration',
    ] as const) {
      app.answers[name] = unreachable
    }
    app.send(requestConfiguration())
    await vi.advanceTimersByTimeAsync(100)
    expect(app.read(({ configuration }) => configuration)).toMatchObject({
      userConfiguration: settings.userConfiguration,
      globalConfiguration: settings.globalConfiguration,
      mapConfiguration: settings.mapConfiguration,
    })
  })

  it('leads to the newer app, with a word, where one must be installed', async () => {
    const app = await startWork()
    app.answers.fetchAppVersion = newerApp
    app.send(requestApiCall('fetchAppVersion', { mobileDeviceId: 7 }, FETCH_APP_VERSION))
    await vi.advanceTimersByTimeAsync(100)
    // Without a network there's none to be had.
    app.answers.login = unreachable
    app.send(login({ ignoreCallsAfterLogin: true, ignoreLoadingFeedback: true }))
    await vi.advanceTimersByTimeAsync(100)
    expect(what(app)).toMatchObject({ page: work.join(' > '), isLoggedIn: true })
    delete app.answers.login
    app.send(removeNotification(), login({ ignoreCallsAfterLogin: true }))
    await vi.advanceTimersByTimeAsync(100)
    expect(what(app)).toEqual({
      page: LOGIN_PAGE,
      message: 'driver.integration.update.version.error',
      isLoggedIn: false,
    })
    const updates = app.phone.controls.calls.filter(({ service }) => service === 'UpdaterManager')
    expect(updates).toHaveLength(2)
  })

  it.each([
    ['the login page opens over the work', undefined, 'LoginPage'],
    ['nothing covers a new password', 'ChangePasswordPage', 'ChangePasswordPage'],
  ] satisfies [string, PageName | undefined, PageName][])(
    'without a password for the silent one: %s',
    async (_, page, expected) => {
      const app = await startWork(page)
      await app.credentials.remove()
      app.answers.fetchEquipment = refused(403)
      app.send(requestApiCall('fetchEquipment', { equipmentKey: 'T-12' }, FETCH_EQUIPMENT))
      await vi.advanceTimersByTimeAsync(100)
      expect(app.page()).toBe(expected)
    },
  )

  it.each([
    ['DANA', '00412', 1],
    ['robin', '00001', 2],
  ])('by %s leaves the number of the printed forms at %s', async (username, number, driverLookUps) => {
    const app = await startWork('LoginPage')
    app.send(login({ username, ignoreCallsAfterLogin: true }))
    await vi.advanceTimersByTimeAsync(100)
    expect(app.read(getPrePrintedNumber)).toBe(number)
    expect(countCalls(app, 'fetchDriver')).toBe(driverLookUps)
  })
})

it("gives the driver's password to no other name that was tried", async () => {
  const app = await logIn()
  app.send(resetNavigation(['StopListPage', 'LoginPage']))
  app.answers.login = refused(403)
  app.send(login({ username: 'robin', password: 'guess', ignoreCallsAfterLogin: true }))
  await vi.advanceTimersByTimeAsync(100)

  app.answers.fetchEquipment = refused(403)
  app.send(popNavigation(), requestApiCall('fetchEquipment', { equipmentKey: 'T-12' }, FETCH_EQUIPMENT))
  await vi.advanceTimersByTimeAsync(100)
  const logins = app.calls.filter(({ name }) => name === 'login').map(({ args }) => args)
  expect(logins).toMatchObject([
    { username: 'dana', password: 'secret' },
    { username: 'robin', password: 'guess' },
    { username: 'dana', password: 'secret' },
  ])
})

describe('without the server', () => {
  it.each<[string, object, boolean, message?: string]>([
    ['the last driver gets in', {}, true],
    ['not with another password', { password: 'guess' }, false, 'loader.login.error'],
    ['not with another name', { username: 'Dana' }, false],
  ])('%s', async (_, typed, getsIn, message = 'loader.server.unreachable') => {
    const app = await logIn()
    app.send(requestApiCall('logout', {}, LOGOUT))
    await vi.advanceTimersByTimeAsync(100)
    expect(what(app)).toEqual({ page: LOGIN_PAGE, message: '', isLoggedIn: false })

    app.answers.login = unreachable
    app.send(login(typed))
    await vi.advanceTimersByTimeAsync(100)
    expect(what(app)).toEqual({
      page: getsIn ? ROUTE_LOAD_PAGE : LOGIN_PAGE,
      message,
      isLoggedIn: getsIn,
    })
    expect(app.read(hasValidSession)).toBe(false)
    // With it the session begins by itself once the server is back.
    expect(await app.credentials.get()).toBe(getsIn ? 'secret' : undefined)
  })

  it.each([
    ['the newer app that had to be installed lets the driver in', '7.0', ROUTE_LOAD_PAGE],
    ['the older one does not', buildInfo.version, LOGIN_PAGE],
  ])('%s', async (_, version, page) => {
    const app = await logIn(({ answers }) => {
      answers.fetchAppVersion = newerApp
    })
    const module = { mobileDeviceId: 7, version, module: buildInfo.module }
    app.send(fulfillApiCall(BIND_MODULE.SUCCEEDED, module, { id: 70 }))
    app.answers.login = unreachable
    app.send(login())
    await vi.advanceTimersByTimeAsync(100)
    expect(app.pages()).toBe(page)
  })

  it('the work goes on by the last settings when the network fails during the login', async () => {
    const app = await logIn()
    app.send(requestApiCall('logout', {}, LOGOUT))
    app.answers.fetchDriver = unreachable
    app.send(login())
    await vi.advanceTimersByTimeAsync(100)
    app.answers.login = unreachable
    app.send(login())
    await vi.advanceTimersByTimeAsync(100)
    expect(what(app)).toMatchObject({ page: ROUTE_LOAD_PAGE, isLoggedIn: true })

    // Back again, the server is asked for what it didn't get to say.
    delete app.answers.login
    const asked = countCalls(app, 'fetchReasonCodeList')
    app.send(login({ ignoreCallsAfterLogin: true }))
    await vi.advanceTimersByTimeAsync(100)
    expect(countCalls(app, 'fetchReasonCodeList')).toBe(asked + 3)
    expect(what(app)).toMatchObject({ page: ROUTE_LOAD_PAGE, isLoggedIn: true })
  })

  it("takes the server's own no for an answer as soon as it's back", async () => {
    const app = await logIn()
    app.send(requestApiCall('logout', {}, LOGOUT))
    app.answers.login = unreachable
    app.send(login({ password: 'guess' }))
    await vi.advanceTimersByTimeAsync(100)

    app.answers.login = refused(403, { error: 'BadCredentialsException' })
    app.send(login())
    await vi.advanceTimersByTimeAsync(100)
    expect(what(app)).toEqual({ page: LOGIN_PAGE, message: 'loader.login.error', isLoggedIn: false })
  })
})
