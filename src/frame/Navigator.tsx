import { Activity, type ComponentType, useEffect, useRef, useState } from 'react'
import { RawIntlProvider, useIntl } from 'react-intl'
import { bind } from '../store/bind'
import { finishNav, startNav } from '../ui/actions'
import type { NavigationEntry } from '../ui/navigation'
import type { PageName } from '../ui/pages'
import { getNavigationStack } from '../ui/selectors'
import { BrokenPage } from './BrokenPage'
import { ErrorBoundary } from './ErrorBoundary'
import styles from './Navigator.module.css'
import { PageEntry } from './PageEntry'

interface NavigatorProps {
  readonly pages: Readonly<Record<PageName, ComponentType>>
}

/** How long a page takes to come in; the style sheet says the same. */
const TRANSITION_MS = 160
const getTransitionMs = () => (matchMedia('(prefers-reduced-motion: reduce)').matches ? 0 : TRANSITION_MS)

/** Shows the page on top. Those below it stay as they were left, and do no work. */
export const Navigator = bind(
  { stack: getNavigationStack },
  { startNav, finishNav },
)<NavigatorProps>(({ pages, stack, startNav, finishNav }) => {
  const intl = useIntl()
  const layers = useRef<HTMLDivElement>(null)
  const top = stack.at(-1)
  const [shown, setShown] = useState({ stack, isBack: false })
  if (shown.stack !== stack) {
    setShown({ stack, isBack: shown.stack.some(({ key }) => key === top?.key) })
  }

  const hasOpened = useRef(false)
  useEffect(() => {
    moveFocusInto(stack.at(-1), layers.current)
    // At the start nothing moves, and the first tap counts.
    if (hasOpened.current) startNav()
    hasOpened.current = true
    const timer = setTimeout(finishNav, getTransitionMs())
    return () => clearTimeout(timer)
  }, [stack, startNav, finishNav])

  return (
    <div ref={layers} className={styles.layers} data-back={shown.isBack}>
      {stack.map(entry => {
        const Page = pages[entry.component]
        return (
          <Activity key={entry.key} mode={entry === top ? 'visible' : 'hidden'}>
            <div className={styles.layer} data-page={entry.key} tabIndex={-1}>
              <PageEntry value={entry}>
                {/* What changes above them doesn't reach all of a hidden page. */}
                <RawIntlProvider value={intl}>
                  <ErrorBoundary renderFallback={retry => <BrokenPage onRetry={retry} />}>
                    <Page />
                  </ErrorBoundary>
                </RawIntlProvider>
              </PageEntry>
            </div>
          </Activity>
        )
      })}
    </div>
  )
})

/** Unless the page or a dialog has taken the focus already. */
function moveFocusInto(entry: NavigationEntry | undefined, layers: HTMLElement | null) {
  const page = layers?.querySelector<HTMLElement>(`[data-page="${entry?.key}"]`)
  const focused = document.activeElement
  const isFree = focused === document.body || layers?.contains(focused)
  if (isFree && !page?.contains(focused)) page?.focus({ preventScroll: true })
}
