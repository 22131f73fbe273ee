export interface Point {
  readonly clientX: number
  readonly clientY: number
}

/** How far a finger moves sideways for a swipe, in px. */
const ENOUGH = 64

/** Where a finger that went from one point to the other wants to go: 1 is the next view, −1 the one before. */
export function getSwipe(from: Point | undefined, to: Point | undefined): -1 | 0 | 1 {
  if (!from || !to) return 0
  const x = to.clientX - from.clientX
  const isSideways = Math.abs(x) > 2 * Math.abs(to.clientY - from.clientY)
  if (!isSideways || Math.abs(x) < ENOUGH) return 0
  return x < 0 ? 1 : -1
}
