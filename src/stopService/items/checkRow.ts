import { getMandatoryReasonForDelivery, getMandatoryReasonForPickup } from '../../configuration/selectors'
import { checkPricesAfterToggleItem, deliveryDetailActions } from '../../route/actions'
import { getItems, type ItemCheckingRow } from '../../route/itemChecking/rows'
import { hasDeliverySizes, hasPickupSizes } from '../../route/rules/sizes'
import { isSelectedStopDone } from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import { hint } from '../../ui/notification/actions'
import { askForItemReason, getUnchecked } from './itemReasons'

const { validateItem } = deliveryDetailActions

/** A tap on the mark of an order or item: it's delivered as planned, or no longer checked. */
export const checkRow =
  (row: ItemCheckingRow): Sendable =>
  ({ state }) => {
    if (isSelectedStopDone(state)) {
      return hint('order.error.cannotChangeDeliveryCompleted')
    }
    // Of an order that is half checked only the rest is: what was counted or refused stays.
    const unchecked = getUnchecked(state, row)
    const rest = unchecked.flatMap(getItems)
    if (getMandatoryReasonForDelivery(state) && rest.some(({ entity }) => hasDeliverySizes(entity))) {
      return askForItemReason('delivered', row)
    }
    if (getMandatoryReasonForPickup(state) && rest.some(({ entity }) => hasPickupSizes(entity))) {
      return askForItemReason('pickedUp', row)
    }
    return (unchecked.length > 0 ? unchecked : [row]).map(each => [
      checkPricesAfterToggleItem(each),
      validateItem(each),
    ])
  }
