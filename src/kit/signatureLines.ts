import type { PointGroup } from 'signature_pad'

type Point = PointGroup['points'][number]

/** What one touch of the pad drew. */
export interface SignatureLine extends Readonly<Omit<PointGroup, 'points'>> {
  readonly points: readonly Readonly<Point>[]
}

interface Place {
  readonly scale?: number
  readonly left?: number
  readonly top?: number
}

/**
 * New lines, since the pad writes into those that it gets, and those of a store are frozen. What lies at `left` and
 * `top` comes into the corner.
 */
export const placeLines = (
  lines: readonly SignatureLine[],
  { scale = 1, left = 0, top = 0 }: Place = {},
): PointGroup[] =>
  lines.map(line => ({
    ...line,
    dotSize: line.dotSize * scale,
    minWidth: line.minWidth * scale,
    maxWidth: line.maxWidth * scale,
    points: line.points.map(point => ({
      ...point,
      x: (point.x - left) * scale,
      y: (point.y - top) * scale,
    })),
  }))

/** A curve may swing out this far beyond its points. */
const MARGIN = 4

/** The smallest frame around the drawing. */
export function getFrame(lines: readonly SignatureLine[]) {
  let [left, top, right, bottom] = [Infinity, Infinity, 0, 0]
  for (const { points, maxWidth } of lines) {
    const margin = maxWidth + MARGIN
    for (const { x, y } of points) {
      left = Math.min(left, x - margin)
      top = Math.min(top, y - margin)
      right = Math.max(right, x + margin)
      bottom = Math.max(bottom, y + margin)
    }
  }
  return { left, top, right, bottom }
}
