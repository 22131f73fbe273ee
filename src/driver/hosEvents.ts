import { pushItem } from '../calls/queue/actions'
import {
  getActiveHosTypeId,
  getBreakTimeDurationMinutes,
  getForceBreakTime,
  getForceLunchTime,
  getLunchTimeDurationMinutes,
} from '../configuration/selectors'
import type { HosEventType } from '../server/operations/hoursOfService'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import {
  closeStartDutyPopup,
  countdownPopupActions,
  hosCountdownPopupActions,
  startHOSPopupActions,
} from '../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../ui/notification/actions'
import { getHosTime, isOnPage, startHOSPopUpSelectors } from '../ui/selectors'
import { isOlderThanOneMinute } from '../util/dates'
import {
  announceHosEvent,
  END_BREAK,
  END_DUTY,
  END_HOS,
  END_LUNCH,
  START_BREAK,
  START_DUTY,
  START_HOS,
  START_LUNCH,
} from './actions'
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
} from './constants'
import { getHosEvent, getId, getLastStatusTime } from './selectors'

type Step = Sendable<RootState>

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

/** Records the event for the driver, with the time of the tap. */
const recordHosEvent =
  (hosType: HosEventType) =>
  ({ state, now }: Now): Step => {
    const driverId = getId(state)
    if (driverId === undefined) return []
    const event = { driverId, hosType, eventTime: now }
    if (hosType === ON_DUTY) {
      return pushItem('startDuty', { ...event, hoursOfServiceTypeId: getActiveHosTypeId(state) }, START_DUTY)
    }
    if (hosType === OFF_DUTY) return pushItem('endDuty', event, END_DUTY)
    return pushItem('sendHosEvent', event, ANSWERS[hosType])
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

/** The countdown is over, or the driver didn't want to wait for it. */
export const recordAnnouncedEvent = ({ state }: Now): Step => {
  const status = getHosEvent(state)
  // The countdown may end in the moment of the tap.
  const isRecorded = status === state.driver.status
  return [
    hosCountdownPopupActions.closePopUp(),
    status && !isRecorded ? recordHosEvent(status) : [],
    status && !isRecorded && RUNNING_EVENTS[status]
      ? startHOSPopupActions.savePopUpData({ isVisible: true, status })
      : [],
  ]
}

/** The button of the dialog that shows the running event. */
export const endRunningEvent = ({ state }: Now): Step => {
  const minutes = getHosTime(state)
  if (minutes < 1) return notice('driver.hos.minTimeAlert', NOTIFICATION_TYPE_ERROR)
  const { status } = startHOSPopUpSelectors.getData(state)
  const running = status && RUNNING_EVENTS[status]
  const { getMinutes, isForced, warning } = running?.shortest ?? {}
  const isTooShort = minutes < (getMinutes?.(state) ?? 0)
  return [
    isTooShort && warning ? notice(warning, NOTIFICATION_TYPE_ERROR) : [],
    isTooShort && isForced?.(state)
      ? []
      : [running ? recordHosEvent(running.end) : [], startHOSPopupActions.closePopUp()],
  ]
}

/** Between two events at least a minute must pass. */
const unlessJustRecorded =
  (step: Step) =>
  ({ state, now }: Now): Step =>
    isOlderThanOneMinute(getLastStatusTime(state), Date.parse(now))
      ? step
      : notice('driver.hosEvent.elapsedTime.lessThanOneMinute', NOTIFICATION_TYPE_ERROR)

/** The driver may still say no before the countdown ends. */
export const countDownToHosEvent = (hosEvent: HosEventType): Step =>
  unlessJustRecorded([announceHosEvent(hosEvent), hosCountdownPopupActions.showPopUp()])

/** The driver says yes to the end of the working day, which follows at once. */
export const confirmEndOfDuty: Step = unlessJustRecorded(announceHosEvent(OFF_DUTY))

/** The driver says yes to the start of the working day: before the route, that begins too. */
export const startDuty: Step = [
  closeStartDutyPopup(),
  unlessJustRecorded([
    recordHosEvent(ON_DUTY),
    ({ state }) => (isOnPage(state, 'RouteAtAGlancePage') ? countdownPopupActions.showPopUp() : undefined),
  ]),
]
