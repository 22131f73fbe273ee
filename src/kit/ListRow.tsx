import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconChevronDown from '@tabler/icons-react/icons/IconChevronDown'
import IconChevronRight from '@tabler/icons-react/icons/IconChevronRight'
import IconCircle from '@tabler/icons-react/icons/IconCircle'
import type { ReactNode } from 'react'
import { ActionBar } from './ActionBar'
import type { ActionItem } from './ActionItem'
import { CountedIcon } from './CountedIcon'
import styles from './ListRow.module.css'

export interface ListRowProps {
  readonly id?: string
  readonly title: ReactNode
  readonly subtitle?: ReactNode
  readonly details?: ReactNode
  readonly icon?: ReactNode
  /** On the icon, for what's new. */
  readonly count?: number
  /** In place of the icon, such as a `SizeView`. */
  readonly left?: ReactNode
  /** A figure, amount or badge. What can be tapped for itself is a `control`. */
  readonly right?: ReactNode
  readonly control?: ReactNode
  readonly onTap?: () => void
  /** For a row that's chosen by a tap. */
  readonly isSelected?: boolean
  /** For a row that opens and closes by a tap: its children are shown while it's open. */
  readonly isExpanded?: boolean
  /** For a row that leads to another page. */
  readonly hasChevron?: boolean
  readonly isDimmed?: boolean
  readonly actions?: readonly ActionItem[]
  readonly children?: ReactNode
}

export function ListRow({
  id,
  title,
  subtitle,
  details,
  icon,
  count,
  left,
  right,
  control,
  onTap,
  isSelected,
  isExpanded,
  hasChevron,
  isDimmed,
  actions,
  children,
}: ListRowProps) {
  const content = (
    <>
      {left}
      {icon && <CountedIcon icon={icon} count={count} />}
      <span className={styles.text}>
        <span className={styles.title}>{title}</span>
        {subtitle && <span className={styles.subtitle}>{subtitle}</span>}
        {details && <span className={styles.subtitle}>{details}</span>}
      </span>
      {right && <span className={styles.right}>{right}</span>}
      {isSelected && <IconCheck className={styles.check} aria-hidden />}
      {isSelected === false && <IconCircle className={styles.ring} aria-hidden />}
      {isExpanded !== undefined && <IconChevronDown className={styles.chevron} aria-hidden />}
      {hasChevron && <IconChevronRight className={styles.chevron} aria-hidden />}
    </>
  )
  return (
    <div id={id} className={styles.row} data-selected={isSelected} data-dimmed={isDimmed}>
      <div className={styles.line}>
        {onTap ? (
          <button
            type="button"
            className={styles.content}
            aria-pressed={isSelected}
            aria-expanded={isExpanded}
            onClick={onTap}
          >
            {content}
          </button>
        ) : (
          <div className={styles.content}>{content}</div>
        )}
        {control}
      </div>
      {actions?.length ? <ActionBar actions={actions} /> : null}
      {isExpanded !== false && children && <div className={styles.children}>{children}</div>}
    </div>
  )
}
