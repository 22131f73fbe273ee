import type { ReactNode } from 'react'
import { CountedIcon } from './CountedIcon'
import styles from './IconButton.module.css'

export interface IconButtonProps {
  readonly icon: ReactNode
  /** Names the button for screen readers. */
  readonly label: string
  /** For all others too, below the icon: where that alone doesn't say what lies behind it. */
  readonly isNamed?: boolean
  readonly count?: number
  /** For one that stays on until it's tapped again. */
  readonly isOn?: boolean
  readonly isDisabled?: boolean
  readonly onTap: () => void
}

export const IconButton = ({ icon, label, isNamed, count, isOn, isDisabled, onTap }: IconButtonProps) => (
  <button
    type="button"
    className={styles.button}
    aria-label={label}
    aria-pressed={isOn}
    disabled={isDisabled}
    onClick={onTap}
  >
    <CountedIcon icon={icon} count={count} />
    {isNamed && label}
  </button>
)
