import type { ReactNode } from 'react'
import styles from './Figure.module.css'
import type { Tone } from './tone'

interface FigureProps {
  readonly value: ReactNode
  readonly unit?: ReactNode
  readonly label: ReactNode
  readonly icon?: ReactNode
  readonly tone?: Tone
  /** For a figure that leads to what it counts. */
  readonly onTap?: () => void
}

export function Figure({ value, unit, label, icon, tone, onTap }: FigureProps) {
  const content = (
    <>
      {icon}
      <span className={styles.value}>
        {value}
        {unit && <span className={styles.unit}>{unit}</span>}
      </span>
      <span className={styles.label}>{label}</span>
    </>
  )
  return onTap ? (
    <button type="button" className={styles.figure} data-tone={tone} onClick={onTap}>
      {content}
    </button>
  ) : (
    <div className={styles.figure} data-tone={tone}>
      {content}
    </div>
  )
}

/** Side by side as far as they fit. */
export const Figures = ({ children }: { readonly children: ReactNode }) => (
  <div className={styles.figures}>{children}</div>
)
