import type { FormatNumberOptions } from 'react-intl'
import { unlessTest } from '../util/timings'

export const ACTION_BUTTON_DEBOUNCE_MS = unlessTest(1000, 0)
/** For buttons whose action takes long. */
export const ACTION_BUTTON_LONG_DEBOUNCE_MS = unlessTest(4000, 0)
export const ACTION_BUTTON_DEBOUNCE_CONFIG = { leading: true, trailing: false, maxWait: 1000 }

// How long the dialogs that act by themselves give the driver to say no, in seconds.
export const DEFAULT_POPUP_COUNTDOWN = unlessTest(5, 1)
export const DEFAULT_HOS_POPUP_COUNTDOWN = unlessTest(15, 1)
export const DEFAULT_FORRO_POPUP_COUNTDOWN = unlessTest(30, 1)

/** Taps on the side menu's logo that send a diagnostic. */
export const DIAGNOSTIC_CLICK_COUNT = 5

type NumberFormat = FormatNumberOptions

export const NUMBER_CONFIG: NumberFormat = { maximumFractionDigits: 2, useGrouping: false }
export const NUMBER_CONFIG_ZERO_DECIMALS: NumberFormat = { maximumFractionDigits: 0, useGrouping: true }
export const NUMBER_CONFIG_TWO_DECIMALS: NumberFormat = {
  minimumFractionDigits: 2,
  maximumFractionDigits: 2,
  useGrouping: true,
}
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

// Where the map shows a stop whose location has no coordinates.
export const PLACEHOLDER_LAT = 19.4326
export const PLACEHOLDER_LONG = -99.1332

/** Title of a quantity whose unit has no name. */
export const SIZE_ALIAS_FALLBACK = '(?)'

// What can be wrong with the due date of a bank check.
export const DUE_DATE_INVALID_FORMAT = 'invalidDueDate'
export const DUE_DATE_INVALID_DIFF = 'invalidDueDateDiff'
