import { createSelector } from 'reselect'
import {
  getAllowAdditionalMaterial,
  getAllowRouteChildSku,
  getGlobalConfigSizeAliases,
} from '../../../configuration/selectors'
import { createItemsFilterSelectors } from '../../../fragments/itemsFilter'
import type { OrderClassRecord, SizeAliasConfigs } from '../../../server/records'
import type { RootState } from '../../../store/state'
import { groupBy, sortByKey } from '../../../util/collections'
import { multiply, subtract, sum } from '../../../util/decimal'
import type { Sizes } from '../../records'
import { evaluateLineItemTaxFormula, findBillingAppliedRule } from '../../rules/billingRules'
import { getFirstActualSize, getFirstStockSize, mapSizes, SLOTS } from '../../rules/sizes'
import { hasAnyQuantity, type TypedQuantities } from '../../rules/typedQuantities'
import { getUnitSlot } from '../../rules/units'
import { getActiveAdditionalMaterials } from '../goods/activeGoods'
import {
  getAllSkusWithPrices,
  getSkusPricesForAllSkus,
  getSkuTypeIdsForCurrentOrderClass,
  isOfAllowedType,
  type PricedSku,
} from '../goods/pricedSkus'
import { getStockFromStopsDeliveredOrInProgress, type StockEntry } from '../goods/stock'
import { getCurrentPaymentMethod } from '../money/selectedStopPayments'
import { getOrderBillingAppliedRules } from '../orders/appliedBillingRules'
import { getSelectedStopOrders } from '../orders/pricedOrders'
import {
  getAllowedLocationTypesForSelectedStopLocation,
  getSelectedStopLocation,
} from '../places/selectedLocation'
import { stopField } from '../tables/read'
import { getNewOrderDetails, getNewOrderDetailsWithMultipleUnits } from '../tables/stopFields'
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

interface OfferedSku extends StockEntry {
  readonly price: number
}
/** What is left on the truck and may be sold in an order of the chosen class. */
export const getShortDeliveredLineItemsGroupedBySku = createSelector(
  [
    getStockFromStopsDeliveredOrInProgress,
    getActiveAdditionalMaterials,
    getSkuTypeIdsForCurrentOrderClass,
    getSkusPricesForAllSkus,
    getAllowRouteChildSku,
    getAllowAdditionalMaterial,
  ],
  (stock, materials, typeIds, prices, allowsImplicit, allowsMaterials): readonly OfferedSku[] => {
    const materialsOf = groupBy(materials, ({ sku }) => sku?.id)
    const withoutMaterials = (entry: StockEntry): StockEntry => {
      if (allowsMaterials || !entry.isAdditionalMaterial) return entry
      const reserved = materialsOf.get(entry.id) ?? []
      return {
        ...entry,
        ...mapSizes(['stockSize'], (_, slot) =>
          subtract(entry[`stockSize${slot}`], sum(reserved.map(item => item[`plannedSize${slot}`]))),
        ),
      }
    }
    return stock
      .filter(entry => (allowsImplicit || !entry.isImplicit) && isOfAllowedType(entry, typeIds))
      .map(withoutMaterials)
      .filter(entry => getFirstStockSize(entry) > 0)
      .map(entry => ({ ...entry, price: prices[entry.key ?? '']?.price ?? 0 }))
  },
)
export const addOrderItemsTabSelectors = createItemsFilterSelectors(stopField('addOrderItemsTab'), {
  getAllItems: getShortDeliveredLineItemsGroupedBySku,
  fields: ['key', 'description'],
})

/** What was typed, as if it had changed hands. */
function quantitiesToActualSizes(
  { firstQuantity, secondQuantity, thirdQuantity }: TypedQuantities,
  isPickup: boolean,
): Sizes & SizeAliasConfigs {
  const kind = isPickup ? 'actualPickupSize' : 'actualSize'
  const fields = [firstQuantity, secondQuantity, thirdQuantity].flatMap(typed => {
    const slot = getUnitSlot(typed?.sizeAlias)
    return typed && slot
      ? [
          [`${kind}${slot}`, typed.quantity ?? 0],
          [`size${slot}AliasConfig`, typed.sizeAlias],
        ]
      : []
  })
  return Object.fromEntries(fields)
}

export type ShoppingCartItem = (OfferedSku | PricedSku) &
  Sizes &
  SizeAliasConfigs & { readonly unitPrice: number; readonly totalSalePrice: number }

