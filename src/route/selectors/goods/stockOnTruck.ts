import { createSelector } from 'reselect'
import { getAllowAdditionalMaterial, getAllowCanceledReturned } from '../../../configuration/selectors'
import { createItemsFilterSelectors } from '../../../fragments/itemsFilter'
import type { Named, SizeAliasConfigs } from '../../../server/records'
import { deriveEach } from '../../../store/deriveEach'
import { sum } from '../../../util/decimal'
import type { SizeAlias } from '../../records'
import { isShortDelivered } from '../../rules/deliveryOutcome'
import { mapSizes, SLOTS, type StockSizes } from '../../rules/sizes'
import { toSlotUnits } from '../../rules/units'
import { getActiveLineItems } from '../orders/pricedOrders'
import { getConversionsByParentSkuId } from '../tables/goods'
import { routeField } from '../tables/read'
import { getAllSizeAliases } from '../tables/tables'
import {
  getActiveAdditionalMaterials,
  getActiveNotLoadedSkus,
  getLineItemsFromStopsDeliveredOrInProgress,
} from './activeGoods'
import { getAllSkusForBilling } from './pricedSkus'
import {
  calculateStock,
  calculateStockAndConvertToUnits,
  countNewPackages,
  getCompound,
  getStockFromLineItems,
  groupByProduct,
  makePackages,
  type StockEntry,
  stockWithoutZeroedPackages,
  toStockEntries,
} from './stock'

// What the truck should hold now, whole packages as such, and what of it is for sale.

/** Empties lie in crates that nobody has counted: there seem to be fewer than none. */
function withoutMissingCrates(stock: readonly StockEntry[]): readonly StockEntry[] {
  const crates = new Set(stock.map(entry => getCompound(entry)?.id))
  return stock.filter(
    entry => !crates.has(entry.id) || SLOTS.every(slot => (entry[`stockSize${slot}`] ?? 0) >= 0),
  )
}

/** A delivery changes only its own products: all others aren't counted again. */
const getEntriesOfProducts = deriveEach({
  items: createSelector([getActiveLineItems, getActiveAdditionalMaterials], (lineItems, materials) =>
    groupByProduct([...lineItems, ...materials]),
  ),
  inputs: [],
  partsOf: ({ lines }) => ({ lines }),
  make: toStockEntries,
})
export const getStockFromActiveLineItems = createSelector(
  [getEntriesOfProducts, getActiveNotLoadedSkus, getConversionsByParentSkuId],
  (entries, notLoaded, conversions) =>
    withoutMissingCrates(calculateStockAndConvertToUnits(entries.flat(), notLoaded, conversions)),
)

/** What the stops so far have left to sell. Returned goods, and those beside the orders, can't be sold everywhere. */
export const getStockFromStopsDeliveredOrInProgress = createSelector(
  [
    getLineItemsFromStopsDeliveredOrInProgress,
    getActiveAdditionalMaterials,
    getActiveNotLoadedSkus,
    getConversionsByParentSkuId,
    getAllowCanceledReturned,
    getAllowAdditionalMaterial,
  ],
  (lineItems, materials, notLoadedSkus, conversions, allowsReturned, allowsMaterials) => {
    const isForSale = (item: (typeof lineItems)[number]) =>
      allowsReturned || !isShortDelivered(item) || notLoadedSkus.some(({ sku }) => sku === item.sku?.id)
    const entries = getStockFromLineItems([
      ...lineItems.filter(isForSale),
      ...(allowsMaterials ? materials : []),
    ])
    const stock = calculateStock(entries, notLoadedSkus, conversions)
    return stockWithoutZeroedPackages(stock.map(entry => makePackages(entry, countNewPackages(entry))))
  },
)

/** A product on one of the lists of the stock. */
export interface StockRow extends Named, StockSizes, SizeAliasConfigs {
  readonly skuType?: Named
  readonly isAdditionalMaterial?: boolean
  /** Of what was never loaded: its one quantity and unit. */
  readonly quantity?: number
  readonly sizeAlias?: SizeAlias
}

export const getDamagedItemsForStock = createSelector(
  [getActiveLineItems],
  (lineItems): readonly StockRow[] => {
    const damaged = lineItems.filter(item => SLOTS.some(slot => item[`damagedSize${slot}`]))
    return groupByProduct(damaged).map(({ id, lines }) => {
      const { key, description, skuType, ...sku } = lines[0]?.sku ?? {}
      const sizes = mapSizes(['damagedSize'], (_, slot) => sum(lines.map(line => line[`damagedSize${slot}`])))
      return { id, key, description, skuType, ...toSlotUnits(sku), ...sizes }
    })
  },
)

/** Not loaded at the warehouse. */
export const getMissingItemsForStock = createSelector(
  [getAllSkusForBilling, getAllSizeAliases, getActiveNotLoadedSkus],
  (skus, sizeAliases, notLoaded): readonly StockRow[] =>
    notLoaded.flatMap(({ sku: id, sizeAlias, quantity = 0 }) => {
      const { key, description, skuType } = skus[id ?? ''] ?? {}
      return id ? { id, key, description, skuType, quantity, sizeAlias: sizeAliases[sizeAlias ?? ''] } : []
    }),
)

/** The stock page has a search for each of its lists. */
const fields = ['description', 'key'] as const
export const intactItemsTabSelectors = createItemsFilterSelectors(routeField('intactItemsTab'), {
  getAllItems: getStockFromActiveLineItems,
  fields,
})
export const damagedItemsTabSelectors = createItemsFilterSelectors(routeField('damagedItemsTab'), {
  getAllItems: getDamagedItemsForStock,
  fields,
})
export const missingItemsTabSelectors = createItemsFilterSelectors(routeField('missingItemsTab'), {
  getAllItems: getMissingItemsForStock,
  fields,
})
