import IconAlertTriangle from '@tabler/icons-react/dist/esm/icons/IconAlertTriangle.mjs'
import IconCircleCheck from '@tabler/icons-react/dist/esm/icons/IconCircleCheck.mjs'
import IconCircleX from '@tabler/icons-react/dist/esm/icons/IconCircleX.mjs'
import IconInfoCircle from '@tabler/icons-react/dist/esm/icons/IconInfoCircle.mjs'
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
