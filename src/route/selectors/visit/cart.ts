import { createSelector } from 'reselect'
import { getAllowRouteChildSku, getGlobalConfigSizeAliases } from '../../../configuration/selectors'
import type { RootState } from '../../../store/state'
import { sortByKey } from '../../../util/collections'
import { add, roundAmount, sum } from '../../../util/decimal'
import type { Id, SizeAlias, Sku } from '../../records'
import { evaluateLineItemTaxFormula, findBillingAppliedRule, withTax } from '../../rules/billingRules'
import {
  getPriceByPackage,
  getSaleUnits,
  isTooMuch,
  type SaleQuantity,
  type SaleUnit,
} from '../../rules/saleUnits'
import { getAllSkusWithPrices, getSkusPricesForAllSkus, type PricedSku } from '../goods/pricedSkus'
import { getCurrentPaymentMethod } from '../money/selectedStopPayments'
import { getOrderBillingAppliedRules } from '../orders/appliedBillingRules'
import { getSelectedStopOrders } from '../orders/pricedOrders'
import { getSelectedStopLocation } from '../places/selectedLocation'
import { getNewOrderDetails, getNewOrderDetailsWithMultipleUnits } from '../tables/stopFields'
import { getAvailableOrderClassForNewOrder, getCurrentOrderClass, getStockForNewOrder } from './newOrders'

// What the new order will have, and what it will cost.

/** What keeps an item from being ordered: the truck has less by now, or nobody knows its price. */
type CartFault = 'isTooMuch' | 'hasNoPrice'

export interface ShoppingCartItem {
  readonly id: Id
  readonly key?: string
  readonly description?: string
  readonly quantities: readonly SaleQuantity[]
  readonly unitPrice: number
  /** Without the tax that comes on top. */
  readonly totalSalePrice: number
  readonly tax: number
  /** What the customer pays, or gets back. */
  readonly totalPrice: number
  readonly fault?: CartFault
}

/** The driver collects goods instead of selling them. */
export const isPickupOrder = (state: RootState): boolean => Boolean(getCurrentOrderClass(state).pickup)

interface Typed {
  readonly sku: Sku
  readonly price: number
  readonly quantities: readonly SaleQuantity[]
  readonly isTooMuch?: boolean
}

/** Finds what was typed of a product in these of its units. */
export const getTypedQuantities = createSelector(
  [
    getNewOrderDetails,
    getNewOrderDetailsWithMultipleUnits,
    (state: RootState) => isPickupOrder(state) || getAllowRouteChildSku(state),
  ],
  (amounts, typed, inAllUnits) =>
    (id: Id, units: readonly SaleUnit[]): readonly SaleQuantity[] =>
      units.flatMap(unit => {
        const quantity = (inAllUnits ? typed[id]?.[unit.name]?.quantity : amounts[id]) ?? 0
        return quantity > 0 ? { ...unit, quantity } : []
      }),
)

/** For what the company names no units of its own the first of all is taken. */
export const getCollectedUnits = createSelector(
  [getGlobalConfigSizeAliases],
  ({ 1: unit }) =>
    (sku: Sku): readonly SaleUnit[] => {
      const units = getSaleUnits(sku)
      return units.length > 0
        ? units
        : [{ name: 'firstQuantity', slot: 1, unit: { ...unit, preferredSize: 1 } as SizeAlias, pieces: 1 }]
    },
)
/** The products that the driver chose to collect. */
export const getProductsToCollect = createSelector([getAllSkusWithPrices], (skus): readonly PricedSku[] =>
  skus.filter(({ sku }) => sku.selected),
)
const getCollected = createSelector(
  [getProductsToCollect, getTypedQuantities, getCollectedUnits],
  (products, getTyped, getUnits): readonly Typed[] =>
    products.map(({ id, sku, price }) => ({ sku, price, quantities: getTyped(id, getUnits(sku)) })),
)
const getSold = createSelector(
  [getStockForNewOrder, getTypedQuantities],
  (stock, getTyped): readonly Typed[] =>
    stock.flatMap(entry => {
      const quantities = getTyped(entry.id, entry.units)
      return quantities.length > 0
        ? { sku: entry, price: entry.price, quantities, isTooMuch: isTooMuch(entry, quantities) }
        : []
    }),
)

