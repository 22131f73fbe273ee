import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { type App, createApp } from './app/createApp'
import { createReports } from './app/reports/reports'
import { StartMessage } from './app/StartMessage'
import { createWork } from './app/threads/createWork'
import type { TextKey } from './i18n/messages'
import { buildInfo } from './platform/buildInfo'
import { systemClock } from './platform/clock'
import { createMemoryCredentials, createShellCredentials } from './platform/credentials'
import { runWhenIdle } from './platform/idle'
import { becomeOnlyTab } from './platform/onlyTab'
import { browserPage } from './platform/page'
import { choosePhone } from './platform/phone/choosePhone'
import type { Phone } from './platform/phone/phone'
import { isInShell } from './platform/phone/shell'
import type { SimulatedPhone } from './platform/phone/simulated/simulatedPhone'
import { registerServiceWorker } from './platform/serviceWorker'
import { createDatabaseStorage } from './platform/storage'
import type { RootState } from './store/state'

/** After this long the driver reads what the start waits for. After a reload that may be the old page. */
const OTHER_TAB_MS = 1000
const SLOW_START_MS = 10_000

/** Makes the app, with what it has stored. */
async function makeApp(phone: Phone | SimulatedPhone): Promise<App> {
  await phone.ready
  const page: object = globalThis
  const fetch = 'fetch' in phone ? phone.fetch : globalThis.fetch.bind(globalThis)
  const app = createApp({
    build: buildInfo,
    phone,
    storage: createDatabaseStorage('vl-fenrow', 'store'),
    credentials: isInShell(page) ? createShellCredentials(page) : createMemoryCredentials(),
    clock: systemClock,
    fetch,
    page: browserPage,
    ...createWork(fetch, phone),
  })
  // On a busy phone a page that is reloaded may be gone before a write that begins with `pagehide` is over.
  for (const event of ['beforeunload', 'pagehide']) addEventListener(event, () => app.leave())
  document.addEventListener('visibilitychange', () => document.hidden && app.services.saved())
  await app.start()
  if (import.meta.env.DEV) (await import('./app/developmentHooks')).addDevelopmentHooks(app.store)
  return app
}

/** Before there's an app, a report can say no more than what went wrong. */
const earlyReports = createReports({
  build: buildInfo,
  clock: systemClock,
  fetch: globalThis.fetch.bind(globalThis),
  recorder: { record: () => {}, actions: () => [] },
  getState: () => ({}) as RootState,
  getTags: () => ({}),
})

async function start() {
  let { reportFault } = earlyReports
  // Some of the browser's own come as a message alone.
  addEventListener('error', ({ error, message }) => reportFault(error ?? message))
  addEventListener('unhandledrejection', ({ reason }) => reportFault(reason))

  let phone: Phone | SimulatedPhone | undefined
  const element = document.getElementById('root')
  const root = element && createRoot(element, { onRecoverableError: error => reportFault(error) })
  const show = (screen: ReactNode) => {
    root?.render(screen)
    phone?.hideSplashScreen()
  }
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Lets the driver read what the start waits for, if it still does after a while. */
  const waitFor = <Value,>(text: TextKey, milliseconds: number, result: Promise<Value>) => {
    clearTimeout(timer)
    timer = setTimeout(() => show(<StartMessage text={text} />), milliseconds)
    return result.finally(() => clearTimeout(timer))
  }

  // It's on its way while the app finds what it has stored.
  const screen = import('./app/screen')
  screen.catch(() => {})
  try {
    await waitFor('start.otherTab', OTHER_TAB_MS, becomeOnlyTab())
    phone = await waitFor('start.slow', SLOW_START_MS, choosePhone(buildInfo))
    const app = await waitFor('start.slow', SLOW_START_MS, makeApp(phone))
    reportFault = app.services.reports.reportFault
    const { drawApp, loadFirstPages, loadOpenPage } = await waitFor('start.slow', SLOW_START_MS, screen)
    await loadOpenPage(app)
    show(drawApp(app))
    runWhenIdle(loadFirstPages)
  } catch (error) {
    // For whoever builds the app: nobody else may hear of it.
    console.error(error)
    reportFault(error)
    show(<StartMessage text="start.failed" onRetry={() => location.reload()} />)
  }

  if (phone && 'controls' in phone) {
    registerServiceWorker()
    if (!buildInfo.QA) return
    const { showControlPanel } = await import('./platform/phone/simulated/ControlPanel')
    showControlPanel(phone.controls)
  }
}

start()
