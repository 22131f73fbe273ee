import { requestPluginCall } from '../../calls/phone/actions'
import { FETCH_HOS_SERVICE_TYPE_DAYS_LIST, FETCH_HOS_SERVICE_TYPE_LIST } from '../../configuration/actions'
import { getAllowLunchAppointment, getLunchTimeThresholdDurationMinutes } from '../../configuration/selectors'
import { END_DUTY, FETCH_DRIVER_STATUS, START_DUTY, START_LUNCH } from '../../driver/actions'
import { ON_DUTY } from '../../driver/constants'
import { REMOVE, SCHEDULE, SCHEDULE_NOW } from '../../driver/localNotification/actions'
import {
  getId,
  getLastLunchStatusTime,
  getLastStatusTime,
  getOnDutyTimeDurationMinutes,
  getStatus,
} from '../../driver/selectors'
import { i18nNativeResources } from '../../i18n/nativeResources'
import {
  LOCAL_NOTIFICATION,
  LOCAL_NOTIFICATION_REMOVE,
  LOCAL_NOTIFICATION_SCHEDULE,
  LOCAL_NOTIFICATION_SCHEDULE_NOW,
} from '../../platform/phone/calls'
import type { Id } from '../../server/records'
import { LOGIN_OFFLINE, LOGOUT } from '../../session/security/actions'
import type { Sendable } from '../../store/sendable'
import type { Now } from '../../store/state'
import { every, latest, type Routine } from '../../store/watch'
import { getDiffBetweenDatesInMinutes } from '../../util/dates'

const LOCAL_NOTIFICATION_ID = {
  LUNCH_ON_TIME: 'lunchNotificationOnTimeId',
  LUNCH_OFF_DUTY: 'lunchNotificationOffDutyId',
  REGISTER_OFF_DUTY: 'offDutyNotificationId',
} as const
type PhoneNotice = keyof typeof LOCAL_NOTIFICATION_ID

/** The phone shows it by itself, also when the app is closed by then. The same one again takes its place. */
const schedule = (notice: PhoneNotice, minutes: number): Sendable =>
  minutes > 0
    ? requestPluginCall(
        LOCAL_NOTIFICATION,
        LOCAL_NOTIFICATION_SCHEDULE,
        {
          id: LOCAL_NOTIFICATION_ID[notice],
          text: i18nNativeResources[notice],
          type: 'minute',
          value: String(minutes),
        },
        SCHEDULE,
      )
    : []

const remove = (notice: PhoneNotice) =>
  requestPluginCall(
    LOCAL_NOTIFICATION,
    LOCAL_NOTIFICATION_REMOVE,
    { id: LOCAL_NOTIFICATION_ID[notice] },
    REMOVE,
  )

/** As far as the rules for the working hours are known. */
const scheduleForDuty = ({ state, now }: Now): Sendable => {
  if (getStatus(state) !== ON_DUTY) return []
  const minutesOnDuty = getDiffBetweenDatesInMinutes(getLastStatusTime(state), now)
  const longestDuty = getOnDutyTimeDurationMinutes(state)
  const untilLunch = getLunchTimeThresholdDurationMinutes(state)
  return [
    longestDuty > 0 ? schedule('REGISTER_OFF_DUTY', longestDuty + untilLunch - minutesOnDuty) : [],
    schedule('LUNCH_ON_TIME', untilLunch - minutesOnDuty),
  ]
}

/** A duty may end on the day after its lunch. */
const LONGEST_SINCE_LUNCH_MINUTES = 16 * 60

const tellOfMissingLunch = ({ state, now }: Now): Sendable => {
  const sinceLunch = getDiffBetweenDatesInMinutes(getLastLunchStatusTime(state), now)
  if (!getAllowLunchAppointment(state) || sinceLunch < LONGEST_SINCE_LUNCH_MINUTES) return []
  return requestPluginCall(
    LOCAL_NOTIFICATION,
    LOCAL_NOTIFICATION_SCHEDULE_NOW,
    { id: LOCAL_NOTIFICATION_ID.LUNCH_OFF_DUTY, text: i18nNativeResources.LUNCH_OFF_DUTY },
    SCHEDULE_NOW,
  )
}

/** A helper may go home earlier: the driver's notices stay. */
const followEndOfDuty =
  (driverId: Id): Sendable =>
  ({ state }) =>
    driverId === getId(state)
      ? [tellOfMissingLunch, remove('LUNCH_ON_TIME'), remove('REGISTER_OFF_DUTY')]
      : []

/** An event counts when it's queued: without a network it's sent again and again. */
export const phoneNoticesRoutine = [
  latest(
    [
      START_DUTY.QUEUED,
      FETCH_DRIVER_STATUS.SUCCEEDED,
      FETCH_HOS_SERVICE_TYPE_LIST.SUCCEEDED,
      FETCH_HOS_SERVICE_TYPE_DAYS_LIST.SUCCEEDED,
      LOGIN_OFFLINE,
    ],
    () => scheduleForDuty,
  ),
  every(END_DUTY.QUEUED, ({ payload }) => followEndOfDuty(payload.args.driverId)),
  every([START_LUNCH.QUEUED, LOGOUT.REQUESTED], () => remove('LUNCH_ON_TIME')),
  every(LOGOUT.SUCCEEDED, () => remove('REGISTER_OFF_DUTY')),
] satisfies Routine
