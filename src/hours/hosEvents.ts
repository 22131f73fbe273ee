import { requestApiCall } from '../calls/connectivity/actions'
import { pushItem, pushMultipleItems, type QueueItem } from '../calls/queue/actions'
import { getNormalPriorityRequests } from '../calls/queue/selectors'
import {
  getActiveHosTypeId,
  getBreakTimeDurationMinutes,
  getForceBreakTime,
  getForceLunchTime,
  getLunchTimeDurationMinutes,
} from '../configuration/selectors'
import {
  announceHosEvent,
  END_BREAK,
  END_DUTY,
  END_HOS,
  END_LUNCH,
  FETCH_DRIVER_STATUS,
  FETCH_DUTY_START,
  FETCH_HELPER_STATUS,
  START_BREAK,
  START_DUTY,
  START_HOS,
  START_LUNCH,
} from '../driver/actions'
import {
  BREAK_END,
  BREAK_START,
  DRIVING_END,
  DRIVING_START,
  LUNCH_END,
  LUNCH_START,
  OFF_DUTY,
  ON_DUTY,
  WAIT_END,
  WAIT_START,
} from '../driver/constants'
import { getHosEvent, getId, getLastStatusTime, isDutyStartUnknown } from '../driver/selectors'
import { timeText } from '../platform/clock'
import { allHelpersOnRouteAreInOnDuty, getAllHelpers, hasStartedRoute } from '../route/selectors'
import type { ArgsOf } from '../server/callServer'
import type { HosEventType } from '../server/operations/hoursOfService'
import type { Id, Time } from '../server/records'
import type { Action } from '../store/action'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import {
  closeStartDutyPopup,
  countdownPopupActions,
  helperAssignmentPopupActions,
  hosCountdownPopupActions,
  startHOSPopupActions,
  updateHosTimer,
} from '../ui/actions'
import { hint } from '../ui/notification/actions'
import {
  getHosTime,
  getTapTime,
  hosCountdownPopupSelectors,
  isOnPage,
  startHOSPopUpSelectors,
} from '../ui/selectors'
import { isOlderThanOneMinute } from '../util/dates'
import { changeDutyOf, getHelpersAt, getHelpersFor, type Helpers } from './crew'

const ANSWERS = {
  [LUNCH_START]: START_LUNCH,
  [LUNCH_END]: END_LUNCH,
  [BREAK_START]: START_BREAK,
  [BREAK_END]: END_BREAK,
  [DRIVING_START]: START_HOS,
  [DRIVING_END]: END_HOS,
  [WAIT_START]: START_HOS,
  [WAIT_END]: END_HOS,
}

/** An event of one person, driver or helper, as it's queued. */
function createHosItem(event: ArgsOf<'endDuty'>, hoursOfServiceTypeId: Id | undefined): Action<QueueItem> {
  const { hosType } = event
  if (hosType === ON_DUTY) return pushItem('startDuty', { ...event, hoursOfServiceTypeId }, START_DUTY)
  if (hosType === OFF_DUTY) return pushItem('endDuty', event, END_DUTY)
  return pushItem('sendHosEvent', event, ANSWERS[hosType])
}

interface HosEvent {
  readonly driverId: Id
  readonly hosType: HosEventType
  /** Without it it's that of the tap. */
  readonly eventTime?: Time
}

/** Records events of several people at once, in their order. */
export const recordHosEvents =
  (events: readonly HosEvent[]): Sendable =>
  ({ state, now }) =>
    pushMultipleItems(
      events.map(({ eventTime = now, ...event }) =>
        createHosItem({ ...event, eventTime }, getActiveHosTypeId(state)),
      ),
    )
export const recordHosEvent = (hosType: HosEventType, people: readonly Id[], eventTime?: Time) =>
  recordHosEvents(people.map(driverId => ({ driverId, hosType, eventTime })))

/** For the driver, and for the helpers who do the same. */
const recordTogether =
  (hosType: HosEventType, helpers: Helpers, time?: Time): Sendable =>
  ({ state }) => {
    const driverId = getId(state)
    return driverId === undefined
      ? []
      : recordHosEvent(hosType, [driverId, ...helpers.map(({ id }) => id)], time)
  }

/** Records an event for the driver, and for the helpers if it's theirs too: duty only with their passwords. */
const recordForCrew =
  (hosType: HosEventType, time?: Time): Sendable =>
  ({ state, now }) => {
    const helpers = getHelpersFor(state, hosType)
    const isDuty = hosType === ON_DUTY || hosType === OFF_DUTY
    return isDuty && helpers.length > 0
      ? changeDutyOf(helpers, hosType, () => time ?? now)
      : recordTogether(hosType, helpers, time)
  }

interface RunningEvent {
  readonly end: keyof typeof ANSWERS
  /** Of some the company says how long they must last, or should. */
  readonly shortest?: {
    readonly getMinutes: (state: RootState) => number | undefined
    readonly isForced: (state: RootState) => boolean | undefined
    readonly warning: 'hours.remaining.force.break.limit.error' | 'hours.remaining.force.lunch.limit.error'
  }
}

