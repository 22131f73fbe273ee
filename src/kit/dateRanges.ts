/** Days as "yyyy-mm-dd", both included. */
export type DateRange = readonly [from: string, to: string]

/** In the order in which a `DateRangeFilter` offers them. The last one is the driver's own. */
export const DATE_RANGE_OPTIONS = [
  'yesterday',
  'thisWeek',
  'thisMonth',
  'lastWeek',
  'lastMonth',
  'range',
] as const
export type DateRangeOption = (typeof DATE_RANGE_OPTIONS)[number]

const FIRST_DAY_OF_WEEK = 1

/** The day on the phone's calendar. Days beyond a month's ends lie in its neighbours. */
const toDay = (year: number, month: number, day: number): string =>
  new Date(Date.UTC(year, month, day)).toISOString().slice(0, 10)

/** Weeks begin on Monday. Those that aren't over end today. */
export function getDateRange(option: DateRangeOption, now: Date): DateRange | undefined {
  const [year, month, day] = [now.getFullYear(), now.getMonth(), now.getDate()]
  const monday = day - ((now.getDay() - FIRST_DAY_OF_WEEK + 7) % 7)
  const today = toDay(year, month, day)
  switch (option) {
    case 'yesterday':
      return [toDay(year, month, day - 1), toDay(year, month, day - 1)]
    case 'thisWeek':
      return [toDay(year, month, monday), today]
    case 'thisMonth':
      return [toDay(year, month, 1), today]
    case 'lastWeek':
      return [toDay(year, month, monday - 7), toDay(year, month, monday - 1)]
    case 'lastMonth':
      return [toDay(year, month - 1, 1), toDay(year, month, 0)]
    case 'range':
      return
  }
}

/** While a year is typed it's 0002, 0020 and 0202 first. */
const EARLIEST = '2000-01-01'

export const isCompleteRange = ([from, to]: DateRange): boolean => from >= EARLIEST && from <= to
