import { createSelector } from 'reselect'
import { getRowId } from '../route/itemChecking/itemStatus'
import type { ItemRow } from '../route/itemChecking/rows'
import { getFirstActualSize } from '../route/rules/sizes'
import {
  getActiveDetailLevel,
  getActiveStops,
  getSelectedStop,
  getSelectedStopKeys,
  getSelectedStopLineItems,
  getSelectedStopOrders,
} from '../route/selectors'
import { createCheckedItems } from '../route/selectors/goods/checkedItems'
import type { GroupedStop } from '../route/selectors/stops/stopRows'
import { stopField } from '../route/selectors/tables/read'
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
    return entities.map((entity): ItemRow<(typeof entities)[number]> => {
      const rowId = getRowId(type, entity.id)
      return { entity, type, rowId, groupRowId: '' }
    })
  },
)

export const deliveryDetailSelectors = createCheckedItems(stopField('deliveryDetail'), {
  getStops: createSelector([getSelectedStop], (stop): readonly GroupedStop[] =>
    stop.id ? [stop as GroupedStop] : [],
  ),
  getOrders: getSelectedStopOrders,
  getLineItems: getSelectedStopLineItems,
})

/**
 * What the driver said. But what the office was told as planned stays as it was then, also when the plan has changed;
 * unless another app has said otherwise since.
 */
export const getStandingChecks = createSelector(
  [getSelectedStopItems, stopField('deliveryDetail')],
  (items, { currentValidations, unreportedChecks = [] }) => {
    const told = new Set(
      items.flatMap(({ rowId, entity }) => {
        const isOfOtherApp = 'fromIntegration' in entity && entity.fromIntegration
        return getFirstActualSize(entity) > 0 && !isOfOtherApp && !unreportedChecks.includes(rowId)
          ? rowId
          : []
      }),
    )
    return Object.fromEntries(
      Object.entries(currentValidations).filter(([rowId, check]) => check !== true || !told.has(rowId)),
    )
  },
)
