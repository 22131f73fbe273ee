import type { MileageReportLeg } from '../server/operations/hoursOfService'
import { groupBy, sortByKey } from '../util/collections'
import { sum } from '../util/decimal'

/** From where the day began. */
interface StartRow {
  readonly arrivalLocationDescription?: string
  readonly arrivalLocationKey?: string
  readonly distance: 'Start'
  readonly routeKey?: string
}

export interface MileageReportDay {
  /** "2024-05-31". */
  readonly date: string
  /** In metres. */
  readonly total: number
  readonly stops: readonly [StartRow, ...MileageReportLeg[]]
}

/** The distance of all days, then the days from the newest on; nothing when nothing was driven. */
export type MileageReport = readonly [] | readonly [total: number, ...days: MileageReportDay[]]

const sumDistances = (legs: readonly MileageReportLeg[]) =>
  sum(legs.map(({ distance }) => Number(distance) || 0))

export function createMileageReport(legs: readonly MileageReportLeg[]): MileageReport {
  const legsByDay = groupBy(legs, ({ departureTime }) => departureTime.slice(0, 10))
  const days = sortByKey([...legsByDay], ([date]) => date, true).map(([date, ofDay]) => ({
    date,
    total: sumDistances(ofDay),
    stops: [startOf(ofDay[0]), ...ofDay] as const,
  }))
  return days.length > 0 ? [sumDistances(legs), ...days] : []
}

const startOf = (first?: MileageReportLeg): StartRow => ({
  arrivalLocationDescription: first?.departureLocationDescription,
  arrivalLocationKey: first?.departureLocationKey,
  distance: 'Start',
  routeKey: first?.routeKey,
})
