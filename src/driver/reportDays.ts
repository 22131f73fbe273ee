import type { DateRange } from '../kit/dateRanges'
import type { ArgsOf } from '../server/callServer'
import { toDayText } from '../util/dates'

/** Days are kept as "2024-05-31". Older apps kept a time in ms, or the text "Fri May 31 2024". */
export type DateOrDay = number | string

export const toDay = (date: DateOrDay): string =>
  typeof date === 'string' && /^\d{4}-\d\d-\d\d$/.test(date) ? date : toDayText(new Date(date))

type Period = Omit<ArgsOf<'fetchHosSummary'>, 'driverId'>

const LAST_WEEK_DAYS = 7

/** What the reports begin with, up to today. */
export function getRangeForLastWeek(today: number): DateRange {
  const weekAgo = new Date(today)
  weekAgo.setDate(weekAgo.getDate() - LAST_WEEK_DAYS)
  return [toDayText(weekAgo), toDayText(new Date(today))]
}

/** From the beginning of the first day to the end of the last one, where the phone is. */
export const toPeriod = ([from, to]: DateRange): Period => ({
  beginDate: new Date(`${from}T00:00`).toISOString(),
  endDate: new Date(`${to}T23:59:59.999`).toISOString(),
})

/** Whether these days were asked for. Without a choice there's only the last week. */
export function isPeriodOf(chosen: readonly DateOrDay[] | undefined, asked: Period): boolean {
  const [from, to] = chosen ?? []
  if (from === undefined || to === undefined) return true
  const { beginDate, endDate } = toPeriod([toDay(from), toDay(to)])
  return beginDate === asked.beginDate && endDate === asked.endDate
}

/** From the first to the last one. Days are counted, as one in spring has only 23 hours. */
export const countDays = ([from, to]: DateRange): number =>
  Math.round((Date.parse(to) - Date.parse(from)) / (24 * 60 * 60_000))
