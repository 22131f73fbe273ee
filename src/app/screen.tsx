/*
 * Builds the app's React tree from the store and services of a created App, and loads the code of
 * the page on which the navigation stands, so that it can be drawn without a wait.
 */
import { StrictMode } from 'react'
import { Provider } from 'react-redux'
import { AppContext } from '../calls/AppContext'
import { ConnectedIntlProvider } from '../i18n/ConnectedIntlProvider'
import { KitProvider } from '../kit/KitProvider'
import { OpenDialogsContext } from '../kit/openDialogs'
import { getCurrentNavigation } from '../ui/selectors'
import type { App } from './createApp'
import { loadPage } from './pageRegistry'
import { Root } from './Root'

export { loadFirstPages } from './pageRegistry'

/** One that can't be loaded now says so itself. */
export const loadOpenPage = ({ store }: App) =>
  loadPage(getCurrentNavigation(store.getState()).component).catch(() => {})

/**
 * In development StrictMode renders components twice and runs their effects again, so everything
 * below Root has to bear that.
 */
export const drawApp = ({ store, services, openDialogs }: App) => (
  <StrictMode>
    <AppContext value={services}>
      <Provider store={store}>
        <ConnectedIntlProvider>
          <KitProvider>
            <OpenDialogsContext value={openDialogs}>
              <Root />
            </OpenDialogsContext>
          </KitProvider>
        </ConnectedIntlProvider>
      </Provider>
    </AppContext>
  </StrictMode>
)
