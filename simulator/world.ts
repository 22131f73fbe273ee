import type { Failure } from './failures'
import type { CallName } from './operations'
import type { Data, Time } from './records'

/** A request as it came in. */
export interface Received {
  /** Counts up from 1. */
  readonly number: number
  readonly time: Time
  readonly method: string
  readonly path: string
  /** Absent when the server doesn't know such a call. */
  call?: CallName
  /** Whether it brought something that the driver did. */
  isWrite: boolean
  body?: unknown
  /** Absent while the answer is being made. */
  status?: number
  /** Why it was refused. */
  reason?: string
  /** Whether the answer never left the server, though the request was done. */
  isAnswerLost?: boolean
}

/** Which requests a fault hits: of all calls or of one, for all stops or for the one with this key. */
export interface Target {
  readonly call?: CallName
  readonly stop?: string
}

/** What goes wrong the next times. */
type Fault = Target & { times: number } & (
    | { readonly kind: 'refuse'; readonly failure: Failure }
    | { readonly kind: 'delay'; readonly milliseconds: number }
    | { readonly kind: 'loseAnswer' }
  )

/** A text that the app sent to the people who maintain it. */
export interface Report {
  readonly time: Time
  readonly name: string
  readonly text: string
}

export interface World {
  data: Data
  readonly now: () => Date
  /** Says nothing where there's nothing to say. */
  readonly isTerse?: boolean
  /** While false, connections to the REST interface fail. */
  isRunning: boolean
  faults: Fault[]
  received: Received[]
  reports: Report[]
  /** Who is logged in, by session cookie. */
  readonly sessions: Map<string, string>
}

/** Requests name a stop in their path, or somewhere in their body. */
export const names = ({ path, body }: Received, stop: string) =>
  path.split('/').includes(encodeURIComponent(stop)) ||
  (JSON.stringify(body) ?? '').includes(JSON.stringify(stop))

const isHit = ({ call, stop }: Target, request: Received) =>
  (call === undefined || call === request.call) && (stop === undefined || names(request, stop))

/** The next fault of a kind that hits a request; it is used up by being taken. */
export function takeFault<Kind extends Fault['kind']>(world: World, kind: Kind, request: Received) {
  const fault = world.faults.find(
    (fault): fault is Fault & { kind: Kind } => fault.kind === kind && isHit(fault, request),
  )
  if (fault) {
    fault.times -= 1
    if (fault.times <= 0) world.faults = world.faults.filter(other => other !== fault)
  }
  return fault
}
