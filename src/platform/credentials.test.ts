import { expect, it } from 'vitest'
import { createShellCredentials } from './credentials'
import type { Callback, Shell } from './phone/shell'

/** The plugin as it is on Android, where `set` takes its time and only one may open it at once. */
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
  return { cordova: { plugins: { SecureStorage } } } as unknown as Shell
}

it('keeps the password when the app is closed, until the driver logs out', async () => {
  const phone = createPhone()
  const credentials = createShellCredentials(phone)
  credentials.put('old')
  await credentials.put('secret')
  const nextRun = createShellCredentials(phone)
  expect(await Promise.all([nextRun.get(), nextRun.get()])).toEqual(['secret', 'secret'])
  nextRun.put('newer')
  await nextRun.remove()
  expect(await nextRun.get()).toBeUndefined()
  expect(await createShellCredentials(phone).get()).toBeUndefined()
})

it.each([
  ['has no key store', { cordova: {} } as Shell],
  ['has no screen lock', createPhone(false)],
])('keeps it as long as the page lives on a phone that %s', async (_, phone) => {
  const credentials = createShellCredentials(phone)
  await credentials.put('secret')
  expect(await credentials.get()).toBe('secret')
  expect(await createShellCredentials(phone).get()).toBeUndefined()
})
