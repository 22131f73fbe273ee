import {
  getConfirmDeliveriesBeforeDepart,
  getMandatoryReasonForDelivery,
  getMandatoryReasonForPickup,
} from '../../configuration/selectors'
import { isOnDuty } from '../../driver/selectors'
import { deliveryDetailActions } from '../../route/actions'
import { calculateItemStatus, getRowId } from '../../route/itemChecking/itemStatus'
import { ORDER, STOP } from '../../route/recordKinds'
import type { Id, LineItem, Order } from '../../route/records'
import { hasDeliverySizes, hasPickupSizes } from '../../route/rules/sizes'
import {
  getActiveDetailLevel,
  getRawLineItems,
  getRawOrders,
  getSelectedStop,
  isDetails,
  isSelectedStopDone,
} from '../../route/selectors'
import type { Sendable } from '../../store/sendable'
import type { RootState } from '../../store/state'
import { pushNavigation, showPage } from '../../ui/actions'
import { hint } from '../../ui/notification/actions'
import { pickByIds } from '../../util/collections'
import { deliveryDetailSelectors } from '../selectors'
import type { PendingAction } from './pendingAction'

interface StopWithOrders {
  readonly orders?: readonly Id[]
}

/**
 * Those of a stop that the driver must say something of: all, or every delivery or pickup, which then needs a reason.
 * Their prices don't matter here: to read them for a whole group of stops takes long.
 */
function getItemsToCheck(state: RootState, stop: StopWithOrders): readonly (Order | LineItem)[] {
  const mustCheckAll = getConfirmDeliveriesBeforeDepart(state)
  const mustCheckDelivery = mustCheckAll || getMandatoryReasonForDelivery(state)
  const mustCheckPickup = getMandatoryReasonForPickup(state)
  const detailLevel = getActiveDetailLevel(state)
  // A stop that is known only as a whole has nothing to check.
  if (detailLevel === STOP || !(mustCheckDelivery || mustCheckPickup)) return []
  const orders = pickByIds<Order>(getRawOrders(state), stop.orders)
  const items =
    detailLevel === ORDER
      ? orders
      : orders.flatMap(({ lineItems }) => pickByIds<LineItem>(getRawLineItems(state), lineItems))
  return items.filter(item =>
    hasDeliverySizes(item) ? mustCheckDelivery : mustCheckAll || (mustCheckPickup && hasPickupSizes(item)),
  )
}

/** What was counted on another phone needn't be checked here again. */
export function getItemsLeftToCheck(state: RootState, stop: StopWithOrders): readonly (Order | LineItem)[] {
  const validations = deliveryDetailSelectors.getCurrentValidations(state)
  const detailLevel = getActiveDetailLevel(state)
  return getItemsToCheck(state, stop).filter(entity => {
    const row = { entity, rowId: getRowId(detailLevel, entity.id) }
    const isReported = entity.byPlan === false && !deliveryDetailSelectors.isUnreported(state, row.rowId)
    return !isReported && calculateItemStatus(row, validations) === 'UNTOUCHED'
  })
}

export const isEnoughChecked = (state: RootState, stop: StopWithOrders): boolean =>
  getItemsLeftToCheck(state, stop).length === 0

const isSelectedStopChecked = (state: RootState) => isEnoughChecked(state, getSelectedStop(state))

/** Goods change hands where the driver is, not where the driver only looks. */
export const shouldEnableDeliverButton = (state: RootState): boolean =>
  isOnDuty(state) && !isDetails(state) && isSelectedStopChecked(state)

/** What keeps the driver from delivering. */
export const explainDelivery: Sendable = ({ state }) => {
  if (isSelectedStopDone(state)) return hint('order.error.cannotChangeDeliveryCompleted')
  // There stands what comes first: the arrival, or the duty.
  if (isDetails(state) || !isOnDuty(state)) return showPage('StopArrivalDetailsPage')
  // A folded order looks done as soon as one of its items was changed.
  return [deliveryDetailActions.expandAll(), hint('driver.deliveryDetail.unchecked')]
}

export const goodsToCheck: PendingAction = {
  name: 'destailAllItems',
  label: 'driver.deliveredproducts',
  open: pushNavigation('StopArrivalItemDetailsPage'),
  isNeeded: state => getItemsToCheck(state, getSelectedStop(state)).length > 0,
  isDone: isSelectedStopChecked,
}
