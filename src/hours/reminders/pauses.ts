import { RESUME_APP } from '../../calls/phone/actions'
import { services } from '../../calls/services'
import {
  getBreakTimeThresholdDurationMinutes,
  getLunchTimeThresholdDurationMinutes,
} from '../../configuration/selectors'
import { END_BREAK, END_LUNCH, START_DUTY } from '../../driver/actions'
import { noteReminder, type Pause } from '../../driver/localNotification/actions'
import { isOnDuty } from '../../driver/selectors'
import { LOAD } from '../../persistence/actions'
import { isLoggedIn } from '../../session/security/selectors'
import { next, race, read, send, wait } from '../../store/effects'
import type { RootState } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { NOTIFICATION_TYPE_ALERT, NOTIFICATION_TYPE_WARNING, notice } from '../../ui/notification/actions'

const MINUTE = 60_000
const EARLY = [60, 30, 15, 7]
const LATE = [10, 20, 30, 40, 50]

/** After how many minutes of work the driver is told of a pause that is due after `threshold` minutes. */
export const getReminderMinutes = (threshold: number): readonly number[] =>
  threshold > 0
    ? [
        ...EARLY.filter(minutes => minutes < threshold).map(minutes => threshold - minutes),
        threshold,
        ...LATE.map(minutes => threshold + minutes),
      ]
    : []

const getThreshold: Readonly<Record<Pause, (state: RootState) => number>> = {
  lunch: getLunchTimeThresholdDurationMinutes,
  break: getBreakTimeThresholdDurationMinutes,
}

/** One that comes late, because the phone slept, says how it is now. */
function createReminder(pause: Pause, minute: number, threshold: number, elapsed: number) {
  const phase = minute < threshold ? 'before' : minute === threshold ? 'onTime' : 'after'
  const time = phase === 'onTime' ? 0 : Math.round(Math.abs(threshold - elapsed / MINUTE))
  return notice(
    `hours.remaining.force.${pause}.limit.alert.${phase}`,
    phase === 'after' ? NOTIFICATION_TYPE_WARNING : NOTIFICATION_TYPE_ALERT,
    { time: String(time) },
  )
}

/**
 * Waits for points in time, which are in the state: a phone that sleeps, or ends the app, only delays a reminder. Of
 * several that are due by then the latest one is shown.
 */
function* remindOf(pause: Pause) {
  const { clock } = yield* services()
  while (true) {
    const running = (yield* read((state: RootState) => state.localNotification.reminders))[pause]
    if (!running) return
    const threshold = yield* read(getThreshold[pause])
    const minutes = getReminderMinutes(threshold)
    const elapsed = clock.now() - running.since
    const due = minutes.findLast(minute => minute * MINUTE <= elapsed)
    const coming = minutes.find(minute => minute * MINUTE > elapsed)
    if (due !== undefined && due > running.last) {
      yield* send(noteReminder(pause, due))
      // The day of the last one is over.
      const isOfToday = coming !== undefined || elapsed < (due + 10) * MINUTE
      const isAtWork = (yield* read(isLoggedIn)) && (yield* read(isOnDuty))
      if (isOfToday && isAtWork) yield* send(createReminder(pause, due, threshold, elapsed))
    }
    if (coming === undefined) return
    yield* race({ isTime: wait(coming * MINUTE - elapsed), isAwake: next(RESUME_APP) })
  }
}

const BEGINNINGS = [LOAD, START_DUTY.QUEUED, END_LUNCH.QUEUED, END_BREAK.QUEUED] as const

export const pauseRemindersRoutine = [
  latest(BEGINNINGS, () => remindOf('lunch')),
  latest(BEGINNINGS, () => remindOf('break')),
] satisfies Routine
