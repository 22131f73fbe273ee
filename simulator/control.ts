import type { Failure } from './failures'
import { createOffice, type Office } from './office'
import type { CallName } from './operations'
import type { Data } from './records'
import type { Target, World } from './world'

/** Which requests: those of a call, all ("any"), or only those that are about the stop with this key. */
type Requests = CallName | 'any' | { readonly call: CallName | 'any'; readonly stop: string }

/** What a tester can do to the server. */
interface Faults {
  /** Refuses a request without doing anything; once, if not told otherwise. */
  refuse(requests: Requests, failure: Failure, times?: number): void
  /** Answers later, until the faults are cleared if not told otherwise. */
  delay(requests: Requests, milliseconds: number, times?: number): void
  /** Does what it is asked for, but the answer never arrives; once, if not told otherwise. */
  loseAnswer(requests: Requests, times?: number): void
  clearFaults(): void
  /** Connections to the REST interface fail from now on; the app's files are served all the same. */
  stop(): void
  start(): void
  /** Nobody is logged in any more. */
  expireSessions(): void
  /** The day begins anew; only the phones stay registered for messages. */
  reset(): void
}

export type Control = Faults & Office

function targetOf(requests: Requests): Target {
  const { call, stop } = typeof requests === 'string' ? { call: requests } : requests
  return { call: call === 'any' ? undefined : call, stop }
}

export function createControl(world: World, createData: () => Data): Control {
  return {
    refuse(requests, failure, times = 1) {
      world.faults.push({ kind: 'refuse', ...targetOf(requests), failure, times })
    },
    delay(requests, milliseconds, times = Number.POSITIVE_INFINITY) {
      world.faults.push({ kind: 'delay', ...targetOf(requests), milliseconds, times })
    },
    loseAnswer(requests, times = 1) {
      world.faults.push({ kind: 'loseAnswer', ...targetOf(requests), times })
    },
    clearFaults() {
      world.faults = []
    },
    stop() {
      world.isRunning = false
    },
    start() {
      world.isRunning = true
    },
    expireSessions: () => world.sessions.clear(),
    reset() {
      world.data = { ...createData(), lastSequences: world.data.lastSequences }
      Object.assign(world, { isRunning: true, faults: [], received: [], reports: [] })
      world.sessions.clear()
    },
    ...createOffice(world),
  }
}
