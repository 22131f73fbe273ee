import { Drawer } from '@mantine/core'
import { type PointerEvent, type ReactNode, useRef } from 'react'
import { Scroller } from './Scroller'
import styles from './SidePanel.module.css'
import { followSwipe } from './swipeToClose'

interface SidePanelProps {
  /** Names the panel for screen readers. */
  readonly label: string
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly children: ReactNode
}

/** Comes in from the right over the page. A swipe to the right closes it; none opens it. */
export function SidePanel({ label, isOpen, onClose, children }: SidePanelProps) {
  const swipe = useRef<ReturnType<typeof followSwipe>>(undefined)
  const end = ({ currentTarget }: PointerEvent<HTMLElement>) => {
    if (swipe.current?.closes()) onClose()
    else currentTarget.style.translate = ''
    swipe.current = undefined
  }
  return (
    <Drawer.Root opened={isOpen} onClose={onClose} position="right" classNames={styles}>
      <Drawer.Overlay backgroundOpacity={0.45} />
      <Drawer.Content
        aria-label={label}
        onPointerDown={event => {
          swipe.current = followSwipe(event)
        }}
        onPointerMove={event => {
          const distance = swipe.current?.move(event)
          if (distance !== undefined) event.currentTarget.style.translate = `${distance}px`
        }}
        onPointerUp={end}
        onPointerCancel={end}
      >
        <Scroller>{children}</Scroller>
      </Drawer.Content>
    </Drawer.Root>
  )
}
