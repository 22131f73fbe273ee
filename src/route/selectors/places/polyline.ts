/** Latitude and longitude. */
export type Position = readonly [number, number]

/** Coordinates are counted in millionths of a degree. */
const PRECISION = 1_000_000

/** Each number is the step from the one before, in letters of five bits, the lowest ones first. */
function decodeSteps(path: string): readonly number[] {
  const steps: number[] = []
  let bits = 0
  let shift = 0
  for (const letter of path) {
    const code = letter.charCodeAt(0) - 63
    bits |= (code & 0b11111) << shift
    shift += 5
    const isLast = code < 0b100000
    if (!isLast) continue
    // The lowest bit is the sign.
    steps.push(bits & 1 ? ~(bits >> 1) : bits >> 1)
    bits = 0
    shift = 0
  }
  return steps
}

export function decodePolyline(path: string): readonly Position[] {
  const steps = decodeSteps(path)
  const points: Position[] = []
  let latitude = 0
  let longitude = 0
  for (let index = 0; index < steps.length; index += 2) {
    latitude += steps[index] ?? 0
    longitude += steps[index + 1] ?? 0
    points.push([latitude / PRECISION, longitude / PRECISION])
  }
  return points
}
