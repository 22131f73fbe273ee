import type { ReactNode } from 'react'
import styles from './ListHeader.module.css'

interface ListHeaderProps {
  readonly title?: ReactNode
  /** Heads of the columns. The second one takes the space. */
  readonly columns?: readonly string[]
}

export const ListHeader = ({ title, columns }: ListHeaderProps) => (
  <header className={styles.header}>
    {title && <h2 className={styles.title}>{title}</h2>}
    {columns && (
      <div className={styles.columns}>
        {columns.map(column => (
          <span key={column}>{column}</span>
        ))}
      </div>
    )}
  </header>
)
