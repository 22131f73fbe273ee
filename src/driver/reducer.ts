import type { ApiError } from '../server/apiError'
import type { LoggedInDriver } from '../server/operations/driver'
import type { HosEventType } from '../server/operations/hoursOfService'
import type { Id, LocationRecord, Table, Time } from '../server/records'
import { createReducer, on, replaceOn } from '../store/reducer'
import type { DateOrDay } from './actions'
import {
  ANNOUNCE_ASSIGN_HELPER,
  ANNOUNCE_HOS_EVENT,
  ANNOUNCE_UNASSIGN_HELPER,
  ASSIGN_HELPER,
  CHANGE_STATUS,
  END_BREAK,
  END_DUTY,
  END_HOS,
  END_LUNCH,
  FETCH_DRIVER,
  FETCH_DRIVER_LOCATION_BY_KEY,
  FETCH_DRIVER_STATUS,
  FETCH_HOS_SUMMARY,
  FETCH_MILEAGE_REPORT,
  RESET_DRIVER_REDUCER_STATE,
  SELECT_HOS_SUMMARY_OPTION,
  SELECT_HOS_SUMMARY_RANGE,
  SELECT_MILEAGE_REPORT_OPTION,
  SELECT_MILEAGE_REPORT_RANGE,
  START_BREAK,
  START_DUTY,
  START_HOS,
  START_LUNCH,
  UPDATE_DRIVER_SEQUENCE,
} from './actions'
import { groupByDay, type HosSummaryDay } from './hosSummary'
import { createMileageReport, type MileageReport } from './mileageReport'

interface HelperRef {
  readonly id: Id
  readonly login: string
}

/** Without a status the helper's duty hasn't begun. */
export interface HelperHosRecord {
  readonly id: Id
  readonly status?: HosEventType
  readonly lastStatusTime?: Time
}

/** Which days the driver looks at. */
interface ReportSettings {
  readonly option?: { readonly index: number; readonly label: string }
  readonly range?: { readonly dates: readonly DateOrDay[] }
}

export interface DriverState {
  /** Without fields until the driver is known. */
  readonly driver: Partial<LoggedInDriver>
  /** The driver's own place, for what the driver buys. */
  readonly location: Partial<LocationRecord>
  /** Of the driver's last event, as `lastStatusTime`. */
  readonly status?: HosEventType
  readonly lastStatusTime?: Time
  readonly lastLunchStatusTime?: Time
  readonly helpers: Table<HelperHosRecord>
  /** What follows when the countdown ends, and whether for the helpers too. */
  readonly hosEvent?: HosEventType
  readonly makeHosForDriverAndHelpers?: boolean
  readonly helperBeingAssigned?: HelperRef
  readonly helperBeingUnassigned?: HelperRef
  /** Why the driver wasn't found. */
  readonly notDriverError?: ApiError
  readonly hosSummary: Table<HosSummaryDay>
  readonly hosSummarySettings: ReportSettings
  readonly mileageReport: MileageReport
  readonly mileageReportSettings: ReportSettings
}

const initialState: DriverState = {
  driver: {},
  location: {},
  helpers: {},
  hosSummary: {},
  hosSummarySettings: {},
  mileageReport: [],
  mileageReportSettings: {},
}

interface HosEvent {
  readonly driverId: Id
  readonly hosType: HosEventType
  readonly eventTime: Time
}

/** An event is the driver's own, or that of a helper. */
function applyHosEvent(
  state: DriverState,
  { driverId, hosType: status, eventTime: lastStatusTime }: HosEvent,
) {
  if (driverId === state.driver.id) return { ...state, status, lastStatusTime }
  const helper = { ...state.helpers[driverId], id: driverId, status, lastStatusTime }
  return { ...state, helpers: { ...state.helpers, [driverId]: helper } }
}

