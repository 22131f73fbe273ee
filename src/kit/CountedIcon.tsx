import type { ReactNode } from 'react'
import styles from './CountedIcon.module.css'

interface CountedIconProps {
  readonly icon: ReactNode
  /** Nothing is shown for 0. */
  readonly count?: number
}

export const CountedIcon = ({ icon, count }: CountedIconProps) => (
  <span className={styles.icon}>
    {icon}
    {count ? <span className={styles.count}>{count > 99 ? '99+' : count}</span> : null}
  </span>
)
