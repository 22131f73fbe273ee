import type { IntlShape } from 'react-intl'
import { DATE_DAY_AND_MONTH_CONFIG, TIME_HOUR_AN_MINUTE_CONFIG } from '../../../i18n/formats'
import type { Time } from '../../../server/records'

/** With its day where that isn't today: a visit may go on in the morning. */
export function getTimeText({ formatDate, formatTime }: IntlShape, time: Time | number, now: number): string {
  const toDay = (moment: Time | number) => formatDate(moment, DATE_DAY_AND_MONTH_CONFIG)
  // A line may end after the day, not before "PM".
  const hour = formatTime(time, TIME_HOUR_AN_MINUTE_CONFIG).replace(/\s/g, '\u00a0')
  return toDay(time) === toDay(now) ? hour : `${toDay(time)} ${hour}`
}
