import type { PhoneCallArgs } from '../../platform/phone/calls'
import { type ActionType, action } from '../../store/action'
import { createRequestActionSet } from '../../store/requestActionSet'

type NoticeArgs<Name extends 'schedule' | 'scheduleNow' | 'remove'> = PhoneCallArgs<'LocalNotification', Name>

export const SCHEDULE = createRequestActionSet<NoticeArgs<'schedule'>, unknown>(
  'localNotification',
  'SCHEDULE',
)
export const SCHEDULE_NOW = createRequestActionSet<NoticeArgs<'scheduleNow'>, unknown>(
  'localNotification',
  'SCHEDULE_NOW',
)
export const REMOVE = createRequestActionSet<NoticeArgs<'remove'>, unknown>('localNotification', 'REMOVE')

/** What the driver should not forget while at work. */
export type Pause = 'lunch' | 'break'

export const REMINDED = 'localNotification/REMINDED' as ActionType<{
  readonly pause: Pause
  readonly minute: number
}>
export const noteReminder = action(REMINDED, (pause: Pause, minute: number) => ({ pause, minute }))
