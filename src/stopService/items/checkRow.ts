import { getMandatoryReasonForDelivery, getMandatoryReasonForPickup } from '../../configuration/selectors'
import { checkPricesAfterToggleItem, deliveryDetailActions } from '../../route/actions'
import { calculateMultipleItemsStatus } from '../../route/itemChecking/itemStatus'
import type { ItemCheckingRow } from '../../route/itemChecking/rows'
import { ORDER } from '../../route/recordKinds'
import { isCountedOtherwise } from '../../route/rules/deliveryOutcome'
import { hasDeliverySizes, hasPickupSizes } from '../../route/rules/sizes'
import {
  getActiveDetailLevel,
  getLineItemCalculatedPrices,
  getOrderCalculatedPrices,
  isSelectedStopDone,
} from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import { hint } from '../../ui/notification/actions'
import { deliveryDetailSelectors, getSelectedStopItems } from '../selectors'
import { askForItemReason, getItems, getUncheckedItems } from './itemReasons'

const { validateItem } = deliveryDetailActions

/** A tap on the mark of an order or item: it's delivered as planned, or no longer checked. */
export const checkRow =
  (row: ItemCheckingRow): Sendable =>
  ({ state }) => {
    if (isSelectedStopDone(state)) {
      return hint('order.error.cannotChangeDeliveryCompleted')
    }
    // Rows are copies: another app may have counted a moment ago. An edit has a price of its own, even one to the plan.
    const getNewPrices =
      getActiveDetailLevel(state) === ORDER ? getOrderCalculatedPrices : getLineItemCalculatedPrices
    const changed = new Set(
      getSelectedStopItems(state).flatMap(({ rowId, entity }) =>
        isCountedOtherwise(entity) || entity.id in getNewPrices(state) ? rowId : [],
      ),
    )
    // Of an order that is half checked only the rest is: what was counted or refused stays.
    const rest = getUncheckedItems(state, row)
    if (rest.length > 0) {
      if (getMandatoryReasonForDelivery(state) && rest.some(({ entity }) => hasDeliverySizes(entity))) {
        return askForItemReason('delivered', row)
      }
      if (getMandatoryReasonForPickup(state) && rest.some(({ entity }) => hasPickupSizes(entity))) {
        return askForItemReason('pickedUp', row)
      }
      return rest.map(item => [
        changed.has(item.rowId) ? checkPricesAfterToggleItem(item) : [],
        validateItem(item),
      ])
    }
    const validations = deliveryDetailSelectors.getCurrentValidations(state)
    const status = calculateMultipleItemsStatus(getItems(row), validations)
    const hasNewPrice =
      status === 'REMOVED' || status === 'EDITED' || getItems(row).some(({ rowId }) => changed.has(rowId))
    return [hasNewPrice ? checkPricesAfterToggleItem(row) : [], validateItem(row)]
  }
