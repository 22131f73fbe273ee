import { type Clock, timeText } from '../../platform/clock'
import { runWhenIdle } from '../../platform/idle'
import type { BuildInfo } from '../buildInfo'
import type { RootState } from '../modules'
import { cleanPlainCopy, type DumpOrigin, generateDumpName, stateForDump } from './dump'
import type { Recorder } from './recorder'

export interface ErrorReport {
  readonly error: unknown
  /** Anything else that helps to understand it. */
  readonly [extra: string]: unknown
}

export interface Reports {
  /** Sends an error with a dump of the state and the last actions. Resolves when it's out; never fails. */
  reportError(report: ErrorReport): Promise<void>
  /** What the app holds and did last, as text. It never holds a password. */
  getReadableExtraInfo(extras?: Readonly<Record<string, unknown>>): string
  uploadDump(name: string, body: string): Promise<void>
}

interface Settings {
  readonly build: BuildInfo
  readonly clock: Clock
  readonly fetch: typeof fetch
  readonly recorder: Recorder
  readonly getState: () => RootState
  readonly getTags: (state: RootState) => DumpOrigin & Readonly<Record<string, unknown>>
}

/** Faults of the web view that mean nothing for the driver. */
const HARMLESS = [/^ResizeObserver loop/, /^Failed to delete file:/, /^The play\(\) request was interrupted/]

export function createReports(settings: Settings): Reports {
  const { build, clock, recorder, getState, getTags } = settings
  const isSilent = build.QA

  const getReadableExtraInfo: Reports['getReadableExtraInfo'] = extras =>
    JSON.stringify({
      ...(cleanPlainCopy(extras ?? {}) as object),
      state: stateForDump(getState()),
      actions: stateForDump(recorder.actions()),
      driverVersion: build.version,
    })

  async function send(url: string, method: 'PUT' | 'POST', contentType: string, body: string) {
    try {
      await settings.fetch(url, { method, body, headers: { 'Content-Type': contentType } })
    } catch {
      // A report that can't be sent must not become the next error.
    }
  }

  async function uploadDump(name: string, body: string) {
    if (isSilent || !build.dumpUrl) return
    await send(`${build.dumpUrl}/${encodeURIComponent(name)}`, 'PUT', 'text/plain', body)
  }

  async function reportError({ error, ...extras }: ErrorReport) {
    if (build.mode === 'development') console.error(error)
    const message = error instanceof Error ? error.message : String(error)
    if (isSilent || HARMLESS.some(harmless => harmless.test(message))) return
    await new Promise<void>(resolve => runWhenIdle(resolve))
    const tags = getTags(getState())
    const dumpName = generateDumpName('ErrorDump', timeText(clock.now()), tags)
    await uploadDump(dumpName, getReadableExtraInfo(extras))
    const report = {
      message,
      stack: error instanceof Error ? error.stack : undefined,
      release: build.version,
      tags: {
        ...tags,
        module: build.module,
        git_commit: build.gitRevision,
        git_branch: build.gitBranch,
        build_number: build.buildNumber,
      },
      dumpUrl: `${build.dumpUrl}/${dumpName}`,
    }
    if (build.errorReportUrl)
      await send(build.errorReportUrl, 'POST', 'application/json', JSON.stringify(report))
  }

  return { reportError, getReadableExtraInfo, uploadDump }
}