/** What goes on until the driver ends it. */
const RUNNING_EVENTS: { readonly [Event in HosEventType]?: RunningEvent } = {
  [DRIVING_START]: { end: DRIVING_END },
  [WAIT_START]: { end: WAIT_END },
  [LUNCH_START]: {
    end: LUNCH_END,
    shortest: {
      getMinutes: getLunchTimeDurationMinutes,
      isForced: getForceLunchTime,
      warning: 'hours.remaining.force.lunch.limit.error',
    },
  },
  [BREAK_START]: {
    end: BREAK_END,
    shortest: {
      getMinutes: getBreakTimeDurationMinutes,
      isForced: getForceBreakTime,
      warning: 'hours.remaining.force.break.limit.error',
    },
  },
}

/** The countdown is over, or the driver didn't want to wait for it. Once it's recorded nothing is announced. */
export const recordAnnouncedEvent = ({ state }: Now): Sendable => {
  const status = getHosEvent(state)
  // The end of the working day may also follow at once.
  const time = hosCountdownPopupSelectors.isVisible(state) ? getTapTime(state) : undefined
  return [
    hosCountdownPopupActions.closePopUp(),
    status ? recordForCrew(status, time) : [],
    status && RUNNING_EVENTS[status]
      ? [startHOSPopupActions.savePopUpData({ isVisible: true, status }), updateHosTimer(time)]
      : [],
  ]
}

const endIfLongEnough = ({ state }: Now): Sendable => {
  const minutes = getHosTime(state)
  if (minutes < 1) return hint('driver.hos.minTimeAlert')
  const { status } = startHOSPopUpSelectors.getData(state)
  const running = status && RUNNING_EVENTS[status]
  const { getMinutes, isForced, warning } = running?.shortest ?? {}
  const isTooShort = minutes < (getMinutes?.(state) ?? 0)
  return [
    isTooShort && warning ? hint(warning) : [],
    isTooShort && isForced?.(state)
      ? []
      : [
          running ? recordTogether(running.end, getHelpersAt(state, status)) : [],
          startHOSPopupActions.closePopUp(),
        ],
  ]
}

/** The button of the dialog that shows the running event. Its minutes may be old by now. */
export const endRunningEvent: Sendable = [updateHosTimer(), endIfLongEnough]

/** Between two events at least a minute must pass. */
const unlessJustRecorded =
  (step: Sendable) =>
  ({ state, now }: Now): Sendable =>
    isOlderThanOneMinute(getLastStatusTime(state), Date.parse(now))
      ? step
      : hint('driver.hosEvent.elapsedTime.lessThanOneMinute')

/** The driver may still say no before the countdown ends. */
export const countDownToHosEvent = (hosEvent: HosEventType): Sendable =>
  unlessJustRecorded([announceHosEvent(hosEvent), hosCountdownPopupActions.showPopUp()])

/** The driver says yes to the end of the working day, which follows at once. */
export const confirmEndOfDuty = (isForHelpers = true): Sendable =>
  unlessJustRecorded(announceHosEvent(OFF_DUTY, isForHelpers))

/** The helpers' duty is next, also where a route goes on for a second day; then the start of the route. */
const goOnAtRoute: Sendable = ({ state }) => {
  const isUnderWay = hasStartedRoute(state)
  if (!isUnderWay && !isOnPage(state, 'RouteAtAGlancePage')) return []
  if (!allHelpersOnRouteAreInOnDuty(state)) return helperAssignmentPopupActions.showPopUp()
  return isUnderWay ? [] : countdownPopupActions.showPopUp()
}

/** The driver says yes to the start of the working day. */
export const startDuty: Sendable = [
  closeStartDutyPopup(),
  unlessJustRecorded([recordTogether(ON_DUTY, []), goOnAtRoute]),
]

export const HOS_CALLS: ReadonlySet<string> = new Set(['startDuty', 'endDuty', 'sendHosEvent'])
/** What still waits for the server is newer than its answer. */
function getUnsentSince({ state, now }: Now, driverId: Id): Time {
  const unsent = getNormalPriorityRequests(state).find(
    item => 'callName' in item && HOS_CALLS.has(item.callName) && item.args.driverId === driverId,
  )
  return String(unsent?.args.eventTime ?? now)
}

/** Asks after a login what the driver does. */
export const fetchDriverStatus: Sendable = moment => {
  const driverId = getId(moment.state)
  if (driverId === undefined) return []
  const unsentSince = getUnsentSince(moment, driverId)
  return requestApiCall(
    'fetchDriverStatus',
    { driverId, unsentSince, ignoreLoadingFeedback: true, isNeeded: true },
    FETCH_DRIVER_STATUS,
  )
}

const DAY_MS = 24 * 60 * 60_000
/** The driver may have begun the duty on another phone. */
export const fetchDutyStart: Sendable = ({ state, now }) => {
  const driverId = getId(state)
  if (driverId === undefined || !isDutyStartUnknown(state)) return []
  const beginDate = timeText(Date.parse(now) - DAY_MS)
  return requestApiCall(
    'fetchHosSummary',
    { driverId, beginDate, endDate: now, ignoreLoadingFeedback: true },
    FETCH_DUTY_START,
  )
}

/** Asks what the helpers of a route do: they may have been on duty, or at lunch, before this phone knew of them. */
export const fetchHelpersStatus = (moment: Now) =>
  getAllHelpers(moment.state).map(({ id: driverId, login }) =>
    requestApiCall(
      'fetchDriverStatus',
      { driverId, login, unsentSince: getUnsentSince(moment, driverId), ignoreLoadingFeedback: true },
      FETCH_HELPER_STATUS,
    ),
  )
