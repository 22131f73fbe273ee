import type { ReactNode } from 'react'
import styles from './Button.module.css'
import { fitWords } from './fitWords'
import { Spinner } from './Spinner'
import { passOverSecondTap } from './secondTap'
import { useDebouncedTap } from './useDebouncedTap'

export interface ButtonProps {
  readonly id?: string
  readonly label: string
  readonly icon?: ReactNode
  /** `main` is the one thing that a page or dialog is there for. `flat` stands in bars, its icon above a small label. */
  readonly variant?: 'main' | 'plain' | 'danger' | 'flat'
  /** In yellow: what comes next. That's the main button, unless told otherwise. */
  readonly isNext?: boolean
  /** Says that something is going on. Taps still count. */
  readonly isBusy?: boolean
  readonly isDisabled?: boolean
  /** Looks disabled, but takes taps: to say what's missing. */
  readonly isUnready?: boolean
  /** As wide as its place. */
  readonly isBlock?: boolean
  /** How long further taps are dropped after one that ran. */
  readonly debounceMs?: number
  readonly onTap: () => void
}

/** Whenever the button shows up, or says something else. */
function presentLabel(label: HTMLElement) {
  passOverSecondTap(label)
  return fitWords(label)
}

export const Button = ({
  id,
  label,
  icon,
  variant = 'plain',
  isNext = variant === 'main',
  isBusy = false,
  isDisabled = false,
  isUnready = false,
  isBlock = false,
  debounceMs = 0,
  onTap,
}: ButtonProps) => (
  <button
    type="button"
    id={id}
    className={styles.button}
    data-variant={variant}
    data-next={isNext || undefined}
    data-block={isBlock || undefined}
    aria-busy={isBusy}
    disabled={isDisabled}
    data-unready={isUnready || undefined}
    onClick={useDebouncedTap(onTap, debounceMs)}
  >
    {isBusy ? <Spinner /> : icon}
    <span key={label} ref={presentLabel} className={styles.label}>
      {label}
    </span>
  </button>
)
