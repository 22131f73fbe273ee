import { createSelector } from 'reselect'
import { createItemsFilterSelectors } from '../../../fragments/itemsFilter'
import type { RootState } from '../../../store/state'
import { groupBy } from '../../../util/collections'
import { add, multiply, subtract, sum } from '../../../util/decimal'
import type { CountedPickup, PickupItem } from '../../actions'
import type { Id, SizeAlias, Table } from '../../records'
import { generateReportDifferences, getPriceOfPieces } from '../../rules/pickupDifferences'
import {
  getPiecesPerPackage,
  getSecondaryQty,
  hasSingleUnit,
  hasUnit,
  splitIntoPackages,
} from '../../rules/units'
import type { PickedMaterial, TypedPickup } from '../../stop/state'
import { getSelectedStopLineItems } from '../orders/pricedOrders'
import { getSkuPricesForDocuments } from '../tables/documentFields'
import { getConversionsByParentSkuId } from '../tables/goods'
import type { SkuWithPrice } from '../tables/joined'
import { stopField } from '../tables/read'
import { toSkuRecord } from '../tables/skuRecord'
import { getAllSkusPrices, getRawAllowedSkuTypes } from '../tables/tables'
import { getAllSkusForBilling, getPricedSkus } from './pricedSkus'

// Who gets full packaging gives empty packaging back. The driver counts what really comes.

const getPage = stopField('pickupProductsPage')

interface ImpliedSku {
  readonly sku: SkuWithPrice
  readonly quantity: number
  readonly sizeAlias?: SizeAlias
}

/** In whole packages and loose pieces, or in pieces only where there are no packages. */
function toPickupItem({ sku, quantity, sizeAlias }: ImpliedSku): PickupItem {
  const { secondaryUnit } = sku
  const baseUnit = hasUnit(sku.baseUnit) ? sku.baseUnit : sizeAlias
  const item = { id: sku.id, sku: toSkuRecord(sku) }
  if (!hasUnit(secondaryUnit)) return { ...item, plannedSize1: quantity, size1Alias: baseUnit }
  const { packages, loose } = splitIntoPackages(quantity, sku)
  return {
    ...item,
    plannedSize1: packages,
    plannedSize2: loose,
    size1Alias: secondaryUnit,
    size2Alias: baseUnit,
  }
}

/** What the customer should give back for what was delivered, less what they got of the same today. */
export const getImplicitItemsFromStopLineItems = createSelector(
  [getSelectedStopLineItems, getConversionsByParentSkuId],
  (lineItems, conversionsOf): readonly PickupItem[] => {
    const implied = lineItems.flatMap(({ sku, actualSize1 = 0 }) =>
      (conversionsOf.get(sku?.id) ?? []).flatMap(({ skuChild, qty, sizeAlias }) =>
        skuChild && actualSize1 > 0 ? { sku: skuChild, quantity: multiply(actualSize1, qty), sizeAlias } : [],
      ),
    )
    return [...groupBy(implied, ({ sku }) => sku.id).values()].flatMap(group => {
      const [first] = group
      if (!first) return []
      const delivered = lineItems
        .filter(({ sku }) => sku?.id === first.sku.id)
        .map(({ sku, actualSize1 }) => multiply(actualSize1, getSecondaryQty(sku)))
      const quantity = subtract(sum(group.map(each => each.quantity)), sum(delivered))
      return quantity > 0 ? toPickupItem({ ...first, quantity }) : []
    })
  },
)

export interface AdditionalMaterial extends PickupItem {
  readonly price: number
  readonly picked: boolean
  /** As ticked on the page where they're chosen. */
  readonly isTicked: boolean
}
const NO_CHOICES: Table<PickedMaterial> = {}
/** What else can be picked up. */
const getPickableSkusExcludingImplicits = createSelector(
  [
    getPricedSkus,
    getRawAllowedSkuTypes,
    getImplicitItemsFromStopLineItems,
    (state: RootState) => getPage(state).additionalMaterialsList ?? NO_CHOICES,
  ],
  (skus, allowed, implicitItems, choices): readonly AdditionalMaterial[] => {
    const typeIds = new Set(allowed.map(({ skuType }) => skuType?.id))
    const excluded = new Set(implicitItems.map(({ id }) => id))
    return skus
      .filter(({ id, sku }) => sku.skuType && typeIds.has(sku.skuType.id) && !excluded.has(id))
      .map(({ sku, price }) => {
        const { picked = false, pickedDirtyValue = picked } = choices[sku.id] ?? {}
        return { ...toPickupItem({ sku, quantity: 0 }), price, picked, isTicked: pickedDirtyValue }
      })
  },
)

/** A product that's picked up: what was expected of it, and what the driver counts. */
export interface PickupRow extends CountedPickup {
  readonly id: Id
  /** In loose pieces, as what came. */
  readonly expected: number
  readonly collected: number
  readonly currentItem: PickupItem
  /** Nobody expected it. */
  readonly isAdditional: boolean
  /** What stands in the fields, confirmed or not. */
  readonly shown: CountedPickup
}
const NO_ROWS: Table<TypedPickup> = {}
const toPieces = ({ sku }: PickupItem, { firstQuantity, secondQuantity }: CountedPickup) =>
  add(multiply(firstQuantity, getPiecesPerPackage(sku)), secondQuantity)

