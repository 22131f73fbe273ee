import type { ReactNode, Ref } from 'react'
import { ActionBar } from './ActionBar'
import type { ActionItem } from './ActionItem'
import { Badge } from './Badge'
import styles from './StopCard.module.css'
import type { Tone } from './tone'

export interface StopCardProps {
  readonly id?: string
  /** The stop's place in the list. */
  readonly number?: number
  /** Beside the number, or in its place: what's special about the stop, or whether it's selected. */
  readonly mark?: ReactNode
  readonly time?: string
  readonly name: string
  readonly address?: string
  readonly details?: ReactNode
  /** A `SizeView`. */
  readonly sizes?: ReactNode
  /** Colours the number too. */
  readonly status?: { readonly tone: Tone; readonly text?: string }
  readonly isSelected?: boolean
  readonly isDimmed?: boolean
  readonly onTap?: () => void
  /** For a tap on the number. */
  readonly select?: { readonly label: string; readonly onTap: () => void }
  /** Makes a handle of the number, to drag the card by. */
  readonly handleRef?: Ref<HTMLDivElement>
  /** Beside the stop, to be tapped for itself. */
  readonly control?: ReactNode
  readonly actions?: readonly ActionItem[]
  /** Between the stop and its actions. */
  readonly children?: ReactNode
}

export function StopCard({
  id,
  number,
  mark,
  time,
  name,
  address,
  details,
  sizes,
  status,
  isSelected,
  isDimmed,
  onTap,
  select,
  handleRef,
  control,
  actions,
  children,
}: StopCardProps) {
  const left = (
    <>
      <span className={styles.place}>
        {number !== undefined && <span className={styles.number}>{number}</span>}
        {mark}
      </span>
      {/* Time and "p. m." are too wide for the place: there's one break, between the two. */}
      {time && <span className={styles.time}>{time.replace(/\s/g, '\u00a0').replace('\u00a0', ' ')}</span>}
    </>
  )
  const center = (
    <>
      <span className={styles.name}>{name}</span>
      {address && <span className={styles.address}>{address}</span>}
      {details && <span className={styles.address}>{details}</span>}
      {(sizes || status?.text) && (
        <span className={styles.facts}>
          {sizes}
          {status?.text && <Badge tone={status.tone}>{status.text}</Badge>}
        </span>
      )}
    </>
  )
  return (
    <article
      id={id}
      className={styles.card}
      data-tone={status?.tone}
      data-selected={isSelected}
      data-dimmed={isDimmed}
    >
      <div className={styles.stop}>
        {select ? (
          <button
            type="button"
            className={styles.left}
            aria-label={select.label}
            aria-pressed={isSelected ?? false}
            onClick={select.onTap}
          >
            {left}
          </button>
        ) : (
          <div ref={handleRef} className={styles.left} data-handle={handleRef && true}>
            {left}
          </div>
        )}
        {onTap ? (
          <button type="button" className={styles.center} onClick={onTap}>
            {center}
          </button>
        ) : (
          <div className={styles.center}>{center}</div>
        )}
        {control}
      </div>
      {children}
      {actions?.length ? <ActionBar actions={actions} /> : null}
    </article>
  )
}
