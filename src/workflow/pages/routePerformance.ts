import type { TextKey } from '../../i18n/messages'
import type { Route } from '../../route/records'

const METRES = { km: 1000, mi: 1609.344 } as const
const MINUTE = 60_000

type DistanceUnit = keyof typeof METRES
type Driven = Pick<
  Route,
  | 'plannedDistance'
  | 'actualDistance'
  | 'plannedDeparture'
  | 'plannedArrival'
  | 'actualDeparture'
  | 'actualArrival'
>

const minutesBetween = (departure: string | undefined, arrival: string | undefined, now: number): number =>
  arrival ? (Date.parse(arrival) - (departure ? Date.parse(departure) : now)) / MINUTE : 0

/** How far and how long the route was to be driven, and was driven. What isn't known is 0. */
export function getPerformance(route: Driven, unit: DistanceUnit, now: number) {
  const plannedDistance = (route.plannedDistance ?? 0) / METRES[unit]
  const actualDistance = (route.actualDistance ?? 0) / METRES[unit]
  const plannedMinutes = minutesBetween(route.plannedDeparture, route.plannedArrival, now)
  const actualMinutes = minutesBetween(route.actualDeparture, route.actualArrival, now)
  return {
    plannedDistance,
    actualDistance,
    /** To one decimal, as distances are shown. */
    extraDistance: Math.round((actualDistance - plannedDistance) * 10) / 10,
    plannedMinutes,
    actualMinutes,
    extraMinutes: Math.floor(actualMinutes - plannedMinutes),
  }
}
type Performance = ReturnType<typeof getPerformance>

/** What the driver reads of the day, by the signs of the extra minutes and the extra distance. */
const SENTENCES: Readonly<Record<string, TextKey>> = {
  '1 1': 'route.performance.summary.more',
  '-1 -1': 'route.performance.summary.less',
  '1 -1': 'route.performance.summary.more.less',
  // There's no text that also says how much farther it was: the figures above do.
  '-1 1': 'route.performance.summary.onlytime.less',
}

export function getPerformanceText({ actualDistance, extraMinutes, extraDistance }: Performance): TextKey {
  if (actualDistance > 0) {
    return SENTENCES[`${Math.sign(extraMinutes)} ${Math.sign(extraDistance)}`] ?? 'route.performance.summary'
  }
  return extraMinutes > 0
    ? 'route.performance.summary.onlytime.more'
    : 'route.performance.summary.onlytime.less'
}

/** "2h 5m" */
export const formatDuration = (minutes: number): string =>
  `${Math.floor(minutes / 60)}h ${Math.floor(minutes % 60)}m`
