import { runHere } from '../../calls/channel'
import type { BuildInfo } from '../../platform/buildInfo'
import type { Clock } from '../../platform/clock'
import { actionJobs } from '../../route/jobs/jobs'
import { createServerJobs } from './serverJobs'
import { toCallServer, type Work } from './work'

/** Server calls and heavy computing in the page's own thread: for engines without good workers, and for tests. */
export const workHere = (fetch: typeof globalThis.fetch, clock: Clock, build: BuildInfo): Work => ({
  callServer: toCallServer(runHere(createServerJobs({ fetch, clock, build }))),
  runActionJob: runHere(actionJobs),
})
