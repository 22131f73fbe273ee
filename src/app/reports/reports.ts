/*
 * Describes errors and sends them off: first a dump with the cleaned state and the last recorded
 * actions, then a shorter report that points to that dump. Both kinds of error go through report,
 * which keeps failures to itself, and on to sendReport. Faults are sent once for each route and
 * message, remembered in sentFaults as long as the created object lives. QA builds send nothing.
 */
import type { ErrorReport, Reports } from '../../calls/reports'
import type { BuildInfo } from '../../platform/buildInfo'
import { type Clock, timeText } from '../../platform/clock'
import { runWhenIdle } from '../../platform/idle'
import type { RootState } from '../../store/state'
import { cleanPlainCopy, type DumpOrigin, generateDumpName, stateForDump } from './dump'
import type { Recorder } from './recorder'

interface Tags extends Omit<DumpOrigin, 'server'> {
  readonly serverUrl?: string
  readonly [name: string]: unknown
}

interface Settings {
  readonly build: BuildInfo
  readonly clock: Clock
  readonly fetch: typeof fetch
  readonly recorder: Recorder
  readonly getState: () => RootState
  readonly getTags: (state: RootState) => Tags
}

/** Faults of the web view that mean nothing for the driver. */
const HARMLESS = [/^ResizeObserver loop/, /^Failed to delete file:/, /^The play\(\) request was interrupted/]

export function createReports(settings: Settings): Reports {
  const { build, clock, recorder, getState, getTags } = settings
  const isSilent = build.QA
  /** Messages, each with the route on which it came. */
  const sentFaults = new Set<string>()

  const getReadableExtraInfo: Reports['getReadableExtraInfo'] = extras =>
    JSON.stringify({
      ...(cleanPlainCopy(extras ?? {}) as object),
      state: stateForDump(getState()),
      actions: stateForDump(recorder.actions()),
      driverVersion: build.version,
    })

  async function send(url: string, method: 'PUT' | 'POST', contentType: string, body: string) {
    try {
      // fetch rejects when the network fails, not on an error status, so an answer such as 500
      // passes unnoticed here too.
      await settings.fetch(url, { method, body, headers: { 'Content-Type': contentType } })
    } catch {
      // A report that can't be sent must not become the next error.
    }
  }

  // The name may contain the server's address. Encoded, its slashes become %2F and the name stays
  // a single segment of the path.
  const addressOf = (dumpName: string) => `${build.dumpUrl}/${encodeURIComponent(dumpName)}`

  async function uploadDump(name: string, body: string) {
    if (isSilent || !build.dumpUrl) return
    await send(addressOf(name), 'PUT', 'text/plain', body)
  }

  async function sendReport({ error, ...extras }: ErrorReport, isFault: boolean) {
    const message = messageOf(error)
    if (isSilent || HARMLESS.some(harmless => harmless.test(message))) return
    // The state is read only after this wait, so the dump may show it slightly later than the
    // error.
    await new Promise<void>(resolve => runWhenIdle(resolve))
    const state = getState()
    const tags = getTags(state)
    const fault = `${tags.routeId} ${message}`
    // On route 12 a fault "x is null" gives "12 x is null" and is sent once; on route 13 it's sent
    // again. Errors from reportError skip this check, yet they're remembered below and silence a
    // later fault with the same text. Nothing is awaited between check and add, so two equal
    // faults can't both get through.
    if (isFault && sentFaults.has(fault)) return
    sentFaults.add(fault)
    const dumpName = generateDumpName('ErrorDump', timeText(clock.now()), { ...tags, server: tags.serverUrl })
    // A failed upload doesn't throw, so the report still goes out after it.
    await uploadDump(dumpName, getReadableExtraInfo(extras))
    const report = {
      message,
      stack: error instanceof Error ? error.stack : undefined,
      release: build.version,
      tags: {
        ...tags,
        isQA: build.QA,
        module: build.module,
        git_commit: build.gitRevision,
        git_branch: build.gitBranch,
        build_number: build.buildNumber,
      },
      extra: {
        ...(cleanPlainCopy(extras) as object),
        dumpUrl: addressOf(dumpName),
        driverVersion: build.version,
        device: state.plugins?.device,
      },
    }
    if (build.errorReportUrl)
      await send(build.errorReportUrl, 'POST', 'application/json', JSON.stringify(report))
  }

  async function report(whatHappened: ErrorReport, isFault: boolean) {
    if (build.mode === 'development') console.error(whatHappened.error)
    try {
      await sendReport(whatHappened, isFault)
    } catch {
      // The state that caused the error may keep it from being described.
    }
  }

  return {
    reportError: whatHappened => report(whatHappened, false),
    reportFault: error => report({ error }, true),
    getReadableExtraInfo,
    uploadDump,
    dumpMessage: () =>
      uploadDump(generateDumpName('IntegrationDump', timeText(clock.now())), getReadableExtraInfo()),
  }
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))
