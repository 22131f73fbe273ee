import type { ReactNode } from 'react'
import styles from './Button.module.css'
import { fitWords } from './fitWords'
import { Spinner } from './Spinner'
import { ACTION_BUTTON_DEBOUNCE_MS, noteChange, useDebouncedTap } from './secondTap'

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
  /** What a tap does as long as it's disabled: it says what is missing, or leads there. */
  readonly explain?: () => void
  /** As wide as its place. */
  readonly isBlock?: boolean
  /** How long further taps are dropped after one that ran. */
  readonly debounceMs?: number
  readonly onTap: () => void
}

/** Main buttons lie at the same place: a second tap on one isn't for the next, which shows up with its label. */
function presentMainLabel(label: HTMLElement) {
  noteChange()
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
  explain,
  isBlock = false,
  debounceMs = ACTION_BUTTON_DEBOUNCE_MS,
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
    disabled={isDisabled && !explain}
    data-disabled={isDisabled || undefined}
    onClick={useDebouncedTap((isDisabled && explain) || onTap, debounceMs, label)}
  >
    {isBusy ? <Spinner /> : icon}
    <span key={label} ref={variant === 'main' ? presentMainLabel : fitWords} className={styles.label}>
      {label}
    </span>
  </button>
)
