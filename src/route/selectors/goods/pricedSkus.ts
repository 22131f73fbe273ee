import { createSelector } from 'reselect'
import { createItemsFilterSelectors } from '../../../fragments/itemsFilter'
import { getSelectedProductsList } from '../../../ui/selectors'
import type { Id, Sku, Table } from '../../records'
import type { SkuPrice } from '../../skuPrices'
import { getNotPlannedSkus, getSkuPricesForDocuments } from '../tables/documentFields'
import { stopField } from '../tables/read'
import { getAllSkusPrices, getCurrentOrderClassId, getRawAllowedSkuTypes, getRawSkus } from '../tables/tables'

/** Those of the route, and others of the company. */
export const getAllSkusForBilling = createSelector(
  [getNotPlannedSkus, getRawSkus],
  (others, ofRoute): Table<Sku> => ({ ...others, ...ofRoute }),
)
/** By the keys of the SKUs. */
export const getSkusPricesForAllSkus = createSelector(
  [getSkuPricesForDocuments, getAllSkusPrices],
  (others, ofRoute): Table<SkuPrice> => ({ ...others, ...ofRoute }),
)

export interface PricedSku {
  readonly id: Id
  readonly sku: Sku
  readonly price: number
}
export const getPricedSkus = createSelector(
  [getAllSkusForBilling, getSkusPricesForAllSkus],
  (skus, prices): readonly PricedSku[] =>
    Object.values(skus).map(sku => ({ id: sku.id, sku, price: prices[sku.key ?? '']?.price ?? 0 })),
)

export const getSkuTypeIdsForCurrentOrderClass = createSelector(
  [getRawAllowedSkuTypes, getCurrentOrderClassId],
  (allowed, orderClassId): readonly Id[] =>
    allowed.flatMap(({ skuType, orderClass }) =>
      skuType && orderClass && orderClass.id === orderClassId ? skuType.id : [],
    ),
)
/** Where the order class names no types, all are allowed. */
export const isOfAllowedType = ({ skuType }: Sku, typeIds: readonly Id[]): boolean =>
  typeIds.length === 0 || (skuType !== undefined && typeIds.includes(skuType.id))

/** What can be in an order of the chosen class. */
export const getAllSkusWithPrices = createSelector(
  [getPricedSkus, getSkuTypeIdsForCurrentOrderClass],
  (skus, typeIds) => skus.filter(({ sku }) => isOfAllowedType(sku, typeIds)),
)
/** What can still be added to the products to collect, and what the driver has ticked of it. */
const getAllSkusWithPricesSelected = createSelector(
  [getAllSkusWithPrices, getSelectedProductsList],
  (skus, ticked) =>
    skus.filter(({ sku }) => !sku.selected).map(entry => ({ ...entry, selected: ticked[entry.id] ?? false })),
)

export const getAllProductsWithPricesFilter = createItemsFilterSelectors(stopField('getAllSkusWithPrices'), {
  getAllItems: getAllSkusWithPricesSelected,
  fields: [
    ['sku', 'key'],
    ['sku', 'description'],
    ['sku', 'alternativeKey'],
  ],
})
