import { startThread } from '../../calls/channel'
import { buildInfo } from '../../platform/buildInfo'
import { systemClock } from '../../platform/clock'
import type { Phone } from '../../platform/phone/phone'
import type { Action } from '../../store/action'
import { timings } from '../../util/timings'
import type { ServerJobs } from './serverJobs'
import { toCallServer, type Work } from './work'

/** In place of an answer, which may be nothing. */
const SILENCE = Symbol('silence')
const FAILURE = Symbol('failure')

/**
 * Threads where the engine has good ones: in that maker's phones they cost more than they give. Without a network
 * the page asks by itself, since only its own `fetch` knows that a simulated phone is offline.
 */
export function createWork(fetch: typeof globalThis.fetch, phone: Pick<Phone, 'isOnline'>): Work {
  let work: Work | undefined
  const here = async () => {
    work ??= (await import('./workHere')).workHere(fetch, systemClock, buildInfo)
    return work
  }
  const inPage: Work = {
    callServer: async (...call) => {
      try {
        return (await here()).callServer(...call)
      } catch (error) {
        // A browser that doesn't keep the app's files yet can't load this one without a network.
        return { error: { message: String(error), connectivityError: true } }
      }
    },
    runActionJob: (...job) => here().then(({ runActionJob }) => runActionJob(...job)),
  }
  if (typeof Worker === 'undefined' || navigator.vendor.includes('Apple')) return inPage

  const fetcher = startThread<ServerJobs>(
    () => new Worker(new URL('./fetcherThread.ts', import.meta.url), { type: 'module' }),
  )
  const computer = startThread(
    () => new Worker(new URL('./computerThread.ts', import.meta.url), { type: 'module' }),
  )
  let isComputerSilent = false
  return {
    callServer: async (...call) => {
      const run = phone.isOnline() ? await fetcher() : undefined
      // What was under way when the thread ended may have reached the server or not.
      return run
        ? toCallServer(run)(...call).catch(error => ({
            error: { message: String(error), connectivityError: true },
          }))
        : inPage.callServer(...call)
    },
    async runActionJob(name, args, send) {
      const run = isComputerSilent ? undefined : await computer()
      const sent: Action[] = []
      const data = run
        ? await Promise.race([
            run(name, args, action => sent.push(action)).catch((): typeof FAILURE => FAILURE),
            new Promise<typeof SILENCE>(resolve => setTimeout(resolve, timings.longestJob, SILENCE)),
          ])
        : FAILURE
      if (data === SILENCE) isComputerSilent = true
      // What fails there may still be worked out here.
      if (data === FAILURE || data === SILENCE) return inPage.runActionJob(name, args, send)
      for (const action of sent) send(action)
      return data
    },
  }
}
