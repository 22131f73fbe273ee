import IconRefresh from '@tabler/icons-react/icons/IconRefresh'
import { type ReactNode, useRef, useState } from 'react'
import { IconButton } from './IconButton'
import styles from './PullToRefresh.module.css'
import { findScroller } from './Scroller'
import { Spinner } from './Spinner'

interface PullToRefreshProps {
  readonly isRefreshing: boolean
  readonly onRefresh: () => void
  readonly children: ReactNode
}

/** How far the content gives way, in px, and from where on letting go refreshes. */
const LONGEST = 88
const ENOUGH = 64
/** How far the sign waits above the top. */
const HIDDEN = 56

export function PullToRefresh({ isRefreshing, onRefresh, children }: PullToRefreshProps) {
  /** Where the finger came down; nothing when the page isn't at its top. */
  const start = useRef<number>(undefined)
  const [pulled, setPulled] = useState(0)
  const release = () => {
    if (pulled >= ENOUGH && !isRefreshing) onRefresh()
    setPulled(0)
  }
  return (
    <div
      className={styles.area}
      onTouchStart={({ currentTarget, touches }) => {
        start.current = findScroller(currentTarget)?.scrollTop ? undefined : touches[0]?.clientY
      }}
      onTouchMove={({ touches }) => {
        const y = touches[0]?.clientY
        if (start.current === undefined || y === undefined) return
        setPulled(Math.min(LONGEST, Math.max(0, (y - start.current) / 2)))
      }}
      onTouchEnd={release}
      onTouchCancel={() => setPulled(0)}
    >
      <div
        className={styles.sign}
        data-ready={pulled >= ENOUGH}
        data-busy={isRefreshing}
        style={{ top: (isRefreshing ? ENOUGH : pulled) - HIDDEN, rotate: `${pulled * 3}deg` }}
      >
        {/* For a mouse, which can't pull. Screen readers say its name in the driver's language. */}
        {isRefreshing ? <Spinner /> : <IconButton icon={<IconRefresh />} label="🔄" onTap={onRefresh} />}
      </div>
      {children}
    </div>
  )
}
