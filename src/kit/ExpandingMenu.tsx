import IconChevronDown from '@tabler/icons-react/icons/IconChevronDown'
import IconDots from '@tabler/icons-react/icons/IconDots'
import type { ActionItem } from './ActionItem'
import { Button } from './Button'
import styles from './ExpandingMenu.module.css'

interface ExpandingMenuProps {
  readonly moreLabel: string
  readonly lessLabel: string
  readonly isOpen: boolean
  readonly onOpen: () => void
  readonly onClose: () => void
  readonly buttons: readonly ActionItem[]
}

/** On the panel itself: the next tab key finds the first button, and the enter key of a scanner taps none. */
function takeFocus(panel: HTMLElement | null) {
  const before = document.activeElement
  panel?.focus({ preventScroll: true })
  return () => {
    if (before instanceof HTMLElement) before.focus({ preventScroll: true })
  }
}

/** Stands in a page's bottom bar and opens upwards over the content. */
export const ExpandingMenu = ({
  moreLabel,
  lessLabel,
  isOpen,
  onOpen,
  onClose,
  buttons,
}: ExpandingMenuProps) => (
  <>
    {isOpen && (
      <>
        <button type="button" className={styles.outside} aria-hidden tabIndex={-1} onClick={onClose} />
        <div
          className={styles.panel}
          ref={takeFocus}
          role="toolbar"
          aria-label={moreLabel}
          tabIndex={-1}
          onKeyDown={event => event.key === 'Escape' && onClose()}
        >
          {buttons.map(({ key, ...button }) => (
            <Button key={key} variant="flat" {...button} />
          ))}
        </div>
      </>
    )}
    <Button
      variant="flat"
      icon={isOpen ? <IconChevronDown /> : <IconDots />}
      label={isOpen ? lessLabel : moreLabel}
      onTap={isOpen ? onClose : onOpen}
    />
  </>
)
