import { pushItem } from '../calls/queue/actions'
import { ADD_ORDER } from '../route/actions'
import { assignOfflineOrderIds } from '../route/entities/phoneRecords'
import { mapSizes } from '../route/rules/sizes'
import { getUnitSlot, splitIntoPackages, toSlotUnits } from '../route/rules/units'
import {
  getActiveRouteId,
  getPickupLineItemsDifferencesGrouped,
  getSelectedStopKeyFromReducer,
  getSelectedStopServerId,
} from '../route/selectors'
import { orderWithKeyEnabled } from '../session/featureToggle/selectors'
import type { StopWrite } from '../stopService/departure/departure'
import { subtract } from '../util/decimal'
import { createOrder } from './createOrder'
import { reportQuantities } from './newOrderReport'

type Differences = ReturnType<typeof getPickupLineItemsDifferencesGrouped>
type Difference = Differences['exceedingItems'][number]

/** What came too much or too little, in packages and loose pieces. */
function toLine(row: Difference, kind: 'actualSize' | 'actualPickupSize') {
  const { sku, size1Alias, size2Alias } = row.currentItem
  const { packages, loose } = splitIntoPackages(Math.abs(subtract(row.collected, row.expected)), sku)
  const packageSlot = getUnitSlot(size1Alias) ?? 1
  const looseSlot = getUnitSlot(size2Alias)
  return {
    sku: { id: row.id },
    totalPrice: 0,
    ...toSlotUnits({ baseUnit: size1Alias, secondaryUnit: size2Alias }),
    ...mapSizes([kind], (_, slot) => (slot === packageSlot ? packages : slot === looseSlot ? loose : 0)),
  }
}

/** Pickups that came otherwise than expected become orders: what was too much is picked up, what's missing delivered. */
export const pickupOrders: StopWrite = state => {
  const routeId = getActiveRouteId(state)
  const stopKey = getSelectedStopKeyFromReducer(state)
  if (routeId === undefined || !stopKey) return []
  const withKeys = orderWithKeyEnabled(state)
  const { exceedingItems, missingItems } = getPickupLineItemsDifferencesGrouped(state)
  const toOrder = (rows: readonly Difference[], kind: 'actualSize' | 'actualPickupSize') =>
    rows.length > 0
      ? createOrder(
          rows.map(row => toLine(row, kind)),
          [kind === 'actualSize' ? 'plannedSize' : 'plannedPickupSize', kind],
          withKeys,
        )
      : []
  const orders = [toOrder(exceedingItems, 'actualPickupSize'), toOrder(missingItems, 'actualSize')].flat()
  if (orders.length === 0) return []
  // Where orders have no keys the server takes ids for its own.
  const made = withKeys ? assignOfflineOrderIds(state.route.entities, orders) : orders
  return made.flatMap(order => [
    pushItem(
      'addOrder',
      {
        routeId,
        stopKey,
        stopId: getSelectedStopServerId(state),
        order,
        orderWithKeyEnabled: withKeys,
        lineItemsIdsChanged: order.lineItems.map(({ sku }) => sku.id),
        keepInPage: true,
        isReported: withKeys,
      },
      ADD_ORDER,
    ),
    ...(withKeys ? reportQuantities(order, withKeys) : []),
  ])
}
