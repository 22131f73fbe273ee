import IconAlertTriangle from '@tabler/icons-react/icons/IconAlertTriangle'
import IconCircleCheck from '@tabler/icons-react/icons/IconCircleCheck'
import IconCircleX from '@tabler/icons-react/icons/IconCircleX'
import IconInfoCircle from '@tabler/icons-react/icons/IconInfoCircle'
import type { ReactNode } from 'react'
import styles from './Notice.module.css'

const ICONS = {
  error: <IconCircleX />,
  alert: <IconAlertTriangle />,
  warning: <IconAlertTriangle />,
  positive: <IconCircleCheck />,
}

interface NoticeProps {
  /** Without one it's plain news. */
  readonly type?: keyof typeof ICONS
  /** In place of the type's own. */
  readonly icon?: ReactNode
  /** The first says what happened, the others add to it. */
  readonly lines: readonly string[]
}

export const Notice = ({ type, icon, lines: [message, ...details] }: NoticeProps) => (
  <div className={styles.notice} data-type={type} role={type === 'error' ? 'alert' : 'status'}>
    {icon ?? (type ? ICONS[type] : <IconInfoCircle />)}
    <div className={styles.text}>
      <p className={styles.message}>{message}</p>
      {details.map(detail => (
        <p key={detail}>{detail}</p>
      ))}
    </div>
  </div>
)
