import { getDaysUntil } from '../../util/dates'

// The day on which a bank check is due. It's a text such as "2027-01-31", the same day wherever it's read.

const PARTS = ['yyyy', 'MM', 'dd'] as const

/** The day in a text that may hold a time too. */
export const getDay = (date = ''): string | undefined => date.match(/\d{4}-\d\d-\d\d/)?.[0]

/** Reads a typed date; 31 days fit into each month, and then count towards the next one. Nothing if it's no date. */
export function parseDate(text: string, format: string): string | undefined {
  const runs = text.match(/\d+/g) ?? []
  const names = format.split(/[^a-z]+/i)
  const [year = 0, month = 0, day = 0] = PARTS.map(part => Number(runs[names.indexOf(part)] ?? 0))
  if (!year || !month || !day || month > 12 || day > 31) return
  // In Thailand, checks and this app write 2569 for 2026.
  const commonYear = year > 2500 ? year - 543 : year
  return getDay(new Date(Date.UTC(commonYear, month - 1, day)).toISOString())
}

/** As the driver would type it. */
export function formatDay(date: string | undefined, format: string): string {
  const parts = getDay(date)?.split('-')
  if (!parts) return ''
  return PARTS.reduce((text, part, index) => text.replace(part, parts[index] ?? ''), format)
}

export function isNotBeforeToday(text: string, format: string, now: number): boolean {
  const day = parseDate(text, format)
  return day !== undefined && getDaysUntil(day, now) >= 0
}

/** What to tell of a typed date. Until it's complete, nothing. */
export function checkDueDate(
  text: string,
  format: string,
  now: number,
  numberOfDays?: number,
): '' | 'invalidDueDate' | 'invalidDueDateDiff' {
  const countOf = (pattern: RegExp, where: string) => where.match(pattern)?.length ?? 0
  if (countOf(/\d/g, text) !== countOf(/[a-z]/gi, format)) return ''
  if (!isNotBeforeToday(text, format, now)) return 'invalidDueDate'
  const isTooLate = numberOfDays && getDaysUntil(parseDate(text, format) ?? '', now) > numberOfDays
  return isTooLate ? 'invalidDueDateDiff' : ''
}
