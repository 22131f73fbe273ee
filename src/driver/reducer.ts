import { timeText } from '../platform/clock'
import type { ApiError } from '../server/apiError'
import type { LoggedInDriver } from '../server/operations/driver'
import type { HosEventType } from '../server/operations/hoursOfService'
import type { Id, LocationRecord, Table, Time } from '../server/records'
import { HELPER_LOGIN } from '../session/security/actions'
import { createReducer, on, replaceOn } from '../store/reducer'
import { helperLoginPopupActions } from '../ui/popups'
import {
  ANNOUNCE_ASSIGN_HELPER,
  ANNOUNCE_HOS_EVENT,
  ANNOUNCE_UNASSIGN_HELPER,
  ASSIGN_HELPER,
  CHANGE_STATUS,
  FETCH_DRIVER,
  FETCH_DRIVER_LOCATION_BY_KEY,
  FETCH_DRIVER_STATUS,
  FETCH_DUTY_START,
  FETCH_HELPER_STATUS,
  FETCH_HOS_SUMMARY,
  FETCH_MILEAGE_REPORT,
  HOS_EVENTS,
  RESET_DRIVER_REDUCER_STATE,
  SELECT_HOS_SUMMARY_OPTION,
  SELECT_HOS_SUMMARY_RANGE,
  SELECT_MILEAGE_REPORT_OPTION,
  SELECT_MILEAGE_REPORT_RANGE,
  START_DUTY,
  START_LUNCH,
  UNASSIGN_HELPER,
  UPDATE_DRIVER_SEQUENCE,
} from './actions'
import { LUNCH_START, OFF_DUTY, ON_DUTY } from './constants'
import { groupByDay, type HosSummaryDay } from './hosSummary'
import { type UsedSequences, withUsedSequence } from './invoiceSequence'
import { createMileageReport, type MileageReport } from './mileageReport'
import { type DateOrDay, isPeriodOf } from './reportDays'

interface HelperRef {
  readonly id: Id
  readonly login: string
}

/** Without a status the helper's duty hasn't begun. */
export interface HelperHosRecord {
  readonly id: Id
  /** Of who has given the password on this phone. */
  readonly login?: string
  readonly status?: HosEventType
  readonly lastStatusTime?: Time
}

/** Which days the driver looks at. */
interface ReportSettings {
  readonly option?: { readonly index: number; readonly label: string }
  readonly range?: { readonly dates: readonly DateOrDay[] }
}

