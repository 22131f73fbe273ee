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
import { deliveryDetailActions } from '../../route/actions'
import type { ItemCheckingRow, ItemRow } from '../../route/itemChecking/rows'
import { BRAND, SKU } from '../../route/recordKinds'
import { hasDeliverySizes } from '../../route/rules/sizes'
import type { Sendable } from '../../store/sendable'
import type { Now, RootState } from '../../store/state'
import { latest, type Routine } from '../../store/watch'
import { popNavigation, pushNavigation } from '../../ui/actions'
import { deliveryDetailSelectors } from '../selectors'

/** The row with only those of its items that are meant, if there are any: many are checked as fast as one. */
function narrow(row: ItemCheckingRow, isMeant: (item: ItemRow) => boolean): readonly ItemCheckingRow[] {
  if (!('items' in row)) return isMeant(row) ? [row] : []
  const items = Object.entries(row.items).filter(([, item]) => isMeant(item))
  return items.length > 0 ? [{ ...row, items: Object.fromEntries(items) }] : []
}

export const getUnchecked = (state: RootState, row: ItemCheckingRow): readonly ItemCheckingRow[] =>
  narrow(row, item => deliveryDetailSelectors.getItemStatus(state, { item }) === 'UNTOUCHED')

/** Who refuses a brand or a product still gives back the empties and the broken goods of it. */
function getRefused(_: RootState, row: ItemCheckingRow): readonly ItemCheckingRow[] {
  if (row.type !== BRAND && row.type !== SKU) return [row]
  const brought = narrow(row, ({ entity }) => hasDeliverySizes(entity))
  return brought.length > 0 ? brought : [row]
}

/** What the driver gives a reason for: where, of which row, and what follows for which of its items. */
const QUESTIONS = {
  delivered: {
    page: 'DeliveryReasonsSelectionPage',
    reasons: deliveryReasonsActions,
    selectors: deliveryReasonsSelectors,
    keepRow: deliveryDetailActions.changeItemBeingDelivered,
    getRow: deliveryDetailSelectors.getItemOrGroupBeingDelivered,
    getConcerned: getUnchecked,
    record: deliveryDetailActions.deliveryItem,
    recordWithout: deliveryDetailActions.validateItem,
  },
  pickedUp: {
    page: 'PickupReasonsSelectionPage',
    reasons: pickupReasonsActions,
    selectors: pickupReasonsSelectors,
    keepRow: deliveryDetailActions.changeItemBeingPickedUp,
    getRow: deliveryDetailSelectors.getItemOrGroupBeingPickedUp,
    getConcerned: getUnchecked,
    record: deliveryDetailActions.pickupItem,
    recordWithout: deliveryDetailActions.validateItem,
  },
  refused: {
    page: 'OrderNotDeliveredReasonSelectionPage',
    reasons: orderNotDeliveredReasonsActions,
    selectors: orderNotDeliveredReasonsSelectors,
    keepRow: deliveryDetailActions.changeItemBeingCanceled,
    getRow: deliveryDetailSelectors.getItemBeingCanceled,
    getConcerned: getRefused,
    record: deliveryDetailActions.removeItem,
    recordWithout: deliveryDetailActions.removeItem,
  },
} as const

/** Where the office has given no reasons, none is asked for. */
export const askForItemReason =
  (question: keyof typeof QUESTIONS, row: ItemCheckingRow): Sendable =>
  ({ state }) => {
    const { page, reasons, selectors, keepRow, getConcerned, recordWithout } = QUESTIONS[question]
    if (selectors.getItemsWithSelection(state).length === 0) {
      return getConcerned(state, row).map(concerned => recordWithout(concerned))
    }
    // The driver may have gone back last time without an answer.
    return [reasons.resetReducerState(), keepRow(row), pushNavigation(page)]
  }

export const itemReasonRoutine: Routine = Object.values(QUESTIONS).map(
  ({ reasons, selectors, getRow, getConcerned, record }) =>
    latest(reasons.FINISH_ITEM_SELECTING, () => ({ state }: Now) => {
      const row = getRow(state)
      const reason = selectors.getSelectedItemId(state)
      if (!row || reason === undefined) return
      const records = getConcerned(state, row).map(concerned => record(concerned, reason))
      return [popNavigation(), records, reasons.resetReducerState()]
    }),
)
