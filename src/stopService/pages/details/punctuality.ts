import type { TextKey } from '../../../i18n/messages'
import type { Time } from '../../../server/records'
import { getDiffBetweenDatesInMinutes } from '../../../util/dates'

interface Punctuality {
  readonly text: TextKey
  /** Minutes, or hours and minutes. */
  readonly timeLabel: string
}

/** How early or late the driver came or left, in whole minutes. */
export function getPunctuality(
  event: 'arrival' | 'departure',
  planned: Time | undefined,
  actual: Time | undefined,
): Punctuality | undefined {
  if (!planned || !actual) return undefined
  const late = getDiffBetweenDatesInMinutes(planned, actual)
  const [hours, minutes] = [Math.floor(Math.abs(late) / 60), Math.abs(late) % 60]
  if (late === 0) return { text: `driver.${event}OnTime`, timeLabel: '0' }
  const direction = late < 0 ? 'Earlier' : 'Later'
  return hours > 0
    ? {
        text: `driver.${event}${direction}Hours`,
        timeLabel: `${hours}:${String(minutes).padStart(2, '0')}`,
      }
    : { text: `driver.${event}${direction}`, timeLabel: String(minutes) }
}
