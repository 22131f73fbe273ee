import { requiredKeys } from '../../i18n/base'
import { normalizeLoadedRoute } from '../../route/rules/loadedRoute'
import { type ApiCallName, type ArgsOf, type CallContext, callServer } from '../../server/callServer'
import type { ServerServices } from '../../server/operation'

interface ServerCall {
  readonly callName: ApiCallName
  readonly args: ArgsOf<ApiCallName>
  readonly context: CallContext
}

/** Asking the server, as a job that another thread can do. */
export function createServerJobs(outside: Pick<ServerServices, 'fetch' | 'clock' | 'build'>) {
  const services = { ...outside, requiredKeys, normalizeLoadedRoute }
  return {
    callServer: ({ callName, args, context }: ServerCall) =>
      callServer(services, callName, args as never, context),
  }
}

export type ServerJobs = ReturnType<typeof createServerJobs>
