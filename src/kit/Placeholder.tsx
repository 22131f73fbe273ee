import IconInbox from '@tabler/icons-react/icons/IconInbox'
import type { ReactNode } from 'react'
import styles from './Placeholder.module.css'
import { Spinner } from './Spinner'

interface PlaceholderProps {
  readonly icon?: ReactNode
  readonly title?: string
  readonly text: string
  readonly isLoading?: boolean
  readonly action?: ReactNode
}

/** In place of content that's missing, on its way, or broken. */
export const Placeholder = ({ icon = <IconInbox />, title, text, isLoading, action }: PlaceholderProps) => (
  <div className={styles.placeholder} role="status">
    <span className={styles.icon}>{isLoading ? <Spinner /> : icon}</span>
    {title && <h2 className={styles.title}>{title}</h2>}
    <p className={styles.text}>{text}</p>
    {action}
  </div>
)
