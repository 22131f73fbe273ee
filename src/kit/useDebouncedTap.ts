import { useRef } from 'react'

/** The first tap runs at once; those that follow within `ms` are dropped. */
export function useDebouncedTap(onTap: () => void, ms: number): () => void {
  const lastRun = useRef(Number.NEGATIVE_INFINITY)
  return () => {
    const now = performance.now()
    if (now - lastRun.current < ms) return
    lastRun.current = now
    onTap()
  }
}
