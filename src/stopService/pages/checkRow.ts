import type { RootState } from '../../app/modules'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../app/notification/actions'
import { getMandatoryReasonForDelivery, getMandatoryReasonForPickup } from '../../configuration/selectors'
import type { ItemCheckingRow } from '../../fragments/itemChecking'
import { checkPricesAfterToggleItem, deliveryDetailActions } from '../../route/actions'
import { calculateItemStatus, calculateMultipleItemsStatus } from '../../route/rules/itemStatus'
import { hasDeliverySizes, hasPickupSizes } from '../../route/rules/sizes'
import { isSelectedStopDone } from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import { deliveryDetailSelectors } from '../selectors'
import { askForReason } from './itemReasons'

const { validateItem } = deliveryDetailActions

/** A tap on the mark of an order or item: it's delivered as planned, or no longer checked. */
export const checkRow =
  (row: ItemCheckingRow): Sendable<RootState> =>
  ({ state }) => {
    if (isSelectedStopDone(state)) {
      return notice('order.error.cannotChangeDeliveryCompleted', NOTIFICATION_TYPE_ERROR)
    }
    const validations = deliveryDetailSelectors.getCurrentValidations(state)
    const items = 'items' in row ? Object.values(row.items) : [row]
    const status = calculateMultipleItemsStatus(items, validations)
    if (status === 'UNTOUCHED') {
      if (hasDeliverySizes(row.entity) && getMandatoryReasonForDelivery(state)) {
        return askForReason('delivered', row)
      }
      if (hasPickupSizes(row.entity) && getMandatoryReasonForPickup(state)) {
        return askForReason('pickedUp', row)
      }
      return validateItem(row)
    }
    // Of an order that is half checked only the rest is: what was counted or refused stays.
    const rest = items.filter(item => calculateItemStatus(item, validations) === 'UNTOUCHED')
    if (rest.length > 0) return rest.map(item => validateItem(item))
    const hasNewPrice = status === 'REMOVED' || status === 'EDITED'
    return [hasNewPrice ? checkPricesAfterToggleItem(row) : [], validateItem(row)]
  }
