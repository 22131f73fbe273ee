import { createSelector } from 'reselect'
import { createItemsFilterSelectors } from '../../../fragments/itemsFilter'
import type { RootState } from '../../../store/state'
import { groupBy } from '../../../util/collections'
import { add, divide, multiply, subtract, sum } from '../../../util/decimal'
import type { AdditionalMaterial, PickupItem } from '../../actions'
import type { Id, SizeAlias, Table } from '../../records'
import { generateReportDifferences } from '../../rules/pickupDifferences'
import { getSecondaryQty, getUnitInFirstSlot, hasSingleUnit } from '../../rules/units'
import type { PickupRow } from '../../stop/state'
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
const NO_ROWS: Table<PickupRow> = {}
export const getNewPickupOrderDetailsWithMultipleUnits = (state: RootState): Table<PickupRow> =>
  getPage(state).newPickupOrderDetailsWithMultipleUnits ?? NO_ROWS

interface ImpliedSku {
  readonly sku: SkuWithPrice
  readonly quantity: number
  readonly sizeAlias?: SizeAlias
}

/** In whole packages and loose pieces, if it comes in packages. */
function toPickupItem({ sku, quantity, sizeAlias }: ImpliedSku): PickupItem {
  const packageSize = getSecondaryQty(sku)
  const packages = Math.trunc(quantity / packageSize)
  return {
    id: sku.id,
    sku: toSkuRecord(sku),
    size1Alias: getUnitInFirstSlot(sku) ?? sizeAlias,
    ...(sku.secondaryUnit
      ? {
          plannedSize1: packages,
          plannedSize2: subtract(quantity, multiply(packages, packageSize)),
          size2Alias: sku.baseUnit,
        }
      : { plannedSize1: quantity }),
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
/** What else can be picked up. */
export const getPickableSkusExcludingImplicits = createSelector(
  [getPricedSkus, getRawAllowedSkuTypes, getImplicitItemsFromStopLineItems],
  (skus, allowed, implicitItems): readonly AdditionalMaterial[] => {
    const typeIds = new Set(allowed.map(({ skuType }) => skuType?.id))
    const excluded = new Set(implicitItems.map(({ id }) => id))
    return skus
      .filter(({ id, sku }) => sku.skuType && typeIds.has(sku.skuType.id) && !excluded.has(id))
      .map(entry => ({ ...entry, sku: toSkuRecord(entry.sku) }))
  },
)

const NO_MATERIALS: Table<AdditionalMaterial> = {}
export const getAdditionalMaterialList = createSelector(
  [(state: RootState) => getPage(state).additionalMaterialsList ?? NO_MATERIALS],
  (materials): readonly AdditionalMaterial[] => Object.values(materials),
)
export const getSelectedAdditionalMaterials = createSelector([getAdditionalMaterialList], materials =>
  materials.filter(({ picked, isDirty }) => picked && !isDirty),
)

const fields = [
  ['sku', 'key'],
  ['sku', 'description'],
] as const
/** One search box filters both lists of the page. */
export const pickupProductsPageSelectors = createItemsFilterSelectors(getPage, {
  getAllItems: getImplicitItemsFromStopLineItems,
  fields,
})
export const selectedAdditionalMaterialsSelectors = createItemsFilterSelectors(getPage, {
  getAllItems: getSelectedAdditionalMaterials,
  fields,
})
export const addAdditionalMaterialsPageSelectors = createItemsFilterSelectors(
  stopField('addAdditionalMaterialsPage'),
  { getAllItems: getAdditionalMaterialList, fields },
)

const toPieces = (row: PickupRow, packages: number | undefined, loose: number | undefined) =>
  add(multiply(packages, getSecondaryQty(row.currentItem?.sku)), loose)
const countPieces = (row: PickupRow) => ({
  plannedBaseQuantity: toPieces(row, row.currentItem?.plannedSize1, row.currentItem?.plannedSize2),
  actualBaseQuantity: toPieces(row, row.firstQuantity?.quantity, row.secondQuantity?.quantity),
})

/** What came otherwise than expected, in loose pieces. */
export const getPickupLineItemsDifferencesGrouped = createSelector(
  [getNewPickupOrderDetailsWithMultipleUnits],
  rows => {
    const counted = Object.values(rows).map(row => ({ ...row, ...countPieces(row) }))
    return {
      exceedingItems: counted.filter(row => row.actualBaseQuantity > row.plannedBaseQuantity),
      missingItems: counted.filter(row => row.actualBaseQuantity < row.plannedBaseQuantity),
    }
  },
)

/** What the report of a stop says of the goods that were picked up. Its templates know these names. */
export const getPickupDifferencesForReport = createSelector(
  [
    getNewPickupOrderDetailsWithMultipleUnits,
    getAllSkusForBilling,
    getAllSkusPrices,
    getSkuPricesForDocuments,
    getImplicitItemsFromStopLineItems,
  ],
  (rowsById, skus, prices, documentPrices, implicitItems) => {
    const rows = Object.values(rowsById)
    const expectedIds = new Set<Id | undefined>(implicitItems.map(({ id }) => id))

    const toLines = (row: PickupRow) => {
      const { currentItem, firstQuantity, secondQuantity, isAdditional } = row
      const { sku, plannedSize1 = 0, plannedSize2 = 0 } = currentItem ?? {}
      const routePrice = isAdditional ? 0 : prices[sku?.key ?? '']?.price
      const price = routePrice || documentPrices[sku?.key ?? '']?.price
      const priceOf = (pieces: number) => divide(multiply(pieces, price), getSecondaryQty(sku))
      const { plannedBaseQuantity, actualBaseQuantity } = countPieces(row)
      const isSingle = hasSingleUnit(sku)
      const product = {
        key: sku?.key,
        description: sku?.description,
        hasSingleUnit: isSingle,
        hasMultipleUnit: !isSingle,
      }
      const planned = { plannedSize1, plannedSize2 }
      const collected = {
        collectedSize1: firstQuantity?.quantity ?? 0,
        collectedSize2: secondQuantity?.quantity ?? 0,
      }
      return {
        both: { ...product, ...planned, ...collected, totalPrice: priceOf(actualBaseQuantity) },
        planned: { ...product, ...planned, totalPrice: priceOf(plannedBaseQuantity) },
        collected: { ...product, ...collected, totalPrice: priceOf(actualBaseQuantity) },
      }
    }
    const expected = rows
      .filter(row => !row.isAdditional && expectedIds.has(row.currentItem?.id))
      .map(toLines)
    const others = rows.filter(({ isAdditional }) => isAdditional).map(toLines)
    const total = (lines: readonly { readonly totalPrice: number }[]) =>
      sum(lines.map(({ totalPrice }) => totalPrice))

    const nonPlannedMaterials = others.map(({ both }) => both)
    const plannedWithdrawsMaterial = expected.map(({ planned }) => planned)
    const collectedWithdrawsMaterial = expected.map(({ collected }) => collected)
    const skuRecords = Object.values(skus).map(toSkuRecord)
    return {
      plannedMaterials: expected.map(({ both }) => both),
      nonPlannedMaterials,
      plannedWithdrawsMaterial,
      collectedWithdrawsMaterial,
      collectedNonPlannedWithdrawsMaterial: nonPlannedMaterials,
      differences: [...groupBy(rows, ({ currentItem }) => currentItem?.sku?.skuGroup?.id)].flatMap(
        ([groupId, group]) => generateReportDifferences(group, groupId, skuRecords, prices, documentPrices),
      ),
      sumTotalPriceColected: total([...collectedWithdrawsMaterial, ...nonPlannedMaterials]),
      sumTotalPricePlanned: total(plannedWithdrawsMaterial),
    }
  },
)
