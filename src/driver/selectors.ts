import { createSelector } from 'reselect'
import { getDefaultHosDaysTypes, getStartHosOnStartRoute } from '../configuration/selectors'
import type { DateRange } from '../kit/dateRanges'
import type { HoursOfServiceTypeDays } from '../server/configurationRecords'
import type { HosEventType } from '../server/operations/hoursOfService'
import type { Id, Table, Time, Udf } from '../server/records'
import type { RootState } from '../store/state'
import { getToday } from '../ui/today'
import { getWeekday } from '../util/dates'
import { OFF_DUTY } from './constants'
import type { HelperHosRecord } from './reducer'
import { getRangeForLastWeek, toDay } from './reportDays'

export const getActiveDriver = ({ driver }: RootState) => driver.driver
export const getId = (state: RootState) => getActiveDriver(state).id
export const getName = (state: RootState) => getActiveDriver(state).name
export const getDriverUsername = (state: RootState) => getActiveDriver(state).login
export const getOrganizationId = (state: RootState) => getActiveDriver(state).organization?.id
export const getOrganizationKey = (state: RootState) => getActiveDriver(state).organization?.key
export const isMetricSystem = (state: RootState) =>
  (getActiveDriver(state).unitSystem ?? 'METRIC') === 'METRIC'
export const isTrailview = (state: RootState) => getActiveDriver(state).trailview ?? false
export const getLocation = ({ driver }: RootState) => driver.location
export const getDriverError = ({ driver }: RootState) => driver.notDriverError

export const getStatus = ({ driver }: RootState): HosEventType => driver.status || OFF_DUTY
export const getLastStatusTime = ({ driver }: RootState) => driver.lastStatusTime
/** Without a duty that has begun there's none. */
export const getDutyStartTime = (state: RootState) =>
  getStatus(state) === OFF_DUTY ? undefined : (state.driver.dutyStartTime ?? getLastStatusTime(state))
export const getLastLunchStatusTime = ({ driver }: RootState) => driver.lastLunchStatusTime
export const isDutyStartUnknown = (state: RootState) =>
  getStatus(state) !== OFF_DUTY && state.driver.dutyStartTime === undefined
export const isOnDuty = (state: RootState) => getStartHosOnStartRoute(state) || getStatus(state) !== OFF_DUTY

const NO_DAY: Partial<HoursOfServiceTypeDays> = {}
/** The rules of the day on which duty began, also past midnight. */
const getActiveHOSDayType = createSelector(
  [getDefaultHosDaysTypes, getDutyStartTime],
  (days, start): Partial<HoursOfServiceTypeDays> => {
    const weekday = start && getWeekday(Date.parse(start))
    // Older apps stored a record without fields for no days.
    return Object.values(days).find(day => weekday && day[weekday] === true) ?? NO_DAY
  },
)
export const getOnDutyTimeDurationMinutes = (state: RootState) =>
  getActiveHOSDayType(state).maxDutyMinutes ?? 0

export const getHosEvent = ({ driver }: RootState) => driver.hosEvent
export const getMakeHosForDriverAndHelpers = ({ driver }: RootState) => driver.makeHosForDriverAndHelpers

const NO_HELPER: { readonly id?: Id; readonly login?: string } = {}
/** Between two working days people rest for longer than this. */
const REST_MS = 6 * 60 * 60_000
const isOfEarlierDay = (time: Time | undefined, dutyStart: Time | undefined) =>
  Date.parse(time ?? '') < Date.parse(dutyStart ?? '') - REST_MS
/** What was recorded on an earlier day says nothing of today: since then a duty may have begun on another phone. */
export const getHelpers = createSelector(
  [({ driver }: RootState) => driver.helpers, getDutyStartTime],
  (helpers, dutyStart): Table<HelperHosRecord> =>
    Object.fromEntries(
      Object.entries(helpers).filter(([, { lastStatusTime }]) => !isOfEarlierDay(lastStatusTime, dutyStart)),
    ),
)
export const getHelperBeingAssigned = ({ driver }: RootState) => driver.helperBeingAssigned ?? NO_HELPER
export const getHelperBeingUnassigned = ({ driver }: RootState) => driver.helperBeingUnassigned ?? NO_HELPER

export const getHosSumary = ({ driver }: RootState) => driver.hosSummary
const getHosSummarySettings = ({ driver }: RootState) => driver.hosSummarySettings
export const getSelectedHosSummaryOption = (state: RootState) => getHosSummarySettings(state).option
export const getMileageReport = ({ driver }: RootState) => driver.mileageReport
const getMileageReportSettings = ({ driver }: RootState) => driver.mileageReportSettings
export const getSelectedMileageReportOption = (state: RootState) => getMileageReportSettings(state).option

/** Until the driver has chosen, the last week. */
const selectRange = (getSettings: typeof getHosSummarySettings) =>
  createSelector([state => getSettings(state).range?.dates, getToday], (dates, today): DateRange => {
    const [from, to] = dates ?? []
    return from === undefined || to === undefined ? getRangeForLastWeek(today) : [toDay(from), toDay(to)]
  })
export const getSelectedHosSummaryRange = selectRange(getHosSummarySettings)
export const getSelectedMileageReportRange = selectRange(getMileageReportSettings)

/** Of several fields with a key the one that was made last. */
const findLastField = (udfs: Table<Udf>, wanted: string): Udf | undefined =>
  Object.values(udfs).reduce<Udf | undefined>(
    (last, field) => (field.key === wanted && !(last && last.id >= field.id) ? field : last),
    undefined,
  )

const NO_FIELDS: Table<Udf> = {}
/** What the numbers of the driver's invoices are made of. */
export const getLastLetterAndSequenceFromDriverUdf = createSelector(
  [(state: RootState) => getActiveDriver(state).udfs ?? NO_FIELDS],
  udfs => ({
    driverletter: findLastField(udfs, 'DRIVERLETTER'),
    driverseq: findLastField(udfs, 'DRIVERSEQ'),
  }),
)
export const getUnsentSequences = ({ driver }: RootState) => driver.unsentSequences
export const getLastSequenceFromDriverUdf = (state: RootState) =>
  getLastLetterAndSequenceFromDriverUdf(state).driverseq

const eventTexts = {
  ON_DUTY: 'hosSummary.startWorkTime',
  OFF_DUTY: 'hosSummary.endWorkTime',
  DRIVING_START: 'hosSummary.startDriving',
  DRIVING_END: 'hosSummary.endDriving',
  BREAK_START: 'hosSummary.startBreak',
  BREAK_END: 'hosSummary.endBreak',
  LUNCH_START: 'hosSummary.startLunch',
  LUNCH_END: 'hosSummary.endLunch',
  WAIT_START: 'hosSummary.startWaiting',
  WAIT_END: 'hosSummary.endWaiting',
} as const
/** Key of the text for an event. */
export const getHosSummaryResourcesByEventType = (eventType: HosEventType) =>
  eventTexts[eventType] ?? eventTexts.ON_DUTY