interface DriverState {
  /** Without fields until the driver is known. */
  readonly driver: Partial<LoggedInDriver>
  /** The login whose record was asked for last. What comes late may be of the one before. */
  readonly askedFor?: string
  /** Until the server has them, whatever becomes of what waits to be sent. */
  readonly unsentSequences: UsedSequences
  /** The driver's own place, for what the driver buys. */
  readonly location: Partial<LocationRecord>
  /** Of the driver's last event, as `lastStatusTime`. */
  readonly status?: HosEventType
  readonly lastStatusTime?: Time
  readonly lastLunchStatusTime?: Time
  /** When the driver's duty began; none when it's over, or as long as only the server knows. */
  readonly dutyStartTime?: Time
  readonly helpers: Table<HelperHosRecord>
  /** Those of the drivers who had the phone before, by the driver's id: their duty may still go on. */
  readonly otherCrews: Readonly<Record<Id, Table<HelperHosRecord>>>
  /** What follows when the countdown ends, until it's recorded; and whether the helpers take part. */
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
  unsentSequences: {},
  location: {},
  helpers: {},
  otherCrews: {},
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

const setStatus = (
  state: DriverState,
  status: HosEventType,
  lastStatusTime: Time | undefined,
): DriverState => ({
  ...state,
  status,
  lastStatusTime,
  dutyStartTime: status === ON_DUTY ? lastStatusTime : status === OFF_DUTY ? undefined : state.dutyStartTime,
})

/** What was announced has followed. */
const recordEvent = (state: DriverState, { hosType, eventTime }: HosEvent): DriverState => ({
  ...setStatus(state, hosType, eventTime),
  hosEvent: state.hosEvent === hosType ? undefined : state.hosEvent,
})

/** An event is the driver's own, or that of a helper. */
function applyHosEvent(state: DriverState, event: HosEvent): DriverState {
  const { driverId: id, hosType: status, eventTime: lastStatusTime } = event
  if (id === state.driver.id) return recordEvent(state, event)
  return {
    ...state,
    helpers: { ...state.helpers, [id]: { ...state.helpers[id], id, status, lastStatusTime } },
  }
}

/** What the phone recorded later, and the server may not have heard of yet. */
const isOvertaken = (
  { lastStatusTime = '' }: { readonly lastStatusTime?: Time } = {},
  eventTime: Time,
  unsentSince: Time | undefined,
) =>
  unsentSince !== undefined &&
  Date.parse(lastStatusTime) >= Date.parse(unsentSince) &&
  Date.parse(lastStatusTime) > Date.parse(eventTime)

const isOutdated = ({ askedFor = '' }: DriverState, { username }: { readonly username: string }) =>
  askedFor !== '' && askedFor !== username

export const reducer = createReducer<DriverState>(
  initialState,
  // Numbers that are on paper stay used, also when somebody else logs in meanwhile.
  replaceOn(RESET_DRIVER_REDUCER_STATE, ({ unsentSequences, driver, helpers, otherCrews }) => ({
    ...initialState,
    unsentSequences,
    otherCrews: driver.id === undefined ? otherCrews : { ...otherCrews, [driver.id]: helpers },
  })),

  on(FETCH_DRIVER.REQUESTED, (state, { args }) => {
    state.notDriverError = undefined
    state.askedFor = args.username
  }),
  replaceOn(FETCH_DRIVER.SUCCEEDED, (state, { args, data }) =>
    isOutdated(state, args)
      ? state
      : {
          ...state,
          driver: withUsedSequence(data, args.unsentSequences),
          helpers: state.driver.id === data.id ? state.helpers : (state.otherCrews[data.id] ?? {}),
        },
  ),
  replaceOn(FETCH_DRIVER.FAILED, (state, { args, error }) =>
    isOutdated(state, args) ? state : { ...state, notDriverError: error },
  ),
  replaceOn(FETCH_DRIVER_LOCATION_BY_KEY.SUCCEEDED, (state, { data }) => ({ ...state, location: data })),
  on(UPDATE_DRIVER_SEQUENCE.QUEUED, (state, { args: { driverId, udf } }) => {
    const field = state.driver.udfs?.[udf.id]
    if (field) field.value = udf.value
    state.unsentSequences[driverId] = udf
  }),
  on(UPDATE_DRIVER_SEQUENCE.SUCCEEDED, ({ unsentSequences }, { args: { driverId, udf } }) => {
    if (unsentSequences[driverId]?.value === udf.value) delete unsentSequences[driverId]
  }),

  replaceOn(FETCH_DRIVER_STATUS.SUCCEEDED, (state, { args, data: { eventType, eventTime = '' } }) => {
    // It's asked for until it comes, and somebody else may have logged in meanwhile.
    if (!eventType || args.driverId !== state.driver.id || isOvertaken(state, eventTime, args.unsentSince))
      return state
    const isKnown = Date.parse(eventTime) === Date.parse(state.lastStatusTime ?? '')
    // What happened on another phone may be of another duty.
    return setStatus(isKnown ? state : { ...state, dutyStartTime: undefined }, eventType, eventTime)
  }),
  on(FETCH_DUTY_START.SUCCEEDED, (state, { args, data = [] }) => {
    if (args.driverId !== state.driver.id || state.status === OFF_DUTY) return
    const events = data.flatMap(({ events = [] }) => events)
    const findLast = (type: HosEventType, known?: Time) =>
      events.reduce(
        (last, { eventType, eventTime }) =>
          eventType === type && eventTime > (last ?? '') ? eventTime : last,
        known,
      )
    state.dutyStartTime ??= findLast(ON_DUTY)
    // The phone may know of yesterday's alone, or of one that the server hasn't heard of yet.
    state.lastLunchStatusTime = findLast(LUNCH_START, state.lastLunchStatusTime)
  }),
  on(FETCH_HELPER_STATUS.SUCCEEDED, ({ helpers }, { args, data: { eventType: status, eventTime = '' } }) => {
    const { driverId: id, login, unsentSince } = args
    if (!status || isOvertaken(helpers[id], eventTime, unsentSince)) return
    helpers[id] = { login, ...helpers[id], id, status, lastStatusTime: eventTime }
  }),
  replaceOn(CHANGE_STATUS, (state, status, { at = 0 }) => setStatus(state, status, timeText(at))),
  replaceOn(HOS_EVENTS, (state, { args }) => applyHosEvent(state, args)),
  replaceOn(START_DUTY.SUCCEEDED, (state, { args }) =>
    args.startDutySync ? applyHosEvent(state, args) : state,
  ),
  // Everybody has lunch with the driver.
  replaceOn(START_LUNCH.QUEUED, (state, { args }) => ({
    ...recordEvent(state, args),
    lastLunchStatusTime: args.eventTime,
  })),
  on(ANNOUNCE_HOS_EVENT, (state, announced) => {
    Object.assign(state, announced)
  }),

  // The route, which knows it too, may be gone before the helper's duty ends.
  on(HELPER_LOGIN.SUCCEEDED, (state, { args: { helperId, username } }) => {
    state.helpers[helperId] = { ...state.helpers[helperId], id: helperId, login: username }
  }),
  on(ANNOUNCE_ASSIGN_HELPER, (state, { helperId, helperLogin }) => {
    state.helpers[helperId] = { ...state.helpers[helperId], id: helperId }
    state.helperBeingAssigned = { id: helperId, login: helperLogin }
  }),
  // Who gave no password isn't on the way to the route any more.
  on([ASSIGN_HELPER.SUCCEEDED, ASSIGN_HELPER.FAILED, helperLoginPopupActions.RESET_REDUCER_STATE], state => {
    state.helperBeingAssigned = undefined
  }),
  // The driver may still say no: the helper's hours stay as they are.
  on(ANNOUNCE_UNASSIGN_HELPER, (state, { helperId, helperLogin }) => {
    state.helperBeingUnassigned = { id: helperId, login: helperLogin }
  }),
  // Who has left without giving the password can't give it in the evening either.
  on(UNASSIGN_HELPER.SUCCEEDED, (state, { args: { helperId } }) => {
    if (state.helpers[helperId]?.status !== OFF_DUTY) delete state.helpers[helperId]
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
  // An answer may come after other days were chosen.
  replaceOn(FETCH_HOS_SUMMARY.SUCCEEDED, (state, { args, data }) =>
    data && isPeriodOf(state.hosSummarySettings.range?.dates, args)
      ? { ...state, hosSummary: groupByDay(data) }
      : state,
  ),
  replaceOn(FETCH_MILEAGE_REPORT.SUCCEEDED, (state, { args, data }) =>
    data && isPeriodOf(state.mileageReportSettings.range?.dates, args)
      ? { ...state, mileageReport: createMileageReport(data) }
      : state,
  ),
)

declare module '../store/state' {
  interface RootState {
    readonly driver: ReturnType<typeof reducer>
  }
}
