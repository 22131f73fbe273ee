import { Refusal, unknownRecord } from './failures'
import { type Criteria, project } from './query'
import type { Data, Ref, Route, Stop, Time } from './records'

export interface ServerCall<Body = unknown> {
  readonly data: Data
  readonly params: Readonly<Record<string, string>>
  readonly query: Readonly<Record<string, string>>
  readonly criteria: Criteria
  readonly isTerse: boolean
  readonly body: Body
  readonly now: Time
  /** Where the app's files lie. */
  readonly origin: string
  /** The server address as the app wrote it. */
  readonly address: string
  openSession(login: string): void
  closeSession(): void
}

export interface Operation {
  readonly method: 'GET' | 'POST' | 'PATCH' | 'DELETE'
  readonly path: string
  /** Whether it brings something that the driver did. */
  readonly isWrite: boolean
  /** Fields without which the request makes no sense. */
  readonly required: readonly string[]
  readonly withoutSession?: boolean
  /** Tells operations of one path apart; the first that applies is taken. */
  appliesTo?(call: ServerCall): boolean
  handle(call: ServerCall): unknown
}

type Extras<Body> = Pick<Operation, 'withoutSession'> & { appliesTo?(call: ServerCall<Body>): boolean }

const define =
  (method: Operation['method'], isWrite: boolean) =>
  <Body = unknown>(
    path: string,
    handle: (call: ServerCall<Body>) => unknown,
    required: readonly (keyof Body & string)[] = [],
    extras: Extras<Body> = {},
  ): Operation => ({
    method,
    path,
    isWrite,
    required,
    ...(extras as Pick<Operation, 'withoutSession' | 'appliesTo'>),
    handle: handle as Operation['handle'],
  })

export const get = define('GET', false)
/** A POST that changes nothing in the driver's work. */
export const ask = define('POST', false)
export const post = define('POST', true)
export const patch = define('PATCH', true)
export const remove = define('DELETE', true)

/** By the name of the call. Some calls take several requests. */
export type Operations = Readonly<Record<string, Operation | readonly Operation[]>>

export function checkBody({ required }: Operation, body: unknown) {
  const fields = typeof body === 'object' && body !== null ? body : {}
  const missing = required.filter(field => Reflect.get(fields, field) === undefined)
  if (missing.length > 0)
    throw new Refusal({ status: 400, body: { missing } }, `Missing: ${missing.join(', ')}`)
}

/** The answer as the request's criteria ask for it. */
export const projected = ({ criteria, isTerse }: ServerCall, answer: unknown) =>
  project(answer, criteria.filters, isTerse)

export function byId<Item extends Ref>(kind: string, records: readonly Item[], id: unknown): Item {
  const found = records.find(record => record.id === Number(id))
  if (!found) throw unknownRecord(`${kind} ${id}`)
  return found
}

/** A record that another one refers to; nothing where there is no reference. */
export const referred = <Item extends Ref>(records: readonly Item[], reference: Partial<Ref> | undefined) =>
  records.find(record => record.id === Number(reference?.id))

export const routeOf = ({ data, params }: ServerCall): Route => byId('Route', data.routes, params.routeId)

export function stopByKey(route: Route, key: unknown): Stop {
  const found = route.stops.find(stop => stop.key === key)
  if (!found) throw unknownRecord(`Stop ${key} of route ${route.key}`)
  return found
}

export const stopOf = (call: ServerCall): Stop => stopByKey(routeOf(call), call.params.stopKey)
