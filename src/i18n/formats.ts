import type { FormatNumberOptions } from 'react-intl'
import { unlessTest } from '../util/timings'

// How the screens write numbers, dates and times, for react-intl.

type NumberFormat = FormatNumberOptions

export const NUMBER_CONFIG: NumberFormat = { maximumFractionDigits: 2, useGrouping: false }
export const NUMBER_CONFIG_ZERO_DECIMALS: NumberFormat = { maximumFractionDigits: 0, useGrouping: true }
export const NUMBER_SINGLE_DECIMAL_CONFIG: NumberFormat = { maximumFractionDigits: 1 }
export const DISTANCE_CONFIG: NumberFormat = { minimumFractionDigits: 2, maximumFractionDigits: 2 }

type DateFormat = Readonly<Intl.DateTimeFormatOptions>

const UTC: DateFormat = { timeZone: 'UTC' }
/** Where the driver is; tests are nowhere. */
const local = unlessTest<DateFormat>({}, UTC)
const dayAndMonth: DateFormat = { month: '2-digit', day: '2-digit' }

export const DATE_FULL_CONFIG: DateFormat = { ...local, ...dayAndMonth, year: 'numeric' }
export const DATE_DAY_AND_MONTH_CONFIG: DateFormat = { ...local, ...dayAndMonth }
export const DATE_DAY_AND_MONTH_CONFIG_UTC: DateFormat = { ...UTC, ...dayAndMonth }
export const DATE_DAY_AND_SHORT_MONTH_CONFIG_UTC: DateFormat = { ...UTC, day: '2-digit', month: 'short' }
export const DATE_WEEKDAY_AND_SHORT_MONTH_CONFIG_UTC: DateFormat = {
  ...DATE_DAY_AND_SHORT_MONTH_CONFIG_UTC,
  weekday: 'short',
}
export const TIME_HOUR_AN_MINUTE_CONFIG: DateFormat = { ...local, hour: '2-digit', minute: '2-digit' }
