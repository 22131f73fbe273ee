import type { ReactNode } from 'react'
import styles from './DataRow.module.css'
import type { Tone } from './tone'

interface DataRowProps {
  readonly icon?: ReactNode
  readonly label: ReactNode
  readonly value: ReactNode
  /** Colours the value. */
  readonly tone?: Tone
  /** For sums. */
  readonly isStrong?: boolean
}

/** A line of a card: what it is on the left, how much or when on the right. */
export const DataRow = ({ icon, label, value, tone, isStrong }: DataRowProps) => (
  <div className={styles.row} data-tone={tone} data-strong={isStrong || undefined}>
    {icon}
    <span className={styles.label}>{label}</span>
    <span className={styles.value}>{value}</span>
  </div>
)
