import { createSelector } from 'reselect'
import type { SizeSlot } from '../../../server/records'
import type { RootState } from '../../../store/state'
import { groupBy, sortByKey } from '../../../util/collections'
import { add, multiply, subtract, sum } from '../../../util/decimal'
import type { SizeAlias, Sizes } from '../../records'
import { sumLineItemsBySku } from '../../rules/sizeSums'
import { clearActualSizes, getSlotUnit, mapSizes, SLOTS, type SlotUnits } from '../../rules/sizes'
import { sumStockSizes } from '../../rules/stockSizes'
import { splitIntoPackages } from '../../rules/units'
import { getActiveLineItems } from '../orders/pricedOrders'
import { getSkuKey, getSkuTitle } from '../orders/titles'
import { getAllNewConsignedSkus, getAllPlannedConsignedSkus } from '../tables/goods'
import type { SkuWithPrice } from '../tables/joined'
import { getActiveAdditionalMaterials, getActiveHolderMaterials } from './activeGoods'
import { getPickedUpLineItems } from './deliveredLineItems'
import { getReceivedContainersFromDeliveredSkus } from './receivedContainers'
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

/** Loans that came back, but for those that were made today. */
const getCollectedConsignedSkus = createSelector([getAllPlannedConsignedSkus], loans =>
  Object.values(loans).filter(
    loan => !loan.newRouteConsignedSku && SLOTS.some(slot => (loan[`actualSize${slot}`] ?? 0) > 0),
  ),
)
/** What only the office knows of the loans that were made today. A reload brings back also those of this phone. */
const getLoansOfOtherPhones = createSelector(
  [getAllPlannedConsignedSkus, getAllNewConsignedSkus],
  (loans, newLoans) =>
    Object.values(loans).filter(
      ({ newRouteConsignedSku, location, sku }) =>
        newRouteConsignedSku &&
        !newLoans.some(loan => loan.location === location && loan.sku?.id === sku?.id),
    ),
)

interface Goods extends Sizes, SlotUnits<SizeAlias> {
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
function toUndelivered(item: Goods) {
  const sizes = sumStockSizes([item])
  return toRows(item, slot => subtract(sizes[`plannedSize${slot}`], sizes[`actualSize${slot}`]))
}
const toPickedUp = (item: Goods) => toRows(item, slot => item[`actualPickupSize${slot}`])
/** Of a loan that's how much came back, or of a new one how much was lent. */
const toHandedOver = (loan: Goods) => toRows(loan, slot => loan[`actualSize${slot}`])

/** Of 5 cases of which 2 bottles were sold, 4 are left and an open one. */
function openPackages<Item extends Goods>(item: Item): Item {
  const { baseUnit, secondaryUnit, secondaryQty } = item.sku ?? {}
  const slotOf = (unit?: SizeAlias) => SLOTS.find(slot => unit && getSlotUnit(item, slot)?.key === unit.key)
  const [base, packages] = [slotOf(baseUnit), slotOf(secondaryUnit)]
  if (!secondaryQty || !base || !packages) return item
  const [loose = 0, packed = 0] = [item[`plannedSize${base}`], item[`plannedSize${packages}`]]
  if (loose >= 0 && packed >= 0) return item
  const left = splitIntoPackages(add(loose, multiply(packed, secondaryQty)), item.sku)
  return { ...item, [`plannedSize${base}`]: left.loose, [`plannedSize${packages}`]: left.packages }
}

/** By product: what came back and what wasn't delivered or sold, without the packaging that was lent. */
export const getItemsRemainingOnEquipmentBySku = createSelector(
  [
    getActiveLineItems,
    getActiveAdditionalMaterials,
    getMissingItemsForStock,
    getPickedUpLineItems,
    getCollectedConsignedSkus,
    getAllNewConsignedSkus,
    getLoansOfOtherPhones,
    getReceivedContainersFromDeliveredSkus,
  ],
  (lineItems, materials, missing, pickedUp, collectedLoans, newLoans, loansOfOthers, containers) =>
    sumLineItemsBySku(
      [
        ...pickedUp.flatMap(toPickedUp),
        ...collectedLoans.flatMap(toHandedOver),
        ...[...lineItems, ...materials].flatMap(toUndelivered),
        ...missing.map(sku => ({ sku, plannedSize1: -(sku.quantity ?? 0), size1Alias: sku.sizeAlias })),
        ...Object.values(containers),
      ],
      [...newLoans.map(clearActualSizes), ...loansOfOthers.flatMap(toHandedOver)],
    ).flatMap(item => {
      const { sku, ...rest } = openPackages(item)
      const sizes = SLOTS.map(slot => rest[`plannedSize${slot}`] ?? 0)
      const isLeft = sizes.every(size => size >= 0) && sizes.some(size => size > 0)
      return sku && isLeft ? { ...rest, ...sku } : []
    }),
)
