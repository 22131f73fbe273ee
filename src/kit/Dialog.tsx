import { Modal } from '@mantine/core'
import { type ReactNode, useEffect } from 'react'
import { Button, type ButtonProps } from './Button'
import styles from './Dialog.module.css'
import { useBackButton } from './openDialogs'
import { Scroller } from './Scroller'

export interface DialogProps {
  readonly id?: string
  readonly title: ReactNode
  readonly text?: ReactNode
  readonly positive?: ButtonProps
  readonly negative?: ButtonProps
  /** For a tap outside, the escape key and the phone's back button. Without it only the buttons lead out. */
  readonly onCancel?: () => void
  /** The phone's back button leaves it open all the same. */
  readonly ignoresBackButton?: boolean
  /** As high as can be, so that nothing moves when its content grows or shrinks. */
  readonly isTall?: boolean
  /** A field waits for the typing at once: the one with `data-autofocus`. */
  readonly isForTyping?: boolean
  readonly children?: ReactNode
}

/** What had the focus gets it back. */
function useFocusReturn() {
  useEffect(() => {
    const before = document.activeElement
    return () => {
      if (before instanceof HTMLElement) before.focus({ preventScroll: true })
    }
  }, [])
}

/** Is open as long as it's there: `isVisible && <Dialog … />`. On a phone it lies at the bottom, by the thumb. */
export function Dialog({
  id,
  title,
  text,
  positive,
  negative,
  onCancel,
  ignoresBackButton = false,
  isTall,
  isForTyping = false,
  children,
}: DialogProps) {
  useFocusReturn()
  useBackButton(() => !ignoresBackButton && onCancel?.())
  return (
    <Modal.Root
      id={id}
      opened
      onClose={() => onCancel?.()}
      closeOnClickOutside={Boolean(onCancel)}
      closeOnEscape={Boolean(onCancel)}
      transitionProps={{ duration: 0 }}
      classNames={styles}
    >
      <Modal.Overlay backgroundOpacity={0.55} />
      <Modal.Content data-tall={isTall || undefined}>
        {/* With the focus here no field opens the keyboard, and the enter key of a scanner answers nothing. */}
        <Modal.Title data-autofocus={!isForTyping || undefined} tabIndex={-1}>
          {title}
        </Modal.Title>
        <Scroller>
          <div className={styles.text}>
            {text && <p>{text}</p>}
            {children}
          </div>
        </Scroller>
        {(positive || negative) && (
          <footer className={styles.buttons}>
            {negative && <Button {...negative} />}
            {positive && <Button variant="main" {...positive} />}
          </footer>
        )}
      </Modal.Content>
    </Modal.Root>
  )
}
