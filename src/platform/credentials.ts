import type { Callback, SecureStorage, Shell } from './phone/shell'

/** Keeps the password of the last online login for the silent login after a lost session. */
export interface CredentialStore {
  get(): Promise<string | undefined>
  put(password: string): Promise<void>
  remove(): Promise<void>
}

/** For browsers, which have no safe place: after a reload the driver types the password again. */
export function createMemoryCredentials(): CredentialStore {
  let password: string | undefined
  return {
    get: async () => password,
    put: async next => {
      password = next
    },
    remove: async () => {
      password = undefined
    },
  }
}

const NAME = 'vl-fenrow'
const KEY = 'password'
/** So long after the last unlocking, in s, Android asks for the phone's own code. By default it's a day. */
const OPTIONS = { android: { userAuthenticationValidityDuration: 30 * 24 * 60 * 60 } }

/**
 * The phone's own key store. Without one, or where it fails, the password lives as long as the page: an Android phone
 * that has no screen lock keeps no secrets.
 */
export function createShellCredentials({ cordova }: Pick<Shell, 'cordova'>): CredentialStore {
  const memory = createMemoryCredentials()
  const Storage = cordova.plugins?.SecureStorage
  if (!Storage) return memory

  let last: Promise<unknown> = Promise.resolve()
  /** One at a time: of those who open it at once, only the last is answered. */
  const use = (work: (storage: SecureStorage, ok: Callback, fail: Callback) => void) => {
    const open = () =>
      new Promise<unknown>((ok, fail) => {
        const storage: SecureStorage = new Storage(() => work(storage, ok, fail), fail, NAME, OPTIONS)
      })
    last = last.then(open).catch(() => {})
    return last
  }
  const forget = () => use((storage, ok, fail) => storage.remove(ok, fail, KEY))

  return {
    get: async () => {
      const known = await memory.get()
      if (known) return known
      const kept = await use((storage, ok, fail) => storage.get(ok, fail, KEY))
      return typeof kept === 'string' ? kept : undefined
    },
    // Nobody waits for the key store, which may take some seconds to make a key.
    put: async password => {
      await memory.put(password)
      // After a change of the screen lock Android makes a new one only for an empty storage.
      forget()
      use((storage, ok, fail) => storage.set(ok, fail, KEY, password))
    },
    remove: async () => {
      await memory.remove()
      forget()
    },
  }
}
