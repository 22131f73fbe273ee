import type { Services } from '../calls/services'
import { createOpenDialogs } from '../kit/openDialogs'
import { load, save } from '../persistence/actions'
import { createPersistence, type Storing } from '../persistence/engine'
import { type Analytics, createAnalytics } from '../platform/analytics'
import type { BuildInfo } from '../platform/buildInfo'
import type { Clock } from '../platform/clock'
import type { CredentialStore } from '../platform/credentials'
import type { Page } from '../platform/page'
import type { Phone } from '../platform/phone/phone'
import type { KeyValueStorage } from '../platform/storage'
import { call } from '../store/effects'
import type { RootState } from '../store/state'
import { type Routine, startRoutine } from '../store/watch'
import { timings } from '../util/timings'
import { createStore } from './createStore'
import { connectPhone } from './lifeCycle'
import { STATE_SCHEMA_VERSION } from './migrations/migrate'
import { stateModules } from './modules'
import { ignoredTypes, truncatedTypes } from './reports/recordedTypes'
import { createRecorder } from './reports/recorder'
import { createReports } from './reports/reports'
import { getReportTags } from './reports/tags'
import { chooseSound } from './restoreState'
import { routines } from './routines'

export interface Platform {
  readonly build: BuildInfo
  readonly phone: Phone
  readonly storage: KeyValueStorage
  readonly credentials: CredentialStore
  readonly clock: Clock
  readonly callServer: Services['callServer']
  readonly runActionJob: Services['runActionJob']
  /** For error reports. */
  readonly fetch: typeof fetch
  /** By default it's the maker's. */
  readonly analytics?: Analytics
  readonly page: Page
}

/** What the driver did and nobody else knows yet: it's written at once. */
const WORK = [
  ({ queue }: RootState) => queue,
  ({ camera }: RootState) => camera,
  ({ plugins }: RootState) => plugins.integration.held,
  ({ survey }: RootState) => survey.open,
]

export type App = ReturnType<typeof createApp>

/** A running app is a value: a test ends one and starts the next on the same storage. */
export function createApp(platform: Platform) {
  const { build, phone, storage, credentials, clock, page } = platform
  const recorder = createRecorder({ ignored: ignoredTypes, truncated: truncatedTypes })
  const { store, routines: runner } = createStore({
    clock,
    recorder,
    onError: error => reports.reportFault(error),
  })
  const reports = createReports({ ...platform, recorder, getState: store.getState, getTags: getReportTags })
  const persistence = createPersistence<RootState>({
    storage,
    schemaVersion: STATE_SCHEMA_VERSION,
    storing: storingOf(stateModules),
    writeAfter: timings.storageWrite,
    isUrgent: (state, written) => WORK.some(read => read(state) !== (written && read(written))),
    onWritten: () => store.dispatch(save()),
  })
  const services: Services = {
    build,
    phone,
    clock,
    credentials,
    callServer: platform.callServer,
    runActionJob: platform.runActionJob,
    reports,
    analytics: platform.analytics ?? createAnalytics(build.analyticsUrl, platform.fetch),
    // What follows at once from the action in hand lies with it: such as the next call, where an answer ends one.
    saved: () => Promise.resolve().then(persistence.flush),
  }
  runner.setContext({ services })

  /** Reports a failure that left a part of the app unusable, and starts the page anew when that may help. */
  async function crash(error: unknown): Promise<void> {
    const report = reports.reportFault(error)
    if (build.mode !== 'production') return
    await Promise.race([report, new Promise(resolve => setTimeout(resolve, timings.longestCrashReport))])
    await persistence.flush()
    page.reloadAfterCrash()
  }

  /** Keeps a routine alive: after a failure it starts again, unless the page does. */
  function* supervise(routine: Routine) {
    while (true) {
      try {
        yield* startRoutine(routine)
        return
      } catch (error) {
        yield* call(crash, error)
      }
    }
  }
  const running = Object.values(routines).map(routine => runner.run(supervise, routine))
  const stopListening = store.subscribe(() => persistence.changed(store.getState()))
  const openDialogs = createOpenDialogs()
  let disconnectPhone = () => {}

  async function restore() {
    const report = (error: unknown) => void reports.reportError({ error })
    try {
      const { record, damage } = await persistence.read()
      store.dispatch(load(chooseSound(record, damage, report)))
    } catch (error) {
      report(error)
      store.dispatch(load({}))
    }
  }

  return {
    store,
    services,
    openDialogs,
    crash,
    async start() {
      await restore()
      persistence.open()
      persistence.changed(store.getState())
      disconnectPhone = connectPhone(phone, openDialogs, store.dispatch, persistence.flush)
    },
    /** The page is about to close: there may be no time to wait for anything. */
    leave: persistence.leave,
    /** Ends everything at once, as when the phone kills the app: nothing more is written or sent. */
    kill() {
      persistence.close()
      stopListening()
      disconnectPhone()
      for (const task of running) task.cancel()
    },
  }
}

const storingOf = (modules: typeof stateModules) =>
  Object.fromEntries(
    Object.entries(modules).map(([key, { toStored = (state: unknown) => state }]) => [key, toStored]),
  ) as { readonly [Key in keyof RootState]: Storing<RootState[Key]> }
