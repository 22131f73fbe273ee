import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconX from '@tabler/icons-react/icons/IconX'
import styles from './StatusMark.module.css'
import type { Tone } from './tone'

const LOOKS = {
  open: { tone: 'neutral', icon: null },
  ok: { tone: 'positive', icon: <IconCheck /> },
  edited: { tone: 'warning', icon: <IconPencil /> },
  removed: { tone: 'error', icon: <IconX /> },
} satisfies Record<string, { tone: Tone; icon: React.ReactNode }>

interface StatusMarkProps {
  readonly status: keyof typeof LOOKS
  /** For screen readers: what's checked. */
  readonly label: string
  /** Without it the mark only shows. */
  readonly onTap?: () => void
}

/** How the check of an item stands. */
export function StatusMark({ status, label, onTap }: StatusMarkProps) {
  const { tone, icon } = LOOKS[status]
  const look = { className: styles.mark, 'data-tone': tone, 'data-status': status, 'aria-label': label }
  const circle = <span className={styles.circle}>{icon}</span>
  return onTap ? (
    <button type="button" {...look} onClick={onTap}>
      {circle}
    </button>
  ) : (
    <span role="img" {...look}>
      {circle}
    </span>
  )
}
