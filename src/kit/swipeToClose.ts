interface Point {
  readonly clientX: number
  readonly clientY: number
}

/** How far a finger moves before it's clear where it goes. */
const SLACK = 10
/** How far it must have gone to the right to close. */
const ENOUGH = 72

/** Follows one finger on a panel at the right edge, which can be pushed out to the right and nowhere else. */
export function followSwipe({ clientX, clientY }: Point) {
  let isSideways: boolean | undefined
  let distance = 0
  return {
    /** How far the panel is out now. */
    move(now: Point): number {
      const x = now.clientX - clientX
      const y = now.clientY - clientY
      if (Math.hypot(x, y) > SLACK) isSideways ??= Math.abs(x) > Math.abs(y)
      distance = isSideways ? Math.max(0, x) : 0
      return distance
    },
    closes: () => distance >= ENOUGH,
  }
}
