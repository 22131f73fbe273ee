/*
 * Removes a notice once its duration is over; a newer notice starts the wait anew.
 */
import { wait } from '../../store/effects'
import { latest, type Routine } from '../../store/watch'
import { REQUEST_NOTIFICATION, removeNotification } from './actions'

export const notificationRoutine = [
  latest(REQUEST_NOTIFICATION, function* ({ payload }) {
    yield* wait(payload.duration)
    return removeNotification()
  }),
] satisfies Routine