/**
 * Prices what was typed of a product; undefined when that can't be done. What is sold in one unit has its price,
 * anything else that of the rule for such an order.
 */
const getPriceNewLine = createSelector(
  [
    getOrderBillingAppliedRules,
    getCurrentOrderClass,
    getCurrentPaymentMethod,
    getSelectedStopOrders,
    getSelectedStopLocation,
    getSkusPricesForAllSkus,
    getAllowRouteChildSku,
  ],
  (rules, orderClass, paymentMethod, allOrdersOfStop, location, skusPrices, inAllUnits) => {
    const isPickup = Boolean(orderClass.pickup)
    const order = { newOrder: true, orderClass }
    const billingAppliedRules = isPickup || inAllUnits ? rules : []
    const rule = findBillingAppliedRule({
      billingAppliedRules,
      orderClass,
      isNewOrder: true,
      allOrdersOfStop,
      order,
      paymentMethod,
    })
    return ({ sku, price, quantities }: Typed) => {
      const skuPrice = skusPrices[sku.key ?? '']
      const kind = isPickup ? 'PickupSize' : 'Size'
      const sizes = quantities.flatMap(({ slot, quantity, unit }) => [
        [`planned${kind}${slot}`, quantity],
        [`actual${kind}${slot}`, quantity],
        [`size${slot}AliasConfig`, unit],
      ])
      const quantity = quantities[0]?.quantity
      const byRule = evaluateLineItemTaxFormula({
        billingAppliedRule: rule,
        lineItem: { unitPrice: price, ...Object.fromEntries(sizes) },
        sku,
        skusPrices,
        unid: quantity,
        qty: quantity,
        order,
        paymentMethod,
        skuPrice,
        location,
      })
      const isByRule = isPickup || byRule === undefined || byRule > 0
      return withTax(rule, isByRule ? byRule : getPriceByPackage(sku, price, quantities), {
        skuPrice,
        location,
      })
    }
  },
)

/** What the new order will have, in the order of the ids. */
export const getShoppingCartItems = createSelector(
  [(state: RootState) => (isPickupOrder(state) ? getCollected(state) : getSold(state)), getPriceNewLine],
  (products, priceNewLine): readonly ShoppingCartItem[] => {
    const toItem = (typed: Typed): ShoppingCartItem => {
      const { sku, price, quantities } = typed
      const priced = priceNewLine(typed)
      const [subTotal, tax] = [roundAmount(priced?.subTotal ?? 0), roundAmount(priced?.tax ?? 0)]
      const { id, key, description } = sku
      return {
        id,
        key,
        description,
        quantities,
        unitPrice: price,
        totalSalePrice: subTotal,
        tax,
        totalPrice: add(subTotal, tax),
        fault: typed.isTooMuch ? 'isTooMuch' : priced ? undefined : 'hasNoPrice',
      }
    }
    const ordered = products.filter(({ quantities }) => quantities.length > 0)
    return sortByKey(ordered.map(toItem), ({ id }) => id)
  },
)
/** What the driver tells the customer. */
export const getNewOrderPrice = createSelector([getShoppingCartItems], items =>
  sum(items.map(({ totalPrice }) => totalPrice)),
)
/** Without taxes, as it counts towards the customer's credit limit. */
export const getShoppingCartTotal = createSelector([getShoppingCartItems], items =>
  sum(items.map(({ totalSalePrice }) => totalSalePrice)),
)

/** Something is to be collected, and nobody has said how much of it. */
const checkIfExistSkuWithQuantityZero = (state: RootState): boolean =>
  getCollected(state).some(({ quantities }) => quantities.length === 0)
/** Several classes are offered and none is chosen. */
export const isOrderClassMissing = (state: RootState): boolean =>
  getCurrentOrderClass(state).id === undefined && getAvailableOrderClassForNewOrder(state).length > 0
export const shouldEnableAddOrderButton = (state: RootState): boolean => {
  const items = getShoppingCartItems(state)
  return (
    !isOrderClassMissing(state) &&
    items.length > 0 &&
    items.every(({ fault }) => !fault) &&
    !(isPickupOrder(state) && checkIfExistSkuWithQuantityZero(state))
  )
}
