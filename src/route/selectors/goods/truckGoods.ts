import { createSelector } from 'reselect'
import type { SizeSlot } from '../../../server/records'
import type { RootState } from '../../../store/state'
import { groupBy, sortByKey } from '../../../util/collections'
import { add, multiply, subtract, sum } from '../../../util/decimal'
import type { SizeAlias } from '../../records'
import { sumLineItemsBySku } from '../../rules/sizeSums'
import { getSlotUnit, mapSizes, SLOTS, type SlotUnits } from '../../rules/sizes'
import { getLoadedSize, type StockedItem } from '../../rules/stockSizes'
import { type SkuUnits, splitIntoPackages, toSlotUnits } from '../../rules/units'
import { getActiveLineItems } from '../orders/pricedOrders'
import type { PricedLineItem } from '../orders/priceStop'
import { getSkuKey, getSkuTitle } from '../orders/titles'
import {
  getAllNewConsignedSkus,
  getAllPlannedConsignedSkus,
  getConversionsByParentSkuId,
} from '../tables/goods'
import type { JoinedConversion, SkuWithPrice } from '../tables/joined'
import { getActiveAdditionalMaterials, getActiveHolderMaterials } from './activeGoods'
import { getMissingItemsForStock } from './stockOnTruck'

// What is on the truck beside the orders, and what is left there of all goods.

export const hasAdditionalMaterials = (state: RootState): boolean =>
  getActiveAdditionalMaterials(state).length > 0
/** A row for each product and unit. */
export const getAdditionalMaterialsData = createSelector([getActiveAdditionalMaterials], materials => {
  const unitOf = (material: (typeof materials)[number]) =>
    material[`size${material.preferredSize}AliasConfig`]
  const rows = groupBy(materials, material => `${material.sku?.id}_${unitOf(material)?.id}`)
  return [...rows].map(([id, [first, ...others]]) => ({
    id,
    boldTitle: getSkuKey(first?.sku),
    normalTitle: getSkuTitle(first?.sku),
    unit: first && unitOf(first)?.key,
    titleNumber: sum([first, ...others].map(material => material?.[`plannedSize${material.preferredSize}`])),
  }))
})

/** By transport, then by product. Without a transport they come first. */
export const getHolderMaterialsData = createSelector([getActiveHolderMaterials], materials => {
  const rows = materials.map(({ id, sku, transport, size1Alias, size2Alias, size3Alias, ...sizes }) => ({
    id,
    boldTitle: getSkuKey(sku),
    normalTitle: getSkuTitle(sku),
    description: transport?.key ?? '',
    size1AliasConfig: size1Alias,
    size2AliasConfig: size2Alias,
    size3AliasConfig: size3Alias,
    ...mapSizes(['plannedSize'], (_, slot) => sizes[`size${slot}Quantity`]),
  }))
  return sortByKey(
    sortByKey(rows, ({ boldTitle }) => boldTitle),
    ({ description }) => description,
  )
})

/** Packaging that was lent today. A reload brings back also what this phone has lent. */
const getLoansOfToday = createSelector(
  [getAllNewConsignedSkus, getAllPlannedConsignedSkus],
  (ownLoans, loans) => [
    ...ownLoans,
    ...Object.values(loans).filter(
      ({ newRouteConsignedSku, location, sku }) =>
        newRouteConsignedSku &&
        !ownLoans.some(loan => loan.location === location && loan.sku?.id === sku?.id),
    ),
  ],
)

interface Goods extends StockedItem, SlotUnits<SizeAlias> {
  readonly sku?: SkuWithPrice
}
/** A row of the product for each unit of which there's some. */
const toRows = (item: Goods, sizeIn: (slot: SizeSlot) => number | undefined) =>
  SLOTS.flatMap(slot => {
    const { sku } = item
    const plannedSize1 = sizeIn(slot) ?? 0
    return sku && plannedSize1 ? { sku, plannedSize1, size1Alias: getSlotUnit(item, slot) } : []
  })

/** Below zero for what was sold from the truck, or delivered beyond the plan. */
const toUndelivered = (item: Goods) =>
  toRows(item, slot => subtract(getLoadedSize(item, slot), item[`actualSize${slot}`]))

/** Empties that came back for full packages. Nobody gives any for loose pieces. */
function toEmpties(item: PricedLineItem, conversions: readonly JoinedConversion[] = []) {
  const slot = SLOTS.find(
    slot => (item[`actualSize${slot}`] ?? 0) > 0 && getSlotUnit(item, slot)?.id !== item.sku?.baseUnit?.id,
  )
  if (!slot || item.isFromSelfBilling) return []
  return conversions.map(({ skuChild: sku, qty, sizeAlias }) => ({
    sku,
    plannedSize1: multiply(item[`actualSize${slot}`], qty),
    size1Alias: sizeAlias ?? toSlotUnits(sku).size1AliasConfig,
  }))
}

/** Of 5 cases of which 2 bottles were sold, 4 are left and an open one. */
function openPackages<Item extends SkuUnits & Goods>(item: Item): Item {
  const { baseUnit, secondaryUnit, secondaryQty } = item
  const slotOf = (unit?: SizeAlias) => SLOTS.find(slot => unit && getSlotUnit(item, slot)?.key === unit.key)
  const [base, packages] = [slotOf(baseUnit), slotOf(secondaryUnit)]
  if (!secondaryQty || !base || !packages) return item
  const [loose = 0, packed = 0] = [item[`plannedSize${base}`], item[`plannedSize${packages}`]]
  if (loose >= 0 && packed >= 0) return item
  const left = splitIntoPackages(add(loose, multiply(packed, secondaryQty)), item)
  return { ...item, [`plannedSize${base}`]: left.loose, [`plannedSize${packages}`]: left.packages }
}

/** By product: what came back and what wasn't delivered or sold, without the packaging that was lent. */
export const getItemsRemainingOnEquipmentBySku = createSelector(
  [
    getActiveLineItems,
    getActiveAdditionalMaterials,
    getMissingItemsForStock,
    getAllPlannedConsignedSkus,
    getLoansOfToday,
    getConversionsByParentSkuId,
  ],
  (lineItems, materials, notLoaded, loans, loansOfToday, conversionsOf) =>
    sumLineItemsBySku([
      ...lineItems.flatMap(item => toRows(item, slot => item[`actualPickupSize${slot}`])),
      ...Object.values(loans)
        .filter(({ newRouteConsignedSku }) => !newRouteConsignedSku)
        .flatMap(loan => toRows(loan, slot => loan[`actualSize${slot}`])),
      ...[...lineItems, ...materials].flatMap(toUndelivered),
      ...lineItems.flatMap(item => toEmpties(item, conversionsOf.get(item.sku?.id))),
      ...notLoaded.map(sku => ({ sku, plannedSize1: -(sku.quantity ?? 0), size1Alias: sku.sizeAlias })),
      ...loansOfToday.flatMap(loan => toRows(loan, slot => -(loan[`actualSize${slot}`] ?? 0))),
    ])
      .map(openPackages)
      .filter(item => {
        const sizes = SLOTS.map(slot => item[`plannedSize${slot}`] ?? 0)
        return sizes.every(size => size >= 0) && sizes.some(size => size > 0)
      }),
)
