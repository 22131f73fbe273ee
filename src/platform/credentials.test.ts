import { expect, it, vi } from 'vitest'
import { createShellCredentials } from './credentials'
import type { Callback, Shell } from './phone/shell'

/** The plugin as it is on Android: it answers the last of those who open it at once, and takes its time. */
function createPhone(isLocked = true) {
  const kept = new Map<string, string>()
  let onReady = () => {}
  class SecureStorage {
    constructor(ok: () => void, fail: Callback) {
      onReady = ok
      setTimeout(() => (isLocked ? onReady() : fail('Device is not secure')))
    }
    get = (ok: Callback, fail: Callback, key: string) =>
      kept.has(key) ? ok(kept.get(key)) : fail('Not found')
    set = (ok: Callback, _: Callback, key: string, value: string) =>
      setTimeout(() => ok(kept.set(key, value) && key), 5)
    remove = (ok: Callback, _: Callback, key: string) => ok(kept.delete(key) && key)
  }
  const shell = { cordova: { plugins: { SecureStorage } } } as unknown as Shell
  return { shell, isKept: (...passwords: string[]) => expect([...kept.values()]).toEqual(passwords) }
}

it('keeps the password when the app is closed, until the driver logs out', async () => {
  const { shell, isKept } = createPhone()
  const credentials = createShellCredentials(shell)
  credentials.put('old')
  credentials.put('secret')
  await vi.waitFor(() => isKept('secret'))
  const nextRun = createShellCredentials(shell)
  expect(await Promise.all([nextRun.get(), nextRun.get()])).toEqual(['secret', 'secret'])
  nextRun.put('newer')
  nextRun.remove()
  expect(await nextRun.get()).toBeUndefined()
  isKept()
})

it.each([
  ['has no key store', { cordova: {} } as Shell],
  ['has no screen lock', createPhone(false).shell],
])('keeps it as long as the page lives on a phone that %s', async (_, shell) => {
  const credentials = createShellCredentials(shell)
  await credentials.put('secret')
  expect(await credentials.get()).toBe('secret')
  expect(await createShellCredentials(shell).get()).toBeUndefined()
})
