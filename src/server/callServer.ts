import type { ApiCallName } from './callNames'
import { type Answer, addConsumer, type HttpHeaders, sendRequest } from './http'
import type { Operation, Server, ServerServices } from './operation'
import { type Operations, operations } from './operations'

export type { ApiCallName } from './callNames'

/** What an operation reads from the arguments of a call … */
export type ArgsOf<Name extends ApiCallName> = Parameters<Operations[Name]>[1]
/** … and what it gives. */
export type DataOf<Name extends ApiCallName> =
  Awaited<ReturnType<Operations[Name]>> extends Answer<infer Data> ? Data : never

export interface CallContext {
  /** Of the server. */
  readonly address: string
  readonly headers: HttpHeaders
  readonly timeoutMS?: number
}

const DEFAULT_TIMEOUT_MS = 180_000

/** Runs an operation, here or in a worker. It never throws: what goes wrong is in the answer. */
export async function callServer<Name extends ApiCallName>(
  { fetch, ...services }: ServerServices,
  callName: Name,
  args: ArgsOf<Name>,
  { address, headers, timeoutMS = DEFAULT_TIMEOUT_MS }: CallContext,
): Promise<Answer<DataOf<Name>>> {
  const abortion = new AbortController()
  const timer = setTimeout(() => abortion.abort(), timeoutMS)

  const serverAt = (address: string): Server => ({
    ...services,
    address,
    at: serverAt,
    send: ({ path, withDefaultHeaders, ...request }) =>
      sendRequest(
        fetch,
        {
          ...request,
          url: addConsumer(address.replace(/\/$/, '') + path, services.build.consumer),
          headers: withDefaultHeaders ? {} : headers,
        },
        abortion.signal,
      ),
  })

  try {
    const operation = operations[callName] as Operation<ArgsOf<Name>, DataOf<Name>>
    return await operation(serverAt(address), args)
  } catch (reason) {
    return { error: { message: String(reason) } }
  } finally {
    clearTimeout(timer)
  }
}
