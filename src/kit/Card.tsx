import IconChevronRight from '@tabler/icons-react/icons/IconChevronRight'
import IconX from '@tabler/icons-react/icons/IconX'
import type { ReactNode } from 'react'
import styles from './Card.module.css'
import { IconButton } from './IconButton'

interface CardProps {
  readonly id?: string
  readonly title?: ReactNode
  /** Beside the title, such as a date or "1 of 4". */
  readonly aside?: ReactNode
  /** A picture over the whole width. */
  readonly banner?: ReactNode
  /** For a card whose head leads to another page. */
  readonly onTap?: () => void
  readonly exit?: { readonly label: string; readonly onTap: () => void }
  readonly isDimmed?: boolean
  /** Without space at the sides, for rows that bring their own. */
  readonly isFlush?: boolean
  readonly children?: ReactNode
}

export function Card({ id, title, aside, banner, onTap, exit, isDimmed, isFlush, children }: CardProps) {
  const head = (
    <>
      <span className={styles.title}>{title}</span>
      {aside && <span className={styles.aside}>{aside}</span>}
      {onTap && <IconChevronRight aria-hidden />}
    </>
  )
  return (
    <section id={id} className={styles.card} data-dimmed={isDimmed}>
      {banner}
      {(title || aside || exit) && (
        <header className={styles.header}>
          <h2 className={styles.heading}>
            {onTap ? (
              <button type="button" className={styles.head} onClick={onTap}>
                {head}
              </button>
            ) : (
              <span className={styles.head}>{head}</span>
            )}
          </h2>
          {exit && <IconButton icon={<IconX />} {...exit} />}
        </header>
      )}
      {children && <div className={isFlush ? undefined : styles.body}>{children}</div>}
    </section>
  )
}

/** Cards below each other on a page. */
export const Cards = ({ children }: { readonly children: ReactNode }) => (
  <div className={styles.cards}>{children}</div>
)
