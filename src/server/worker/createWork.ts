import { buildInfo } from '../../app/buildInfo'
import { systemClock } from '../../platform/clock'
import type { Phone } from '../../platform/phone/phone'
import { runInThread } from './channel'
import type { ActionJobs } from './jobs'
import type { ServerJobs } from './serverJobs'
import { toCallServer, type Work } from './work'

/**
 * Threads where the engine has good ones: in that maker's phones they cost more than they give. Without a network
 * the page asks by itself, since only its own `fetch` knows that a simulated phone is offline.
 */
export function createWork(fetch: typeof globalThis.fetch, phone: Pick<Phone, 'isOnline'>): Work {
  const loadWorkHere = async () => (await import('./workHere')).workHere(fetch, systemClock, buildInfo)
  let loading: Promise<Work> | undefined
  const here = () => {
    loading ??= loadWorkHere()
    return loading
  }
  const inPage: Work = {
    callServer: async (...call) => (await here()).callServer(...call),
    runActionJob: (...job) => here().then(({ runActionJob }) => runActionJob(...job)),
  }
  if (typeof Worker === 'undefined' || navigator.vendor.includes('Apple')) return inPage

  const fetcher = new Worker(new URL('./fetcherThread.ts', import.meta.url), { type: 'module' })
  const computer = new Worker(new URL('./computerThread.ts', import.meta.url), { type: 'module' })
  const callInThread = toCallServer(runInThread<ServerJobs>(fetcher))
  return {
    callServer: (...call) => (phone.isOnline() ? callInThread : inPage.callServer)(...call),
    runActionJob: runInThread<ActionJobs>(computer),
  }
}
