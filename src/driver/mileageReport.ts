import type { MileageReportLeg } from '../server/operations/hoursOfService'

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

const sum = (legs: readonly MileageReportLeg[]) =>
  legs.reduce((total, { distance }) => total + (Number(distance) || 0), 0)

export function createMileageReport(legs: readonly MileageReportLeg[]): MileageReport {
  const legsByDay = new Map<string, MileageReportLeg[]>()
  for (const leg of legs) {
    const date = leg.departureTime.slice(0, 10)
    legsByDay.set(date, [...(legsByDay.get(date) ?? []), leg])
  }
  const days = [...legsByDay]
    .sort(([one], [other]) => (one < other ? 1 : -1))
    .map(([date, ofDay]) => ({ date, total: sum(ofDay), stops: [startOf(ofDay[0]), ...ofDay] as const }))
  return days.length > 0 ? [sum(legs), ...days] : []
}

const startOf = (first?: MileageReportLeg): StartRow => ({
  arrivalLocationDescription: first?.departureLocationDescription,
  arrivalLocationKey: first?.departureLocationKey,
  distance: 'Start',
  routeKey: first?.routeKey,
})
