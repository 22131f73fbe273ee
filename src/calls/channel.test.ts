/*
 * Plays the worker with a bare event target that never answers, so only its error can settle the
 * job.
 */
import { expect, test } from 'vitest'
import { startThread } from './channel'

test('an error that ends a thread fails what was under way there, and nothing more is given to it', async () => {
  const worker = Object.assign(new EventTarget(), { postMessage: () => {} })
  const findThread = startThread(() => worker as unknown as Worker)
  // `startThread` has attached its listeners by now, so this counts as the ready word.
  worker.dispatchEvent(new Event('message'))
  const run = await findThread()
  const answer = run?.('count', undefined as never, () => {})
  worker.dispatchEvent(Object.assign(new Event('error'), { message: 'Out of memory' }))
  await expect(answer).rejects.toThrow('Out of memory')
  expect(await findThread()).toBeUndefined()
})
