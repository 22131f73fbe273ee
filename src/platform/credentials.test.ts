import { expect, it, vi } from 'vitest'
import { createShellCredentials } from './credentials'
import type { Shell } from './phone/shell'

it('keeps the password for as long as the page lives where the phone never answers', async () => {
  vi.useFakeTimers()
  const credentials = createShellCredentials({ cordova: { exec: () => {} } } as unknown as Shell)
  const kept = credentials.put('secret').then(credentials.get)
  await vi.runAllTimersAsync()
  expect(await kept).toBe('secret')
  vi.useRealTimers()
})
