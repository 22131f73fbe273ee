import { useState } from 'react'
import styles from './CountdownDialog.module.css'
import { Dialog, type DialogProps } from './Dialog'

interface CountdownDialogProps extends DialogProps {
  /** What's left. The caller counts. */
  readonly seconds: number
}

const RADIUS = 46
const ROUND = 2 * Math.PI * RADIUS

const formatSeconds = (seconds: number): string =>
  seconds < 60 ? `${seconds}` : `${Math.floor(seconds / 60)}:${`${seconds % 60}`.padStart(2, '0')}`

export function CountdownDialog({ seconds, children, ...dialog }: CountdownDialogProps) {
  const [total] = useState(seconds)
  return (
    <Dialog {...dialog}>
      {children}
      <div className={styles.countdown} role="timer">
        <svg viewBox="0 0 100 100" aria-hidden>
          <circle className={styles.track} cx={50} cy={50} r={RADIUS} />
          <circle
            className={styles.left}
            cx={50}
            cy={50}
            r={RADIUS}
            strokeDasharray={ROUND}
            strokeDashoffset={ROUND * (1 - seconds / Math.max(total, 1))}
          />
        </svg>
        <span className={styles.seconds}>{formatSeconds(seconds)}</span>
      </div>
    </Dialog>
  )
}
