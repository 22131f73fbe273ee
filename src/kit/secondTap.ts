import { useEffect } from 'react'

/** A slow second tap comes this long after what the first one has brought up. */
const SECOND_TAP_MS = 1000
/** … and no further away, in px. */
const SAME_PLACE = 30

const findMainButton = (target: EventTarget | null) =>
  target instanceof Element ? target.closest('[data-variant="main"]') : null

const findPage = ({ target }: Event) => (target instanceof Element ? target.closest('main') : null)

/** Whether a tap, but no key, hits what the next page has between its bars where the last tap was. */
const isSecondTap = (tap: MouseEvent, last: MouseEvent) =>
  tap.detail > 0 &&
  tap.timeStamp - last.timeStamp < SECOND_TAP_MS &&
  Math.hypot(tap.clientX - last.clientX, tap.clientY - last.clientY) < SAME_PLACE &&
  findPage(tap) !== findPage(last) &&
  (tap.target as Element).closest('main [data-scroller]') !== null

/** Drops a second tap on the next page, and notes in the document whether the last tap went to a main button. */
export function useTapNote() {
  useEffect(() => {
    let last: MouseEvent | undefined
    const note = (tap: MouseEvent) => {
      if (last && isSecondTap(tap, last)) {
        tap.stopPropagation()
        // A checkbox would change all the same.
        tap.preventDefault()
      }
      last = tap
      document.documentElement.toggleAttribute('data-main-tap', findMainButton(tap.target) !== null)
    }
    addEventListener('click', note, true)
    return () => removeEventListener('click', note, true)
  }, [])
}

/**
 * As a `ref` on a button's label. Main buttons lie at the same place, on pages and in dialogs: one that shows up, or
 * changes, after a tap on another takes no taps for a moment. Whoever comes from elsewhere needn't wait.
 */
export function passOverSecondTap(label: HTMLElement) {
  if (!document.documentElement.hasAttribute('data-main-tap')) return
  findMainButton(label)?.animate({ pointerEvents: ['none', 'none'] }, SECOND_TAP_MS)
}
