import { requestApiCall } from '../calls/connectivity/actions'
import { isPending } from '../calls/connectivity/selectors'
import { pushItem } from '../calls/queue/actions'
import type { TextKey } from '../i18n/messages'
import { ADD_ORDER, checkIfQuantityProductsIsZero } from '../route/actions'
import { assignOfflineOrderIds } from '../route/entities/phoneRecords'
import { CONSOLIDATION_TYPE, findBillingAppliedRule } from '../route/rules/billingRules'
import {
  getActiveRouteId,
  getCurrentOrderClass,
  getCurrentPaymentMethod,
  getReportBillingAppliedRules,
  getSelectedStopKeyFromReducer,
  getSelectedStopLocation,
  getSelectedStopServerId,
  getShoppingCartItems,
  getShoppingCartTotal,
  isOrderClassMissing,
  isPickupOrder,
  type ShoppingCartItem,
  shouldEnableAddOrderButton,
} from '../route/selectors'
import type { NewOrder } from '../server/operations/orders'
import { orderWithKeyEnabled } from '../session/featureToggle/selectors'
import type { Sendable } from '../store/sendable'
import type { RootState } from '../store/state'
import { resetSelectedSkuPickup } from '../ui/actions'
import { hint } from '../ui/notification/actions'
import { createOrder } from './createOrder'

const toLine = ({ id, quantities, unitPrice, totalPrice }: ShoppingCartItem, isPickup: boolean) => ({
  sku: { id },
  unitPrice,
  totalPrice,
  ...Object.fromEntries(
    quantities.flatMap(({ slot, quantity, unit }) => [
      [`${isPickup ? 'plannedPickupSize' : 'plannedSize'}${slot}`, quantity],
      [`size${slot}AliasConfig`, unit],
    ]),
  ),
})

function buildOrder(state: RootState): NewOrder {
  const isPickup = isPickupOrder(state)
  const lines = getShoppingCartItems(state).map(item => toLine(item, isPickup))
  const orderClass = getCurrentOrderClass(state)
  const { id: paymentMethodId } = getCurrentPaymentMethod(state)
  return {
    ...createOrder(lines, ['plannedSize', 'plannedPickupSize'], orderWithKeyEnabled(state)),
    ...(orderClass.id !== undefined && { orderClass: { ...orderClass, id: orderClass.id } }),
    ...(paymentMethodId !== undefined && { paymentMethod: { id: paymentMethodId } }),
  }
}

/** Where an order counts as credit, the customer may have a limit. */
function isAboveCreditLimit(state: RootState, order: NewOrder): boolean {
  const { creditLimit = 0 } = getSelectedStopLocation(state)
  const totalPrice = getShoppingCartTotal(state)
  if (creditLimit <= 0 || totalPrice <= creditLimit) return false
  const orderClass = getCurrentOrderClass(state)
  const rule = findBillingAppliedRule({
    billingAppliedRules: getReportBillingAppliedRules(state),
    order: { ...order, totalPrice, orderClass },
    orderClass,
    isNewOrder: true,
  })
  return rule?.consolidation === CONSOLIDATION_TYPE.CREDIT
}

function findObstacle(state: RootState): TextKey {
  if (isOrderClassMissing(state)) return 'driver.new.order.classMissing'
  const faults = getShoppingCartItems(state).map(({ fault }) => fault)
  if (faults.includes('isTooMuch')) return 'driver.new.order.tooMuch'
  return faults.includes('hasNoPrice')
    ? 'driver.new.order.noPrice'
    : 'driver.select.quantity.products.validity'
}

/** Makes an order of the cart, or says what's missing. */
export const confirmOrder: Sendable = ({ state }) => {
  if (!shouldEnableAddOrderButton(state)) {
    return [hint(findObstacle(state)), checkIfQuantityProductsIsZero(true)]
  }
  const order = buildOrder(state)
  if (isAboveCreditLimit(state, order)) return hint('driver.error.creditlimit')
  const routeId = getActiveRouteId(state)
  const stopKey = getSelectedStopKeyFromReducer(state)
  if (routeId === undefined || !stopKey) return
  const args = {
    routeId,
    stopKey,
    stopId: getSelectedStopServerId(state),
    orderWithKeyEnabled: orderWithKeyEnabled(state),
    lineItemsIdsChanged: order.lineItems.map(({ sku }) => sku.id),
  }
  // The server is slow, and the driver taps again. What's queued is taken at once.
  if (!args.orderWithKeyEnabled && isPending(state, 'addOrder')) return
  return [
    ...(args.orderWithKeyEnabled
      ? assignOfflineOrderIds(state.route.entities, [order]).map(withIds =>
          pushItem('addOrder', { ...args, order: withIds }, ADD_ORDER),
        )
      : [requestApiCall('addOrder', { ...args, order }, ADD_ORDER)]),
    resetSelectedSkuPickup(),
  ]
}