/** An event counts as soon as it's queued, and again when it's sent. */
const HOS_EVENTS = [START_DUTY, END_DUTY, START_HOS, END_HOS, END_LUNCH, START_BREAK, END_BREAK].flatMap(
  ({ QUEUED, REQUESTED }) => [QUEUED, REQUESTED],
)

export const reducer = createReducer<DriverState>(
  initialState,
  on(RESET_DRIVER_REDUCER_STATE, () => initialState),

  on(FETCH_DRIVER.REQUESTED, state => {
    state.notDriverError = undefined
  }),
  replaceOn(FETCH_DRIVER.SUCCEEDED, (state, { data }) => ({ ...state, driver: data })),
  on(FETCH_DRIVER.FAILED, (state, { error }) => {
    state.notDriverError = error
  }),
  replaceOn(FETCH_DRIVER_LOCATION_BY_KEY.SUCCEEDED, (state, { data }) => ({ ...state, location: data })),
  on(UPDATE_DRIVER_SEQUENCE.QUEUED, (state, { args: { udf } }) => {
    const field = state.driver.udfs?.[udf.id]
    if (field) field.value = udf.value
  }),

  on(FETCH_DRIVER_STATUS.SUCCEEDED, (state, { data: { eventType, eventTime } }) => {
    if (!eventType) return
    state.status = eventType
    state.lastStatusTime = eventTime
  }),
  on(CHANGE_STATUS, (state, status, { at = 0 }) => {
    state.status = status
    state.lastStatusTime = new Date(at).toISOString()
  }),
  replaceOn(HOS_EVENTS, (state, { args }) => applyHosEvent(state, args)),
  replaceOn(START_DUTY.SUCCEEDED, (state, { args }) =>
    args.startDutySync ? applyHosEvent(state, args) : state,
  ),
  on([START_LUNCH.QUEUED, START_LUNCH.REQUESTED], (state, { args: { hosType, eventTime } }) => {
    state.status = hosType
    state.lastStatusTime = eventTime
    state.lastLunchStatusTime = eventTime
  }),
  on(ANNOUNCE_HOS_EVENT, (state, announced) => {
    Object.assign(state, announced)
  }),

  on(ANNOUNCE_ASSIGN_HELPER, (state, { helperId, helperLogin }) => {
    state.helpers[helperId] = { ...state.helpers[helperId], id: helperId }
    state.helperBeingAssigned = { id: helperId, login: helperLogin }
  }),
  on([ASSIGN_HELPER.SUCCEEDED, ASSIGN_HELPER.FAILED], state => {
    state.helperBeingAssigned = undefined
  }),
  on(ANNOUNCE_UNASSIGN_HELPER, (state, { helperId, helperLogin }) => {
    delete state.helpers[helperId]
    state.helperBeingUnassigned = { id: helperId, login: helperLogin }
  }),

  on(SELECT_HOS_SUMMARY_OPTION, (state, { index, option }) => {
    state.hosSummarySettings.option = { index, label: option }
  }),
  on(SELECT_HOS_SUMMARY_RANGE, (state, dates) => {
    state.hosSummarySettings.range = { dates: [...dates] }
  }),
  on(SELECT_MILEAGE_REPORT_OPTION, (state, { index, option }) => {
    state.mileageReportSettings.option = { index, label: option }
  }),
  on(SELECT_MILEAGE_REPORT_RANGE, (state, dates) => {
    state.mileageReportSettings.range = { dates: [...dates] }
  }),
  replaceOn(FETCH_HOS_SUMMARY.SUCCEEDED, (state, { data }) =>
    data ? { ...state, hosSummary: groupByDay(data) } : state,
  ),
  replaceOn(FETCH_MILEAGE_REPORT.SUCCEEDED, (state, { data }) =>
    data ? { ...state, mileageReport: createMileageReport(data) } : state,
  ),
)

declare module '../store/state' {
  interface RootState {
    readonly driver: ReturnType<typeof reducer>
  }
}
