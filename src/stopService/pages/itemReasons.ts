import type { RootState } from '../../app/modules'
import { popNavigation, pushNavigation } from '../../app/ui/actions'
import {
  deliveryReasonsActions,
  orderNotDeliveredReasonsActions,
  pickupReasonsActions,
} from '../../configuration/actions'
import {
  deliveryReasonsSelectors,
  orderNotDeliveredReasonsSelectors,
  pickupReasonsSelectors,
} from '../../configuration/selectors'
import type { ItemCheckingRow } from '../../fragments/itemChecking'
import { deliveryDetailActions } from '../../route/actions'
import type { Moment, Sendable } from '../../store/sendable'
import { latest, type Routine } from '../../store/watch'
import { deliveryDetailSelectors } from '../selectors'

/** What the driver gives a reason for: where, of which row, and what follows. */
const QUESTIONS = {
  delivered: {
    page: 'DeliveryReasonsSelectionPage',
    reasons: deliveryReasonsActions,
    getReason: deliveryReasonsSelectors.getSelectedItemId,
    keepRow: deliveryDetailActions.changeItemBeingDelivered,
    getRow: deliveryDetailSelectors.getItemOrGroupBeingDelivered,
    record: deliveryDetailActions.deliveryItem,
  },
  pickedUp: {
    page: 'PickupReasonsSelectionPage',
    reasons: pickupReasonsActions,
    getReason: pickupReasonsSelectors.getSelectedItemId,
    keepRow: deliveryDetailActions.changeItemBeingPickedUp,
    getRow: deliveryDetailSelectors.getItemOrGroupBeingPickedUp,
    record: deliveryDetailActions.pickupItem,
  },
  refused: {
    page: 'OrderNotDeliveredReasonSelectionPage',
    reasons: orderNotDeliveredReasonsActions,
    getReason: orderNotDeliveredReasonsSelectors.getSelectedItemId,
    keepRow: deliveryDetailActions.changeItemBeingCanceled,
    getRow: deliveryDetailSelectors.getItemBeingCanceled,
    record: deliveryDetailActions.removeItem,
  },
} as const

export function askForReason(question: keyof typeof QUESTIONS, row: ItemCheckingRow): Sendable<RootState> {
  const { page, reasons, keepRow } = QUESTIONS[question]
  // The driver may have gone back last time without an answer.
  return [reasons.resetReducerState(), keepRow(row), pushNavigation(page)]
}

export const itemReasonRoutine: Routine = Object.values(QUESTIONS).map(
  ({ reasons, getReason, getRow, record }) =>
    latest(reasons.FINISH_ITEM_SELECTING, () => ({ state }: Moment<RootState>) => {
      const row = getRow(state)
      const reason = getReason(state)
      if (!row || reason === undefined) return
      return [popNavigation(), record(row, reason), reasons.resetReducerState()]
    }),
)
