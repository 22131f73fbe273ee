import type { Analytics } from '../platform/analytics'
import type { BuildInfo } from '../platform/buildInfo'
import { type Clock, timeText } from '../platform/clock'
import type { CredentialStore } from '../platform/credentials'
import type { Phone } from '../platform/phone/phone'
import type { ApiCallName, ArgsOf, CallContext, DataOf } from '../server/callServer'
import type { Answer } from '../server/http'
import { call, race, service, wait } from '../store/effects'
import { timings } from '../util/timings'
import type { RunJob } from './channel'
import type { Reports } from './reports'

/** Runs a server operation, here or in a worker. */
export type CallServer = <Name extends ApiCallName>(
  callName: Name,
  args: ArgsOf<Name>,
  context: CallContext,
) => Promise<Answer<DataOf<Name>>>

/** What routines need of the world outside the store. */
export interface Services {
  readonly build: BuildInfo
  readonly phone: Phone
  readonly clock: Clock
  readonly credentials: CredentialStore
  readonly callServer: CallServer
  readonly runActionJob: RunJob
  readonly reports: Reports
  readonly analytics: Analytics
  /** Resolves once everything the driver did so far is stored. */
  readonly saved: () => Promise<void>
}

export function* services() {
  return yield* service<{ services: Services }, 'services'>('services')
}

/** For what may go out twice: a storage that never answers doesn't hold it up. */
export function* saveFirst() {
  const { saved } = yield* services()
  yield* race({ isSaved: call(saved), isLate: wait(timings.longestSaving) })
}

/** The present time as it's stored and sent. */
export function* now() {
  const { clock } = yield* services()
  return timeText(clock.now())
}
