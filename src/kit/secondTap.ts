import { useEffect, useRef } from 'react'
import { unlessTest } from '../util/timings'

// What keeps a second tap from doing the same again, or something else that has come up under the finger.

/** After a tap a button hears no other for this time, in ms. */
export const ACTION_BUTTON_DEBOUNCE_MS = unlessTest(1000, 0)
/** For buttons whose action takes long. */
export const ACTION_BUTTON_LONG_DEBOUNCE_MS = unlessTest(4000, 0)
/** A slow second tap comes this long after what the first one has brought up, … */
const SECOND_TAP_MS = 1000
/** … and no further away, in px: the size of what can be tapped. */
const SAME_PLACE = 48

/** The first tap runs at once; those that follow within `ms` are dropped, unless the button says something else by then. */
export function useDebouncedTap(onTap: () => void, ms: number, label: string): () => void {
  const last = useRef({ label, time: Number.NEGATIVE_INFINITY })
  return () => {
    const time = performance.now()
    if (last.current.label === label && time - last.current.time < ms) return
    last.current = { label, time }
    onTap()
  }
}

const SCREEN_CHANGED = 'kit:screen-changed'

/** As a `ref` on what comes up after a tap, and goes: a page, dialog or panel, a main button with another label. */
export const noteChange = () => {
  dispatchEvent(new Event(SCREEN_CHANGED))
}

/** Scrolling goes on, and whoever taps elsewhere needn't wait. Nor does who goes back several pages. */
export function useSecondTapFilter() {
  useEffect(() => {
    let last: MouseEvent | undefined
    let changedAt = Number.NEGATIVE_INFINITY
    const onChange = () => {
      changedAt = performance.now()
    }
    const filter = (tap: MouseEvent) => {
      // A key has no place.
      if (tap.detail === 0) return
      const isSecond =
        last !== undefined &&
        last.timeStamp < changedAt &&
        tap.timeStamp < changedAt + SECOND_TAP_MS &&
        Math.hypot(tap.clientX - last.clientX, tap.clientY - last.clientY) < SAME_PLACE
      if (isSecond && !(tap.target as Element).closest('main > header')) {
        tap.stopPropagation()
        // A checkbox would change all the same.
        tap.preventDefault()
      } else last = tap
    }
    addEventListener(SCREEN_CHANGED, onChange)
    addEventListener('click', filter, true)
    return () => {
      removeEventListener(SCREEN_CHANGED, onChange)
      removeEventListener('click', filter, true)
    }
  }, [])
}
