import { requiredKeys } from '../../i18n/base'
import { normalizeLoadedRoute } from '../../route/rules/loadedRoute'
import { type ApiCallName, type ArgsOf, type CallContext, callServer } from '../../server/callServer'
import type { ServerServices } from '../../server/operation'
import { timings } from '../../util/timings'

interface ServerCall {
  readonly callName: ApiCallName
  readonly args: ArgsOf<ApiCallName>
  readonly context: CallContext
}

/** Asking the server, as a job that another thread can do. */
export function createServerJobs(outside: Pick<ServerServices, 'fetch' | 'clock' | 'build'>) {
  const services = { ...outside, requiredKeys, normalizeLoadedRoute }
  let logout: Promise<unknown> = Promise.resolve()
  return {
    async callServer({ callName, args, context }: ServerCall) {
      // A logout ends whatever session there is when the server gets it, and its answer takes the cookie away.
      if (callName === 'login') await logout
      const timeoutMS = callName === 'logout' ? timings.longestLogout : context.timeoutMS
      const answer = callServer(services, callName, args as never, { ...context, timeoutMS })
      if (callName === 'logout') logout = answer
      return answer
    },
  }
}

export type ServerJobs = ReturnType<typeof createServerJobs>
