import { useEffect } from 'react'

/** A slow second tap comes this long after what the first one has brought up. */
const SECOND_TAP_MS = 1000

const findMainButton = (target: EventTarget | null) =>
  target instanceof Element ? target.closest('[data-variant="main"], [data-variant="quiet"]') : null

/** Notes in the document whether the last tap went to a main button. */
export function useTapNote() {
  useEffect(() => {
    const note = ({ target }: Event) =>
      document.documentElement.toggleAttribute('data-main-tap', findMainButton(target) !== null)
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
