import type { HosEventRecord } from '../server/operations/hoursOfService'
import type { Table } from '../server/records'

export interface HosSummaryDay {
  /** The day where the phone is, as text. */
  readonly date: string
  readonly events: readonly HosEventRecord[]
}

/** The events day by day, both in the order in which they came. */
export function groupByDay(
  entries: readonly { readonly events?: readonly HosEventRecord[] }[],
): Table<HosSummaryDay> {
  const days: Record<string, { date: string; events: HosEventRecord[] }> = {}
  for (const event of entries.flatMap(({ events = [] }) => events)) {
    const date = new Date(event.eventTime).toDateString()
    days[date] ??= { date, events: [] }
    days[date].events.push(event)
  }
  return days
}
