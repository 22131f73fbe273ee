import type { ReactNode } from 'react'
import styles from './RowFields.module.css'

/** What's typed or chosen for a row: stands inside its `ListRow`. */
export const RowFields = ({ children }: { readonly children: ReactNode }) => (
  <div className={styles.fields}>{children}</div>
)