/** What the driver didn't count comes as expected. Other deliveries bring other pickups, which are counted anew. */
export const getNewPickupOrderDetailsWithMultipleUnits = createSelector(
  [
    getImplicitItemsFromStopLineItems,
    getPickableSkusExcludingImplicits,
    (state: RootState) => getPage(state).newPickupOrderDetailsWithMultipleUnits ?? NO_ROWS,
  ],
  (expected, others, typedBySku): readonly PickupRow[] => {
    const toRow = (currentItem: PickupItem, isAdditional: boolean): PickupRow => {
      const { id, plannedSize1 = 0, plannedSize2 = 0 } = currentItem
      const planned = { firstQuantity: plannedSize1, secondQuantity: plannedSize2 }
      const expected = toPieces(currentItem, planned)
      const { counted, typed } = typedBySku[id] ?? {}
      const quantities = counted && (counted.expected ?? expected) === expected ? counted : planned
      const collected = toPieces(currentItem, quantities)
      const shown = { ...quantities, ...typed }
      return { id, currentItem, isAdditional, ...quantities, expected, collected, shown }
    }
    return [
      ...expected.map(item => toRow(item, false)),
      ...others.filter(({ picked }) => picked).map(material => toRow(material, true)),
    ]
  },
)

const fields = [
  ['currentItem', 'sku', 'key'],
  ['currentItem', 'sku', 'description'],
] as const
/** One search box filters both lists of the page. */
export const pickupProductsPageSelectors = createItemsFilterSelectors(getPage, {
  getAllItems: getNewPickupOrderDetailsWithMultipleUnits,
  fields,
})
export const addAdditionalMaterialsPageSelectors = createItemsFilterSelectors(
  stopField('addAdditionalMaterialsPage'),
  {
    getAllItems: getPickableSkusExcludingImplicits,
    fields: [
      ['sku', 'key'],
      ['sku', 'description'],
    ],
  },
)

/** What came otherwise than expected. */
export const getPickupLineItemsDifferencesGrouped = createSelector(
  [getNewPickupOrderDetailsWithMultipleUnits],
  rows => ({
    exceedingItems: rows.filter(({ collected, expected }) => collected > expected),
    missingItems: rows.filter(({ collected, expected }) => collected < expected),
  }),
)

/** What the report of a stop says of the goods that were picked up. Its templates know these names. */
export const getPickupDifferencesForReport = createSelector(
  [
    getNewPickupOrderDetailsWithMultipleUnits,
    getAllSkusForBilling,
    getAllSkusPrices,
    getSkuPricesForDocuments,
  ],
  (rows, skus, prices, documentPrices) => {
    const toLines = ({ currentItem, isAdditional, ...row }: PickupRow) => {
      const { sku, plannedSize1 = 0, plannedSize2 = 0 } = currentItem
      const lists = isAdditional ? [documentPrices] : [prices, documentPrices]
      const isSingle = hasSingleUnit(sku)
      const product = {
        key: sku?.key,
        description: sku?.description,
        hasSingleUnit: isSingle,
        hasMultipleUnit: !isSingle,
      }
      const planned = { ...product, plannedSize1, plannedSize2 }
      const sizes = { collectedSize1: row.firstQuantity, collectedSize2: row.secondQuantity }
      const totalPrice = getPriceOfPieces(sku, row.collected, lists)
      return {
        both: { ...planned, ...sizes, totalPrice },
        planned: { ...planned, totalPrice: getPriceOfPieces(sku, row.expected, lists) },
        collected: { ...product, ...sizes, totalPrice },
      }
    }
    const expected = rows.filter(({ isAdditional }) => !isAdditional).map(toLines)
    const others = rows.filter(({ isAdditional }) => isAdditional).map(toLines)
    const total = (lines: readonly { readonly totalPrice: number }[]) =>
      sum(lines.map(({ totalPrice }) => totalPrice))

    const nonPlannedMaterials = others.map(({ both }) => both)
    const plannedWithdrawsMaterial = expected.map(({ planned }) => planned)
    const collectedWithdrawsMaterial = expected.map(({ collected }) => collected)
    return {
      plannedMaterials: expected.map(({ both }) => both),
      nonPlannedMaterials,
      plannedWithdrawsMaterial,
      collectedWithdrawsMaterial,
      collectedNonPlannedWithdrawsMaterial: nonPlannedMaterials,
      differences: generateReportDifferences(rows, Object.values(skus), [prices, documentPrices]),
      sumTotalPriceColected: total([...collectedWithdrawsMaterial, ...nonPlannedMaterials]),
      sumTotalPricePlanned: total(plannedWithdrawsMaterial),
    }
  },
)
