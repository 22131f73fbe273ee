import { afterEach, beforeEach } from 'vitest'
import { type Simulator, startSimulator } from '../simulator'
import { type App, createApp, type Platform } from '../src/app/createApp'
import { workHere } from '../src/app/threads/workHere'
import { requestApiCall } from '../src/calls/connectivity/actions'
import { FETCH_EQUIPMENT } from '../src/equipment/actions'
import { getActiveEquipment } from '../src/equipment/selectors'
import { buildInfo } from '../src/platform/buildInfo'
import { type CredentialStore, createMemoryCredentials } from '../src/platform/credentials'
import { createSimulatedPhone, type SimulatedPhone } from '../src/platform/phone/simulated/simulatedPhone'
import { createMemoryStorage, type KeyValueStorage } from '../src/platform/storage'
import { LOGIN, LOGOUT } from '../src/session/security/actions'
import { isLoggedIn } from '../src/session/security/selectors'
import { setSettings } from '../src/session/settings/actions'
import type { Sendable } from '../src/store/sendable'
import type { RootState } from '../src/store/state'
import { submitRouteLoad } from '../src/ui/actions'
import { SETTINGS_AND_LOGIN_NAVIGATIONS } from '../src/ui/pages'
import { getNavigationStackComponents } from '../src/ui/selectors'

/** What stays when the app is killed: the phone's storage, its key store and the session's cookie. */
export interface Device {
  readonly storage: KeyValueStorage
  readonly credentials: CredentialStore
  readonly fetch: typeof fetch
  /** What runs on it now. */
  app?: App
}

export const createDevice = (): Device => ({
  storage: createMemoryStorage(),
  credentials: createMemoryCredentials(),
  fetch: createCookieFetch(),
})

/** Node's own keeps no cookies. */
function createCookieFetch(): typeof fetch {
  let cookie = ''
  return async (input, init) => {
    const response = await fetch(input, {
      ...init,
      headers: [...new Headers(init?.headers), ['Cookie', cookie]],
    })
    if (init?.credentials !== 'omit') cookie = response.headers.getSetCookie()[0]?.split(';')[0] ?? cookie
    return response
  }
}

interface DriverApp extends App {
  readonly phone: SimulatedPhone
  read<Value>(selector: (state: RootState) => Value): Value
  send(...sendables: readonly Sendable[]): void
  /** The open pages, the one on screen last. */
  pages(): string
  /** The one on screen. */
  page(): string | undefined
}

/** The phone's, which a test can put ahead by some ms. */
export const clock = { ahead: 0, now: () => Date.now() + clock.ahead }

/** The real app without screens, on a device that may have been used before. */
export async function startDriverApp(device: Device, platform: Partial<Platform> = {}): Promise<DriverApp> {
  const { storage, credentials } = device
  const phone = createSimulatedPhone({ storage, version: buildInfo.version, fetch: device.fetch })
  phone.controls.setPosition({ latitude: 19.4, longitude: -99.1 })
  const app = createApp({
    build: buildInfo,
    phone,
    storage,
    credentials,
    clock,
    fetch: phone.fetch,
    page: { reloadAfterCrash: () => false },
    ...workHere(phone.fetch, clock, buildInfo),
    ...platform,
  })
  device.app = app
  await app.start()
  const read: DriverApp['read'] = selector => selector(app.store.getState())
  return {
    ...app,
    phone,
    read,
    send: (...sendables) => app.store.dispatch(sendables as never),
    pages: () => read(getNavigationStackComponents).join(' > '),
    page: () => read(getNavigationStackComponents).at(-1),
  }
}

/** From the first page to wherever the driver's day goes on. */
export async function logIn(app: DriverApp, { url }: Simulator, longest?: number) {
  app.send(
    setSettings({ server: url, language: 'English' }),
    requestApiCall('login', { username: 'lucia', password: 'Camion-12' }, LOGIN),
  )
  const firstPages: readonly unknown[] = [...SETTINGS_AND_LOGIN_NAVIGATIONS, 'OnBoardingPage']
  await until(() => !firstPages.includes(app.page()), longest)
}

export async function logOut() {
  app.send(requestApiCall('logout', {}, LOGOUT))
  await until(() => !app.read(isLoggedIn) && app.page() === 'LoginPage')
}

/** Somebody else takes the phone, and could now load a route. */
export async function changeDriver() {
  for (const user of simulator.data.users) user.isExpired = false
  await logOut()
  app.send(requestApiCall('login', { username: 'mateo', password: 'Camion-12' }, LOGIN))
  await until(() => app.page() === 'RouteLoadPage')
}

/** The route of who took the phone over. */
export async function loadOtherRoute() {
  app.send(requestApiCall('fetchEquipment', { equipmentKey: 'TRUCK-2' }, FETCH_EQUIPMENT))
  await until(() => app.read(getActiveEquipment).id)
  app.send(submitRouteLoad())
  await until(() => app.page() === 'RouteAtAGlancePage')
}

/** Waits for something to become true, and says what didn't when it takes too long. */
export async function until(condition: () => unknown, longest = 15_000): Promise<void> {
  const end = Date.now() + longest
  while (!condition()) {
    if (Date.now() > end) throw new Error(`Still not so after ${longest} ms: ${condition}`)
    await new Promise(resolve => setTimeout(resolve, 5))
  }
}

// What the tests of a file share that calls `startEachTestAnew`.
export let simulator: Simulator
export let device: Device
export let app: DriverApp

/**
 * Each test has a server with a day's work, and a phone on which the app has never run. Every other server is terse: by
 * the test's name, so it's the same one each time.
 */
export function startEachTestAnew() {
  beforeEach(async ({ task, onTestFailed }) => {
    clock.ahead = 0
    const isTerse = task.name.length % 2 === 0
    onTestFailed(() => console.log(`"${task.name}" met a server with isTerse: ${isTerse}`))
    simulator = await startSimulator({ isTerse })
    device = createDevice()
    await startApp()
  })
  afterEach(async () => {
    app.kill()
    await simulator.close()
  })
}

/** Starts the app on the phone, where the one before dies. */
export async function startApp(platform?: Partial<Platform>) {
  device.app?.kill()
  app = await startDriverApp(device, platform)
}

export async function changePhone(next = createDevice()) {
  app.kill()
  device = next
  await startApp()
}

/** The day's route, as the server has it. */
export const route = () => {
  const [first] = simulator.data.routes
  if (!first) throw new Error('No route')
  return first
}
