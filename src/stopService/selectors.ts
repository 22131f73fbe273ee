import { createSelector } from 'reselect'
import { CONSOLIDATION_TYPE } from '../route/rules/billingRules'
import { isStopInProgress } from '../route/rules/stopStatus'
import {
  getActiveStops,
  getPendingStops,
  getSelectedStop,
  getSelectedStopKeys,
  getSelectedStopLineItems,
  getSelectedStopOrders,
} from '../route/selectors'
import { createCheckedItems } from '../route/selectors/goods/checkedItems'
import type { PricedOrder } from '../route/selectors/orders/priceStop'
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

/** Those of the first of its stops: the others have a truck of their own. */
export const getSelectedStopOrdersUnmerged = createSelector(
  [getSelectedStopsUnmerged, getSelectedStopOrders],
  ([stop], orders) => orders.filter(({ id }) => stop?.orders?.includes(id)),
)

const { DEBIT, CREDIT, NOT_APPLICABLE } = CONSOLIDATION_TYPE
/** What the customer pays, what is taken off it, and what doesn't count towards it. */
export const getOrdersGroupedByConsolidationType = createSelector([getSelectedStopOrders], orders => {
  const groups = groupBy(orders, ({ consolidationType: type }) =>
    type === CREDIT || type === NOT_APPLICABLE ? type : DEBIT,
  )
  const ofType = (type: keyof typeof CONSOLIDATION_TYPE): readonly PricedOrder[] => groups.get(type) ?? []
  return { DEBIT: ofType(DEBIT), CREDIT: ofType(CREDIT), NOT_APPLICABLE: ofType(NOT_APPLICABLE) }
})
export const getOrdersGroupedByConsolidationTypeDebit = (state: RootState): readonly PricedOrder[] =>
  getOrdersGroupedByConsolidationType(state).DEBIT
export const getIdsOfOrdersTypeDebit = createSelector([getOrdersGroupedByConsolidationTypeDebit], orders =>
  orders.map(({ id }) => id),
)

export const {
  getSkus: getSelectedStopSkus,
  getBrands: getSelectedStopBrands,
  getTransports: getSelectedStopTransports,
  getGroupOptions: getSelectedStopGroupsOptions,
  selectors: deliveryDetailSelectors,
} = createCheckedItems(stopField('deliveryDetail'), {
  getStops: createSelector([getSelectedStop], (stop): readonly GroupedStop[] =>
    stop.id ? [stop as GroupedStop] : [],
  ),
  getOrders: getSelectedStopOrders,
  getLineItems: getSelectedStopLineItems,
})

const getStopsInProgress = createSelector([getPendingStops], stops => stops.filter(isStopInProgress))
/** The driver is at the selected stop, and only there. */
export const isAtNoOtherStop = (state: RootState): boolean => getStopsInProgress(state).length === 1
