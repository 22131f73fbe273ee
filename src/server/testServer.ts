import { type ApiCallName, type ArgsOf, type CallContext, callServer } from './callServer'
import type { ServerServices } from './operation'

/** The status and body of an answer; 'silence' for a server that never answers, 'offline' for none at all. */
export type Reply = readonly [status: number, body?: unknown] | 'silence' | 'offline'

const NOW = Date.UTC(2024, 4, 31, 8, 30)

export const SERVER = 'https://eu.velmora.example/server'

/** Plays a server: gives the replies in order, the last one for good, and keeps the requests. */
export function testServer(...replies: readonly Reply[]) {
  const requests: Request[] = []
  const services: ServerServices = {
    fetch: async (url, init) => {
      const reply = replies[Math.min(requests.length, replies.length - 1)] ?? [200, {}]
      requests.push(new Request(url, init))
      if (reply === 'offline') throw new TypeError('Failed to fetch')
      if (reply === 'silence') {
        return new Promise((_, reject) => {
          init?.signal?.addEventListener('abort', () => reject(init.signal?.reason))
        })
      }
      const [status, body] = reply
      const text = typeof body === 'string' || body === undefined ? body : JSON.stringify(body)
      // `Response` refuses a text with 205, though a server may send one.
      return new Response(status === 205 ? null : text, { status })
    },
    clock: { now: () => NOW },
    build: {
      consumer: 'merchandiser',
      module: 'VelmoraMerchandiser',
      QA: false,
      makerDomain: 'velmora.example',
    },
    requiredKeys: ['driver.leave', 'driver.sign'],
    normalizeLoadedRoute: route => ({ ...route, description: 'summed up' }),
  }
  const call = <Name extends ApiCallName>(
    name: Name,
    args: ArgsOf<Name>,
    context: Partial<CallContext> = {},
    build: Partial<ServerServices['build']> = {},
  ) =>
    callServer({ ...services, build: { ...services.build, ...build } }, name, args, {
      address: SERVER,
      headers: { 'Velmora-Module': 'VelmoraMerchandiser', 'Velmora-LAI': undefined },
      ...context,
    })
  return { requests, call }
}

/** A request as a test reads it: method, path and query, and the criteria apart. */
export function read(request: Request | undefined): { line: string; criteria?: unknown } {
  if (!request) return { line: 'no request' }
  const url = new URL(request.url)
  const criteria = url.searchParams.get('criteria')
  const line = `${request.method} ${request.url.replace(SERVER, '').replace(/[&?]criteria=[^&]*/, '')}`
  return criteria === null ? { line } : { line, criteria: JSON.parse(criteria) }
}
