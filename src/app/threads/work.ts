/*
 * Names the work that may leave the page's thread, and wraps a job runner as `callServer` by
 * packing its arguments into one.
 */
import type { RunJob } from '../../calls/channel'
import type { CallServer, Services } from '../../calls/services'
import type { ServerJobs } from './serverJobs'

/** What can be done in another thread. */
export type Work = Pick<Services, 'callServer' | 'runActionJob'>

export const toCallServer =
  (run: RunJob<ServerJobs>): CallServer =>
  async (callName, args, context) =>
    (await run('callServer', { callName, args, context }, () => {})) as never
