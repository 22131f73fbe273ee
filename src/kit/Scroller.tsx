import type { ReactNode } from 'react'
import styles from './Scroller.module.css'
import { noteChange } from './secondTap'

/** What scrolls in a page, dialog or panel. Lazy lists and pull to refresh look for it around them. */
export const Scroller = ({ children }: { readonly children: ReactNode }) => (
  <div ref={noteChange} className={styles.scroller} data-scroller>
    <div className={styles.content}>{children}</div>
  </div>
)

export const findScroller = (element: Element | null): HTMLElement | null =>
  element?.closest<HTMLElement>('[data-scroller]') ?? null
