import { createSelector } from 'reselect'
import { getRowId } from '../route/itemChecking/itemStatus'
import type { ItemRow } from '../route/itemChecking/rows'
import { CONSOLIDATION_TYPE } from '../route/rules/billingRules'
import {
  getActiveDetailLevel,
  getActiveStops,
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
