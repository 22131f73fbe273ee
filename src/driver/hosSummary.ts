import type { HosEventRecord } from '../server/operations/hoursOfService'
import type { Table } from '../server/records'
import { toDayText } from '../util/dates'

export interface HosSummaryDay {
  /** "2024-05-31", where the phone is. */
  readonly date: string
  readonly events: readonly HosEventRecord[]
}

/** The events day by day, both in the order in which they came. */
export function groupByDay(
  entries: readonly { readonly events?: readonly HosEventRecord[] }[],
): Table<HosSummaryDay> {
  const days: Record<string, { date: string; events: HosEventRecord[] }> = {}
  for (const event of entries.flatMap(({ events = [] }) => events)) {
    const date = toDayText(new Date(event.eventTime))
    days[date] ??= { date, events: [] }
    days[date].events.push(event)
  }
  return days
}
