import styles from './Progress.module.css'

interface ProgressProps {
  /** What the driver waits for. */
  readonly label?: string
  /** In whole percent. Without it the bar only says that something is going on. */
  readonly percent?: number
}

export const Progress = ({ label, percent }: ProgressProps) => (
  <div className={styles.progress}>
    <div
      className={styles.track}
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent}
    >
      <div
        className={styles.bar}
        data-endless={percent === undefined || undefined}
        style={percent === undefined ? undefined : { width: `${percent}%` }}
      />
    </div>
    {label && <p className={styles.label}>{label}</p>}
  </div>
)
