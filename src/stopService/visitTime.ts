import { read, send, until } from '../store/effects'
import type { RootState } from '../store/state'
import type { Flow } from '../store/steps'
import { rescheduleStopPopupActions } from '../ui/actions'
import { rescheduleStopPopupSelectors } from '../ui/selectors'

/** Has the driver say from when on the customer wants a visit that is to come, as "16:30:00". Often nobody knows. */
export function* askForVisitTime(): Flow<string | undefined> {
  yield* send(rescheduleStopPopupActions.showPopUp())
  yield* until((state: RootState) => !rescheduleStopPopupSelectors.isVisible(state))
  const { rescheduleTimestamp } = yield* read(rescheduleStopPopupSelectors.getData)
  return rescheduleTimestamp || undefined
}
