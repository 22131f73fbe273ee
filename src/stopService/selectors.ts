import { createSelector } from 'reselect'
import { getRowId } from '../route/itemChecking/itemStatus'
import type { CheckedItem } from '../route/itemChecking/rows'
import {
  getActiveDetailLevel,
  getActiveStops,
  getSelectedStop,
  getSelectedStopKeys,
  getSelectedStopLineItems,
  getSelectedStopOrders,
  hasDeliveredItemsFromSelectedStop,
} from '../route/selectors'
import { createCheckedItems } from '../route/selectors/goods/checkedItems'
import type { GroupedStop } from '../route/selectors/stops/stopRows'
import { stopField } from '../route/selectors/tables/read'
import type { RootState } from '../store/state'
import { groupBy } from '../util/collections'

/** The stops of the selected row: several, when different trucks serve the location. */
export const getSelectedStopsUnmerged = createSelector(
  [getSelectedStopKeys, getActiveStops],
  (selectedKeys, stops) => stops.filter(({ key }) => selectedKeys.includes(key)),
)

/** The orders of the selected stop, each with its line items. */
export const getSelectedStopOrdersWithItems = createSelector(
  [getSelectedStopOrders, getSelectedStopLineItems],
  (orders, lineItems) => {
    const itemsOf = groupBy(lineItems, ({ orderId }) => orderId)
    return orders.map(order => ({ order, lineItems: itemsOf.get(order.id) ?? [] }))
  },
)

/** What is checked there, by what is known of the goods: lines, orders, or stops as a whole. */
export const getSelectedStopItems = createSelector(
  [getActiveDetailLevel, getSelectedStopsUnmerged, getSelectedStopOrders, getSelectedStopLineItems],
  (type, stops, orders, lineItems) => {
    const entities = { STOP: stops, ORDER: orders, LINE_ITEM: lineItems }[type]
    return entities.map(
      (entity): CheckedItem<(typeof entities)[number]> => ({
        entity,
        type,
        rowId: getRowId(type, entity.id),
      }),
    )
  },
)

/** The office has added goods since all were delivered: they go as planned, unless the driver says otherwise. */
export const hasGoodsSinceDelivery = (state: RootState): boolean =>
  hasDeliveredItemsFromSelectedStop(state) && getSelectedStopItems(state).some(({ entity }) => entity.byPlan)

export const deliveryDetailSelectors = createCheckedItems(stopField('deliveryDetail'), {
  getStops: createSelector([getSelectedStop], (stop): readonly GroupedStop[] =>
    stop.id ? [stop as GroupedStop] : [],
  ),
  getOrders: getSelectedStopOrders,
  getLineItems: getSelectedStopLineItems,
})
