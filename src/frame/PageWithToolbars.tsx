/*
 * Joins what a page passes in with what the store knows, and hands both to the `Page` of the kit.
 * The store decides on the back button, the menu button, the lock over the page and the loading
 * text. The page gives its title, its content and the items of its bottom bar, and may replace the
 * way back. Which buttons appear depends on the page on top of the stack, while the id comes from
 * the page entry around this component.
 */
import { type ReactNode, useContext } from 'react'
import { useIntl } from 'react-intl'
import { getLoadingTextResource } from '../calls/connectivity/selectors'
import { queueSize } from '../calls/queue/selectors'
import { getMessages } from '../i18n/selectors'
import { Page } from '../kit/Page'
import { hasValidSession } from '../session/security/selectors'
import { bind } from '../store/bind'
import type { RootState } from '../store/state'
import { announcePopNavigation, openSideMenu, pushNavigation } from '../ui/actions'
import { NO_BOTTOMENU_PAGES, NO_SIDEMENU_PAGES } from '../ui/pages'
import { getCurrentNavigation, isBackButtonEnabled, isBottomMenuOpen } from '../ui/selectors'
import { BottomMenuPlace } from './BottomMenuPlace'
import { ErrorBoundary } from './ErrorBoundary'
import { usePageEntry } from './PageEntry'
import { shouldShowLoadingTextOnPage, shouldShowTopbarGreen } from './selectors'

interface PageWithToolbarsProps {
  readonly title?: ReactNode
  readonly bottomBarItemsLeft?: ReactNode
  readonly bottomBarItemsCenter?: ReactNode
  /** The last one is the page's main action. */
  readonly bottomBarItemsRight?: ReactNode
  /** In place of the usual way back. */
  readonly announceNavigationAction?: () => void
  /** For pages that a driver without a session needs. */
  readonly isPasswordPage?: boolean
  readonly children: ReactNode
}

/**
 * Two steps: the state names a text, then the messages of the current language give its words.
 * With no name there is no loading text.
 */
const getLoadingText = (state: RootState) => {
  const key = getLoadingTextResource(state)
  return key && getMessages(state)[key]
}

/** The frame that every page draws itself in. It's seen only while its page is on top. */
export const PageWithToolbars = bind(
  {
    hasValidSession,
    shouldShowTopbarGreen,
    // Only the name, so that a change elsewhere in the navigation entry doesn't count as a new
    // value.
    topPage: (state: RootState) => getCurrentNavigation(state).component,
    isBottomMenuOpen,
    backButton: isBackButtonEnabled,
    queueSize,
    shouldShowLoadingTextOnPage,
    loadingText: getLoadingText,
  },
  {
    // Wrapped to fix the target page: the tap has nothing to say about where it leads.
    logIn: () => pushNavigation('LoginPage'),
    openSideMenuAction: openSideMenu,
    announcePopNavigationAction: announcePopNavigation,
  },
)<PageWithToolbarsProps>(props => {
  const { formatMessage } = useIntl()
  // The default replaces only an undefined title. The loading page passes an empty one and keeps
  // it.
  const { title = 'VL Driver', topPage, isBottomMenuOpen } = props
  // Drawn below inside an `ErrorBoundary` without a fallback: a menu that fails leaves a gap in
  // the bar, and the page stays usable.
  const bottomMenu = useContext(BottomMenuPlace)
  // Decides about the lock as well as the menu button. A page in `NO_SIDEMENU_PAGES` isn't locked
  // when the session is gone, even without `isPasswordPage`.
  const hasSideMenu = !NO_SIDEMENU_PAGES.includes(topPage)

  // An open bottom menu takes the whole bar: the items in the centre and on the right go, those on
  // the left stay. `SurveyPage` gets no back button whatever the store says, so an
  // `announceNavigationAction` has no effect there.
  return (
    <Page
      id={usePageEntry()?.component}
      title={title}
      isConnected={props.shouldShowTopbarGreen}
      backButton={
        props.backButton && topPage !== 'SurveyPage'
          ? {
              label: formatMessage({ id: 'driver.previous' }),
              onTap: props.announceNavigationAction ?? props.announcePopNavigationAction,
            }
          : undefined
      }
      menuButton={
        hasSideMenu
          ? { label: formatMessage({ id: 'sidemenu.title' }), onTap: props.openSideMenuAction }
          : undefined
      }
      lock={
        hasSideMenu && !props.hasValidSession && !props.isPasswordPage
          ? {
              label: formatMessage({ id: 'loader.session.expired' }),
              count: props.queueSize,
              onTap: props.logIn,
            }
          : undefined
      }
      isLoading={props.shouldShowLoadingTextOnPage}
      loadingText={props.loadingText}
      bottomBarItemsLeft={
        <>
          {props.bottomBarItemsLeft}
          {!NO_BOTTOMENU_PAGES.includes(topPage) && <ErrorBoundary>{bottomMenu}</ErrorBoundary>}
        </>
      }
      bottomBarItemsCenter={!isBottomMenuOpen && props.bottomBarItemsCenter}
      bottomBarItemsRight={!isBottomMenuOpen && props.bottomBarItemsRight}
    >
      {props.children}
    </Page>
  )
})
