import type { ReactNode } from 'react'
import styles from './SizeView.module.css'

export interface Size {
  /** The unit's short name or picture. */
  readonly unit: ReactNode
  /** As shown, without the unit. */
  readonly planned?: string
  /** What was really delivered or counted. Where it differs from what's planned, both are shown. */
  readonly actual?: string
}

interface SizeViewProps {
  /** One for each slot in use. */
  readonly sizes: readonly Size[]
  /** One above the other in large figures, as the head of a row. */
  readonly isLarge?: boolean
}

export const SizeView = ({ sizes, isLarge }: SizeViewProps) => (
  <span className={styles.sizes} data-large={isLarge}>
    {sizes.map(({ unit, planned, actual = planned }, slot) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a slot is its place
      <span key={slot} className={styles.size} data-differs={planned !== undefined && actual !== planned}>
        <span className={styles.actual}>{actual}</span>
        {planned !== undefined && actual !== planned && <span className={styles.planned}>/{planned}</span>}
        <span className={styles.unit}>{unit}</span>
      </span>
    ))}
  </span>
)
