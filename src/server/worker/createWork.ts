import { type BuildInfo, buildInfo } from '../../app/buildInfo'
import type { CallServer, Services } from '../../app/services'
import { type Clock, systemClock } from '../../platform/clock'
import type { Phone } from '../../platform/phone/phone'
import { type RunJob, runHere, runInThread } from './channel'
import { type ActionJobs, actionJobs } from './jobs'
import { createServerJobs, type ServerJobs } from './serverJobs'

type Work = Pick<Services, 'callServer' | 'runActionJob'>

const toCallServer =
  (run: RunJob<ServerJobs>): CallServer =>
  async (callName, args, context) =>
    (await run('callServer', { callName, args, context }, () => {})) as never

/** Server calls and heavy computing in the page's own thread: for engines without good workers, and for tests. */
export const workHere = (fetch: typeof globalThis.fetch, clock: Clock, build: BuildInfo): Work => ({
  callServer: toCallServer(runHere(createServerJobs({ fetch, clock, build }))),
  runActionJob: runHere(actionJobs),
})

/**
 * Threads where the engine has good ones: in that maker's phones they cost more than they give. Without a network
 * the page asks by itself, since only its own `fetch` knows that a simulated phone is offline.
 */
export function createWork(fetch: typeof globalThis.fetch, phone: Pick<Phone, 'isOnline'>): Work {
  const here = workHere(fetch, systemClock, buildInfo)
  if (typeof Worker === 'undefined' || navigator.vendor.includes('Apple')) return here
  const fetcher = new Worker(new URL('./fetcherThread.ts', import.meta.url), { type: 'module' })
  const computer = new Worker(new URL('./computerThread.ts', import.meta.url), { type: 'module' })
  const callInThread = toCallServer(runInThread<ServerJobs>(fetcher))
  return {
    callServer: (...call) => (phone.isOnline() ? callInThread : here.callServer)(...call),
    runActionJob: runInThread<ActionJobs>(computer),
  }
}
