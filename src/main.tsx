import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'
import { createApp } from './app/createApp'
import { loadFirstPages, loadPage } from './app/pageRegistry'
import { Root } from './app/Root'
import { createWork } from './app/threads/createWork'
import { AppContext } from './calls/AppContext'
import { ConnectedIntlProvider } from './i18n/ConnectedIntlProvider'
import { KitProvider } from './kit/KitProvider'
import { OpenDialogsContext } from './kit/openDialogs'
import { buildInfo } from './platform/buildInfo'
import { systemClock } from './platform/clock'
import { createMemoryCredentials, createShellCredentials } from './platform/credentials'
import { runWhenIdle } from './platform/idle'
import { browserPage } from './platform/page'
import { choosePhone } from './platform/phone/choosePhone'
import { isInShell } from './platform/phone/shell'
import { registerServiceWorker } from './platform/serviceWorker'
import { createDatabaseStorage } from './platform/storage'
import { getCurrentNavigation } from './ui/selectors'

async function start() {
  const page: object = globalThis
  const phone = await choosePhone(buildInfo.version)
  await phone.ready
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
  const { reportFault } = app.services.reports
  // Some of the browser's own come as a message alone.
  addEventListener('error', ({ error, message }) => reportFault(error ?? message))
  addEventListener('pagehide', () => app.services.saved())
  document.addEventListener('visibilitychange', () => document.hidden && app.services.saved())
  await app.start()
  if (import.meta.env.DEV) (await import('./app/developmentHooks')).addDevelopmentHooks(app.store)

  // One that can't be loaded now says so itself.
  await loadPage(getCurrentNavigation(app.store.getState()).component).catch(() => {})
  const root = document.getElementById('root')
  if (root) {
    createRoot(root, { onRecoverableError: reportFault }).render(
      <StrictMode>
        <AppContext value={app.services}>
          <Provider store={app.store}>
            <ConnectedIntlProvider>
              <KitProvider>
                <OpenDialogsContext value={app.openDialogs}>
                  <Root />
                </OpenDialogsContext>
              </KitProvider>
            </ConnectedIntlProvider>
          </Provider>
        </AppContext>
      </StrictMode>,
    )
  }
  phone.hideSplashScreen()
  runWhenIdle(loadFirstPages)

  if ('controls' in phone) {
    registerServiceWorker()
    const { showControlPanel } = await import('./platform/phone/simulated/ControlPanel')
    showControlPanel(phone.controls)
  }
}

start()
