import { createSelector } from 'reselect'
import { getAllowRouteChildSku } from '../../../configuration/selectors'
import { createItemsFilterSelectors } from '../../../fragments/itemsFilter'
import type { OrderClassRecord } from '../../../server/records'
import { getOfferedUnits, getRoom, type SaleUnit } from '../../rules/saleUnits'
import {
  getSkusPricesForAllSkus,
  getSkuTypeIdsForCurrentOrderClass,
  isOfAllowedType,
} from '../goods/pricedSkus'
import type { StockEntry } from '../goods/stock'
import { getStockFromStopsDeliveredOrInProgress } from '../goods/stockOnTruck'
import { getAllowedLocationTypesForSelectedStopLocation } from '../places/selectedLocation'
import { stopField } from '../tables/read'
import { getCurrentOrderClassId, getRawOrderClassList } from '../tables/tables'

// What the driver sells from the truck, or collects, beside what was planned.

/** Classes for new orders, as far as the kind of customer allows. */
export const getAvailableOrderClassForNewOrder = createSelector(
  [getRawOrderClassList, getAllowedLocationTypesForSelectedStopLocation],
  (orderClasses, allowed): readonly OrderClassRecord[] =>
    Object.values(orderClasses).filter(
      ({ id, allowNewOrder = true }) =>
        allowNewOrder && (allowed.length === 0 || allowed.some(({ orderClass }) => orderClass?.id === id)),
    ),
)
const NO_CLASS: Partial<OrderClassRecord> = {}
/** The only one needn't be chosen. */
export const getCurrentOrderClass = createSelector(
  [getAvailableOrderClassForNewOrder, getCurrentOrderClassId],
  (available, currentId): Partial<OrderClassRecord> => {
    const [only, ...others] = available
    if (currentId !== undefined) return available.find(({ id }) => id === currentId) ?? NO_CLASS
    return only && others.length === 0 ? only : NO_CLASS
  },
)

export interface OfferedSku extends StockEntry {
  readonly price: number
  /** In which it can be sold. */
  readonly units: readonly SaleUnit[]
}
/** The stock as far as it may be in an order of the chosen class, also what is used up. */
export const getStockForNewOrder = createSelector(
  [
    getStockFromStopsDeliveredOrInProgress,
    getSkuTypeIdsForCurrentOrderClass,
    getSkusPricesForAllSkus,
    getAllowRouteChildSku,
  ],
  (stock, typeIds, prices, allowsImplicit): readonly OfferedSku[] =>
    stock
      .filter(entry => (allowsImplicit || !entry.isImplicit) && isOfAllowedType(entry, typeIds))
      .map(entry => ({
        ...entry,
        price: prices[entry.key ?? '']?.price ?? 0,
        units: getOfferedUnits(entry, allowsImplicit),
      })),
)
/** What is left on the truck and may be sold. */
export const getShortDeliveredLineItemsGroupedBySku = createSelector([getStockForNewOrder], stock =>
  stock.filter(entry => entry.units.some(unit => getRoom(entry, unit) > 0)),
)
export const addOrderItemsTabSelectors = createItemsFilterSelectors(stopField('addOrderItemsTab'), {
  getAllItems: getShortDeliveredLineItemsGroupedBySku,
  fields: ['key', 'description', 'alternativeKey'],
})
