import { createSelector } from 'reselect'
import type { RootState } from '../app/modules'
import { createItemCheckingSelectors } from '../fragments/itemCheckingSelectors'
import { isStopInProgress } from '../route/rules/stopStatus'
import {
  getActiveStops,
  getPendingStops,
  getSelectedStop,
  getSelectedStopKeys,
  getSelectedStopLineItems,
  getSelectedStopOrders,
} from '../route/selectors'
import { createCheckedItems } from '../route/selectors/checkedItems'
import { stopField } from '../route/selectors/read'
import type { GroupedStop } from '../route/selectors/stopRows'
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

const { inputs } = createCheckedItems({
  getStops: createSelector([getSelectedStop], (stop): readonly GroupedStop[] =>
    stop.id ? [stop as GroupedStop] : [],
  ),
  getOrders: getSelectedStopOrders,
  getLineItems: getSelectedStopLineItems,
})
export const deliveryDetailSelectors = createItemCheckingSelectors(stopField('deliveryDetail'), inputs)

const getStopsInProgress = createSelector([getPendingStops], stops => stops.filter(isStopInProgress))
/** The driver is at the selected stop, and only there. */
export const isAtNoOtherStop = (state: RootState): boolean => getStopsInProgress(state).length === 1
