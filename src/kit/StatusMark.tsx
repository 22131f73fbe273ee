import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconX from '@tabler/icons-react/icons/IconX'
import styles from './StatusMark.module.css'
import type { Tone } from './tone'

const LOOKS = {
  open: { tone: 'neutral', icon: null, sign: '' },
  ok: { tone: 'positive', icon: <IconCheck />, sign: ' ✓' },
  edited: { tone: 'warning', icon: <IconPencil />, sign: ' ✎' },
  removed: { tone: 'error', icon: <IconX />, sign: ' ✗' },
} satisfies Record<string, { tone: Tone; icon: React.ReactNode; sign: string }>

interface StatusMarkProps {
  readonly status: keyof typeof LOOKS
  /** For screen readers: what's checked. They read the icon's sign after it. */
  readonly label: string
  /** Without it the mark only shows. */
  readonly onTap?: () => void
}

/** How the check of an item stands. */
export function StatusMark({ status, label, onTap }: StatusMarkProps) {
  const { tone, icon, sign } = LOOKS[status]
  const look = {
    className: styles.mark,
    'data-tone': tone,
    'data-status': status,
    'aria-label': `${label}${sign}`,
  }
  const circle = <span className={styles.circle}>{icon}</span>
  return onTap ? (
    <button type="button" {...look} aria-pressed={status !== 'open'} onClick={onTap}>
      {circle}
    </button>
  ) : (
    <span role="img" {...look}>
      {circle}
    </span>
  )
}
