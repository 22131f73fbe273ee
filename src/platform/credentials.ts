import { createBridge, type Shell } from './phone/shell'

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

/** iOS says nothing at all when a service is missing. */
const LONGEST_WAIT_MS = 3000

/** The phone's own key store. On a phone whose shell doesn't offer it, the password lives as long as the page. */
export function createShellCredentials(shell: Shell): CredentialStore {
  const { native } = createBridge(shell)
  const memory = createMemoryCredentials()
  const tell = (action: string, ...args: readonly string[]) =>
    Promise.race([
      native('CredentialStore', action, args).catch(() => {}),
      new Promise(resolve => setTimeout(resolve, LONGEST_WAIT_MS)),
    ])
  return {
    get: async () => {
      const kept = await tell('get')
      return typeof kept === 'string' && kept ? kept : memory.get()
    },
    put: async password => {
      await memory.put(password)
      await tell('put', password)
    },
    remove: async () => {
      await memory.remove()
      await tell('remove')
    },
  }
}
