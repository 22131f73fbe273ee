import type { Location, Route } from './records'

interface Point {
  latitude: number
  longitude: number
}

const EARTH_RADIUS = 6_371_000
const toRadians = (degrees: number) => (degrees * Math.PI) / 180

/** In metres, as the crow flies. */
export function distanceBetween(a: Point, b: Point): number {
  const [latitudeA, latitudeB] = [toRadians(a.latitude), toRadians(b.latitude)]
  const half =
    Math.sin((latitudeB - latitudeA) / 2) ** 2 +
    Math.cos(latitudeA) * Math.cos(latitudeB) * Math.sin(toRadians(b.longitude - a.longitude) / 2) ** 2
  return Math.round(2 * EARTH_RADIUS * Math.asin(Math.sqrt(half)))
}

/** Where the truck drives: along two streets from each place to the next. */
export function pathOf({ origin, stops, destination }: Route): Point[] {
  const places = [origin, ...stops.map(stop => stop.location), destination].filter(
    (place): place is Location => place !== undefined,
  )
  return places.flatMap((place, index) => {
    const next = places[index + 1]
    return next ? [place, { latitude: next.latitude, longitude: place.longitude }] : [place]
  })
}

export const lengthOf = (path: readonly Point[]): number =>
  path.reduce((length, point, index) => length + distanceBetween(path[index - 1] ?? point, point), 0)

/** Five bits a character, the lowest first; the sign goes to the last bit. */
function encodeNumber(value: number): string {
  let rest = value < 0 ? -2 * value - 1 : 2 * value
  let text = ''
  while (rest >= 0x20) {
    text += String.fromCharCode((0x20 | (rest & 0x1f)) + 63)
    rest = Math.floor(rest / 0x20)
  }
  return text + String.fromCharCode(rest + 63)
}

const PRECISION = 1e6

/** An encoded polyline with six decimals. */
export function encodePath(path: readonly Point[]): string {
  const scaled = path.map(({ latitude, longitude }) => [
    Math.round(latitude * PRECISION),
    Math.round(longitude * PRECISION),
  ])
  return scaled
    .flatMap((point, index) => point.map((value, axis) => value - (scaled[index - 1]?.[axis] ?? 0)))
    .map(encodeNumber)
    .join('')
}