/** Prices what was typed in the units of a product, by the rule for such an order. */
const getPriceByRule = createSelector(
  [
    getOrderBillingAppliedRules,
    getCurrentOrderClass,
    getCurrentPaymentMethod,
    getSelectedStopOrders,
    getSelectedStopLocation,
    getSkusPricesForAllSkus,
  ],
  (billingAppliedRules, orderClass, paymentMethod, allOrdersOfStop, location, skusPrices) => {
    const order = { newOrder: true, orderClass }
    const billingAppliedRule = findBillingAppliedRule({
      billingAppliedRules,
      orderClass,
      isNewOrder: true,
      allOrdersOfStop,
      order,
      paymentMethod,
    })
    return (sku: { readonly key?: string }, lineItem: Sizes): number => {
      const quantity = getFirstActualSize(lineItem)
      return evaluateLineItemTaxFormula({
        billingAppliedRule,
        lineItem,
        sku,
        skusPrices,
        unid: quantity,
        qty: quantity,
        order,
        paymentMethod,
        skuPrice: skusPrices[sku.key ?? ''],
        location,
      })
    }
  },
)

const getPickedUpItems = createSelector(
  [getAllSkusWithPrices, getNewOrderDetailsWithMultipleUnits, getPriceByRule, getGlobalConfigSizeAliases],
  (skus, typed, getPrice, units): readonly ShoppingCartItem[] =>
    skus.flatMap(entry => {
      const quantities = typed[entry.id]
      if (!entry.sku.selected || !quantities || !hasAnyQuantity(quantities)) return []
      const sizes = quantitiesToActualSizes(quantities, true)
      const slotUnits = SLOTS.map(slot => [`size${slot}AliasConfig`, units[slot]])
      return {
        ...entry,
        ...Object.fromEntries(slotUnits),
        ...sizes,
        unitPrice: entry.price,
        totalSalePrice: getPrice(entry.sku, sizes),
      }
    }),
)
const getItemsInUnits = createSelector(
  [getShortDeliveredLineItemsGroupedBySku, getNewOrderDetailsWithMultipleUnits, getPriceByRule],
  (offered, typed, getPrice): readonly ShoppingCartItem[] =>
    offered.flatMap(entry => {
      const quantities = typed[entry.id]
      if (!quantities || !hasAnyQuantity(quantities)) return []
      const sizes = quantitiesToActualSizes(quantities, false)
      const price = getPrice(entry, sizes)
      return {
        ...entry,
        unitPrice: entry.price,
        totalSalePrice: price > 0 ? price : multiply(entry.price, getFirstActualSize(sizes)),
      }
    }),
)
const getSimpleItems = createSelector(
  [getShortDeliveredLineItemsGroupedBySku, getNewOrderDetails],
  (offered, typed): readonly ShoppingCartItem[] =>
    offered.flatMap(entry => {
      const quantity = typed[entry.id] ?? 0
      return quantity > 0
        ? { ...entry, unitPrice: entry.price, totalSalePrice: multiply(entry.price, quantity) }
        : []
    }),
)
/** What the new order will have, in the order of the ids. */
export const getShoppingCartItems = createSelector(
  [
    (state: RootState) => {
      if (getCurrentOrderClass(state).pickup) return getPickedUpItems(state)
      return getAllowRouteChildSku(state) ? getItemsInUnits(state) : getSimpleItems(state)
    },
  ],
  items => sortByKey(items, ({ id }) => id),
)

/** Something that the driver chose to collect has no quantity yet. */
export const checkIfExistSkuWithQuantityZero = createSelector(
  [getAllSkusWithPrices, getNewOrderDetailsWithMultipleUnits],
  (skus, typedById): boolean => {
    const typed = Object.values(typedById)
    return (
      skus.filter(({ sku }) => sku.selected).length === typed.length &&
      typed.some(quantities => !hasAnyQuantity(quantities))
    )
  },
)
export const shouldEnableAddOrderButton = (state: RootState): boolean => {
  const { id, pickup } = getCurrentOrderClass(state)
  if (id === undefined && getAvailableOrderClassForNewOrder(state).length > 0) return false
  return getShoppingCartItems(state).length > 0 && !(pickup && checkIfExistSkuWithQuantityZero(state))
}
