import type { BuildInfo } from '../platform/buildInfo'
import type { Clock } from '../platform/clock'
import { recordsIn } from './answers'
import { type ApiError, type Prospect, prospectOf } from './apiError'
import { dropOddFields } from './fields'
import { type Answer, type HttpRequest, isFailed } from './http'
import type { QueryBody } from './query'
import type { RouteRecord } from './records'

/** What the operations need besides the server: the page gives it to them, or a worker. */
export interface ServerServices {
  readonly fetch: typeof globalThis.fetch
  readonly clock: Clock
  readonly build: Pick<BuildInfo, 'consumer' | 'module' | 'QA' | 'makerDomain'>
  /** The keys of the texts that the server may replace. */
  readonly requiredKeys: readonly string[]
  /** Sums the quantities of an answered route. */
  readonly normalizeLoadedRoute: (route: RouteRecord) => RouteRecord
}

interface ServerRequest extends Omit<HttpRequest, 'url' | 'headers'> {
  /** With its query, and with every value in it encoded: see `path`. */
  readonly path: string
  /** Leaves out the headers that name the app's edition and the phone. */
  readonly withDefaultHeaders?: boolean
}

/** The server that an operation is run on. */
export interface Server extends Omit<ServerServices, 'fetch'> {
  /** As the caller wrote it. */
  readonly address: string
  readonly send: (request: ServerRequest) => Promise<Answer>
  /** The same app at another address. */
  readonly at: (address: string) => Server
}

export type Operation<Args, Data> = (server: Server, args: Args) => Promise<Answer<Data>>

/** Encodes what is put into a path or its query. */
export const path = (parts: TemplateStringsArray, ...values: readonly (string | number)[]): string =>
  String.raw(
    { raw: parts },
    ...values.map((value, index) => {
      // A browser takes such steps out of a path, encoded or not.
      if (parts[index]?.endsWith('/') && /^\.{0,2}$/.test(String(value))) {
        throw new Error(`No name for a record: "${value}"`)
      }
      return encodeURIComponent(value)
    }),
  )

type From<Args, Value> = Value | ((args: Args) => Value)

const valueFor = <Args, Value extends string | object>(value: From<Args, Value>, args: Args): Value =>
  typeof value === 'function' ? value(args) : value

type Shape<Args, Raw, Data> = (answer: Raw, args: Args) => Data
type Extra = Pick<ServerRequest, 'retryPolicy' | 'withDefaultHeaders' | 'acceptsPages'>

async function run<Args, Raw, Data>(
  server: Server,
  args: Args,
  request: ServerRequest,
  shape?: Shape<Args, Raw, Data>,
): Promise<Answer<Data>> {
  const answer = await server.send(request)
  if (isFailed(answer)) return answer
  return { data: shape ? shape(dropOddFields(answer.data ?? undefined) as Raw, args) : (answer.data as Data) }
}

const reading =
  (method: 'GET' | 'DELETE') =>
  <Args = object, Raw = unknown, Data = Raw>(
    to: From<Args, string>,
    shape?: Shape<Args, Raw, Data>,
    extra?: Extra,
  ): Operation<Args, Data> =>
  (server, args) =>
    run(server, args, { method, path: valueFor(to, args), ...extra }, shape)

const writing =
  (method: 'POST' | 'PATCH') =>
  <Args = object, Raw = unknown, Data = Raw>(
    to: From<Args, string>,
    body: (args: Args) => unknown,
    shape?: Shape<Args, Raw, Data>,
    extra?: Extra,
  ): Operation<Args, Data> =>
  (server, args) =>
    run(server, args, { method, path: valueFor(to, args), body: body(args), ...extra }, shape)

export const get = reading('GET')
export const remove = reading('DELETE')
export const post = writing('POST')
export const patch = writing('PATCH')

/** Asks for the records of an entity. `criteria` is made by `createFilters`. */
export const query = <Args, Item, Data>(
  entity: string,
  criteria: From<Args, string>,
  body: From<Args, QueryBody>,
  shape: Shape<Args, readonly Item[], Data>,
): Operation<Args, Data> =>
  post(
    args => path`/${entity}/restrictions?criteria=${valueFor(criteria, args)}`,
    args => valueFor(body, args),
    (answer: readonly Item[] | undefined, args) => shape(recordsIn(answer), args),
  )

const BY_WEIGHT: readonly Prospect[] = ['again', 'unclear', 'changed', 'refused']

/**
 * Once every answer is there, succeeds with all of them, or fails as a whole. What may still succeed wins then: as long
 * as one of the requests is worth sending again, none must be given up.
 */
export async function together<Data>(requests: readonly Promise<Answer<Data>>[]): Promise<Answer<Data[]>> {
  const answers = await Promise.all(requests)
  const failures = answers.filter(isFailed)
  const weightOf = ({ error }: (typeof failures)[number]) => BY_WEIGHT.indexOf(prospectOf(error))
  const [worst] = failures.sort((one, other) => weightOf(one) - weightOf(other))
  return worst ?? { data: answers.flatMap(answer => (isFailed(answer) ? [] : [answer.data])) }
}

/** Tells that a server doesn't know a call, or not in this form. */
export const isTooOld = ({ status = 0 }: ApiError, highest = 499): boolean =>
  status === 400 || (status >= 404 && status <= highest)

/** Asks an older server in its own form. */
export const orOlder =
  <Args, Data>(
    newer: Operation<Args, Data>,
    older: Operation<Args, Data>,
    highest?: number,
  ): Operation<Args, Data> =>
  async (server, args) => {
    const answer = await newer(server, args)
    return isFailed(answer) && isTooOld(answer.error, highest) ? older(server, args) : answer
  }
