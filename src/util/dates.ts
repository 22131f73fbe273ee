const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

const WEEKDAYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const
export type Weekday = (typeof WEEKDAYS)[number]

/** On the phone's calendar. Times are in ms since 1970. */
export const getWeekday = (time: number): Weekday => WEEKDAYS[new Date(time).getDay()] ?? 'sunday'

/** In ms; negative when the second date is the earlier one. */
export const getDiffBetweenDates = (first: string, second: string): number =>
  Date.parse(second) - Date.parse(first)

/** Whole minutes; no number when one of the dates is missing. */
export const getDiffBetweenDatesInMinutes = (first = '', second = ''): number =>
  Math.trunc(getDiffBetweenDates(first, second) / MINUTE)

/** What lies ahead is old too: it was recorded before the phone's clock was set right. */
export const isOlderThanOneMinute = (date: string | undefined, now: number): boolean =>
  !date || Math.abs(now - Date.parse(date)) > MINUTE

/** "2024-05-31", on the phone's calendar. */
export const toDayText = (time: Date): string =>
  [time.getFullYear(), time.getMonth() + 1, time.getDate()]
    .map(part => String(part).padStart(2, '0'))
    .join('-')

/**
 * A text without a time means a day of the phone's calendar, not one in UTC. So does midnight in UTC: that's how offices
 * write days, and in America it would be the evening before.
 */
export function toLocalDate(text: string): Date {
  const [, day] = text.match(/^(\d{4}-\d\d-\d\d)(T00:00:00(\.0+)?(Z|\+00:?00))?$/) ?? []
  return new Date(day ? `${day}T00:00` : text)
}

/** Whole days on the phone's calendar from today to the date; negative when it has passed. */
export function getDaysUntil(date: string, now: number): number {
  // Days in UTC are all equally long.
  const dayOf = (time: Date) => Date.UTC(time.getFullYear(), time.getMonth(), time.getDate()) / DAY
  return dayOf(toLocalDate(date)) - dayOf(new Date(now))
}
