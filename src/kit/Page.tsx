import IconArrowLeft from '@tabler/icons-react/icons/IconArrowLeft'
import IconLock from '@tabler/icons-react/icons/IconLock'
import IconMenu2 from '@tabler/icons-react/icons/IconMenu2'
import IconWifiOff from '@tabler/icons-react/icons/IconWifiOff'
import type { ReactNode } from 'react'
import { IconButton } from './IconButton'
import styles from './Page.module.css'
import { Progress } from './Progress'
import { Scroller } from './Scroller'

interface ToolbarButton {
  readonly label: string
  readonly onTap: () => void
}

interface PageProps {
  readonly id?: string
  readonly title: ReactNode
  readonly backButton?: ToolbarButton
  readonly menuButton?: ToolbarButton
  /** Shown while there's no session; the count is what waits to be sent. */
  readonly lock?: ToolbarButton & { readonly count: number }
  readonly isConnected: boolean
  /** Said at the bottom, where the tap was that it's for. */
  readonly isLoading?: boolean
  readonly loadingText?: string
  readonly bottomBarItemsLeft?: ReactNode
  readonly bottomBarItemsCenter?: ReactNode
  /** The last one is the page's main action and as wide as can be. */
  readonly bottomBarItemsRight?: ReactNode
  readonly children: ReactNode
}

export const Page = ({
  id,
  title,
  backButton,
  menuButton,
  lock,
  isConnected,
  isLoading = false,
  loadingText,
  bottomBarItemsLeft,
  bottomBarItemsCenter,
  bottomBarItemsRight,
  children,
}: PageProps) => (
  <main id={id} className={styles.page}>
    <header className={styles.toolbar} data-connected={isConnected}>
      {backButton && <IconButton icon={<IconArrowLeft />} {...backButton} />}
      <h1 className={styles.title}>{title}</h1>
      {!isConnected && <IconWifiOff aria-hidden />}
      {lock && <IconButton icon={<IconLock />} {...lock} />}
      {menuButton && <IconButton icon={<IconMenu2 />} {...menuButton} />}
    </header>
    <Scroller>{children}</Scroller>
    {isLoading && (
      <div className={styles.loading}>
        <Progress label={loadingText} />
      </div>
    )}
    {(bottomBarItemsLeft || bottomBarItemsCenter || bottomBarItemsRight) && (
      <footer className={styles.bar}>
        {bottomBarItemsLeft}
        {bottomBarItemsCenter}
        <div className={styles.right}>{bottomBarItemsRight}</div>
      </footer>
    )}
  </main>
)
