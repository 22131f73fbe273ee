import type { Simulator } from '../simulator'
import { buildInfo } from '../src/app/buildInfo'
import { type App, createApp, type Platform } from '../src/app/createApp'
import type { RootState } from '../src/app/modules'
import { getNavigationStackComponents } from '../src/app/ui/selectors'
import { type CredentialStore, createMemoryCredentials } from '../src/platform/credentials'
import { createSimulatedPhone, type SimulatedPhone } from '../src/platform/phone/simulated/simulatedPhone'
import { createMemoryStorage, type KeyValueStorage } from '../src/platform/storage'
import { requestApiCall } from '../src/server/connectivity/actions'
import { workHere } from '../src/server/worker/workHere'
import { LOGIN } from '../src/session/security/actions'
import { setSettings } from '../src/session/settings/actions'
import type { Sendable } from '../src/store/sendable'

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

export interface DriverApp extends App {
  readonly phone: SimulatedPhone
  read<Value>(selector: (state: RootState) => Value): Value
  send(...sendables: readonly Sendable<RootState>[]): void
  /** The open pages, the one on screen last. */
  pages(): string
}

/** The real app without screens, on a device that may have been used before. */
export async function startDriverApp(device: Device, platform: Partial<Platform> = {}): Promise<DriverApp> {
  const { storage, credentials } = device
  const clock = { now: () => Date.now() }
  const phone = createSimulatedPhone({ storage, version: buildInfo.version, fetch: device.fetch })
  phone.controls.setPosition({ latitude: 19.43, longitude: -99.13 })
  const app = createApp({
    build: buildInfo,
    phone,
    storage,
    credentials,
    clock,
    fetch: phone.fetch,
    page: { reloadAfterCrash: () => false, cancelDialog: () => false },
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
  }
}

export async function logIn(app: DriverApp, { url }: Simulator, username = 'lucia', password = 'Camion-12') {
  app.send(setSettings({ server: url, language: 'English' }))
  app.send(requestApiCall('login', { username, password }, LOGIN))
  await until(() => app.pages().endsWith('RouteLoadPage'))
}

/** Waits for something to become true, and says what didn't when it takes too long. */
export async function until(condition: () => unknown, longest = 5000): Promise<void> {
  const end = Date.now() + longest
  while (!condition()) {
    if (Date.now() > end) throw new Error(`Still not so after ${longest} ms: ${condition}`)
    await new Promise(resolve => setTimeout(resolve, 5))
  }
}
