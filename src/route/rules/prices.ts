import type { Ref, SizeAliasConfigs, SizeSlot, Sizes } from '../../server/records'
import { add, divide, multiply, roundAmount, subtract, sum } from '../../util/decimal'
import { hasReason } from './reasonCodes'
import {
  findSlotInWhole,
  getCountedKinds,
  getFirstActualSize,
  isUnplanned,
  mapSizes,
  SIZE_FIELDS,
  SLOTS,
} from './sizes'
import { getUnitSlot, type SkuUnits } from './units'

// What the customer pays follows what was done with the goods. `priceStop` asks here once for each line item and order:
// everybody else reads their `totalPrice`.

interface OrderedItem extends Sizes {
  /** For one piece of the first unit that's planned. */
  readonly unitPrice?: number
  /** For the planned quantity, or for what was sold without a plan. */
  readonly totalPrice?: number
  /** Of a promotion. */
  readonly bonusKey?: string
  readonly sku?: SkuUnits
}

export interface PricedItem extends Sizes, SizeAliasConfigs {
  readonly unitPrice?: number
  /** By `getPlannedPrice`. */
  readonly plannedPrice?: number
  /** Sold on the road, for its total: the unit price may be without tax. */
  readonly isNew?: boolean
  readonly shortReasonCode?: Partial<Ref>
  /** False: somebody has counted it, also where that's 0. */
  readonly byPlan?: boolean
  readonly sku?: SkuUnits
  /** Of an order that's counted as a whole: its line items. It costs what they do. */
  readonly parts?: readonly PricedItem[]
}

interface Quantity {
  readonly slot: SizeSlot
  readonly planned: number
  readonly actual: number
  /** That one of the unit holds, where it's known. */
  readonly pieces?: number
}

const quantitiesIn = (item: Sizes, planned: 'plannedSize' | 'plannedPickupSize') => {
  const actual = planned === 'plannedSize' ? 'actualSize' : 'actualPickupSize'
  return SLOTS.map(
    (slot): Quantity => ({
      slot,
      planned: item[SIZE_FIELDS[planned][slot]] ?? 0,
      actual: item[SIZE_FIELDS[actual][slot]] ?? 0,
    }),
  ).filter(quantity => quantity.planned > 0)
}

/** In each unit that's planned: of the delivery, if there is one, or else of the pickup. */
function getQuantities(item: Sizes): readonly Quantity[] {
  const delivered = quantitiesIn(item, 'plannedSize')
  return delivered.length > 0 ? delivered : quantitiesIn(item, 'plannedPickupSize')
}

/** What the planned quantity costs. 0 is a gift; undefined isn't known. */
export function getPlannedPrice(item: OrderedItem): number | undefined {
  const { totalPrice, unitPrice, bonusKey } = item
  if (typeof totalPrice === 'number') return totalPrice
  if (bonusKey) return 0
  return unitPrice ? roundAmount(multiply(unitPrice, compareUnits(item).inFirst.planned)) : undefined
}

/** As far as the product says it: of a pallet it doesn't. */
const getPiecesIn = (slot: SizeSlot, { baseUnit, secondaryUnit, secondaryQty }: SkuUnits = {}) => {
  if (slot === getUnitSlot(baseUnit)) return 1
  return slot === getUnitSlot(secondaryUnit) ? secondaryQty : undefined
}

const sumUp = (quantities: readonly Quantity[]) => ({
  planned: sum(quantities.map(({ planned, pieces }) => multiply(planned, pieces ?? 1))),
  actual: sum(quantities.map(({ actual, pieces }) => multiply(actual, pieces ?? 1))),
})

/** What can be compared with the first unit, in that: 4 cases and 3 bottles, say, are 4.5 cases. Then all others. */
function compareUnits(item: Sizes & { readonly sku?: SkuUnits }) {
  const quantities = getQuantities(item).map(each => ({ ...each, pieces: getPiecesIn(each.slot, item.sku) }))
  const [first] = quantities
  const isLikeFirst = (each: Quantity) => each === first || Boolean(first?.pieces && each.pieces)
  const { planned, actual } = sumUp(quantities.filter(isLikeFirst))
  const pieces = first?.pieces ?? 1
  return {
    inFirst: { planned: divide(planned, pieces), actual: divide(actual, pieces) },
    others: sumUp(quantities.filter(each => !isLikeFirst(each))),
    isPalletFirst: first?.slot === getUnitSlot(item.sku?.tertiaryUnit),
  }
}

/**
 * All that's planned of an item, and what was done with it, in its first unit. Of pallets nobody knows what they hold: the
 * rest of the total is for them.
 */
export function getQuantityInFirstUnit(item: PricedItem): Pick<Quantity, 'planned' | 'actual'> {
  const { inFirst, others } = compareUnits(item)
  if (others.planned === 0 || !item.unitPrice) return inFirst
  const worth = Math.max(0, subtract(divide(item.plannedPrice, item.unitPrice), inFirst.planned))
  return {
    planned: add(inFirst.planned, worth),
    actual: add(inFirst.actual, divide(multiply(worth, others.actual), others.planned)),
  }
}

/** What a line costs of an order that was counted as a whole: in each unit, the same share is missing of all lines. */
export function getPriceOfPart(
  part: PricedItem,
  order: PricedItem,
  whole: Pick<Quantity, 'planned' | 'actual'> = getQuantityInFirstUnit(order),
): number {
  const kinds = getCountedKinds(part)
  const ofOrder = quantitiesIn(order, kinds.planned)
  const came = mapSizes([kinds.actual], (_, slot) => {
    const slotOfOrder = findSlotInWhole(part, slot, order)
    const { planned, actual } = ofOrder.find(each => each.slot === slotOfOrder) ?? whole
    return divide(multiply(part[`${kinds.planned}${slot}`], actual), planned)
  })
  const ofPart = getQuantityInFirstUnit({ ...part, ...came })
  const { planned, actual } = ofPart.planned === 0 ? whole : ofPart
  return divide(multiply(part.plannedPrice, actual), planned)
}

/** Nearly all lines are, which takes no sums to see. */
function isAsPlanned(item: PricedItem): boolean {
  const quantities = getQuantities(item)
  return quantities.length > 0 && quantities.every(({ planned, actual }) => planned === actual)
}

/** Less changed hands than planned. Nothing is missing where a case came in place of loose bottles. */
export function isShort(item: PricedItem): boolean {
  if (isAsPlanned(item)) return false
  const { inFirst, others, isPalletFirst } = compareUnits(item)
  // A pallet is more than some cases.
  const [pallets, rest] = isPalletFirst ? [inFirst, others] : [others, inFirst]
  return (subtract(pallets.actual, pallets.planned) || subtract(rest.actual, rest.planned)) < 0
}

/** Whoever takes less never pays more, and gets no more back: the unit price knows nothing of a discount for all of it. */
export const atMostPlanned = ({ plannedPrice }: PricedItem, price: number): number =>
  plannedPrice === undefined || Math.abs(price) < Math.abs(plannedPrice) ? price : plannedPrice

/**
 * What an item costs: its total, as far as it was delivered or picked up as planned. What is less costs its unit price,
 * if it has one, and what is more as much as what was planned of it. Without quantities the plan is charged, until it's
 * final that nothing more will change hands.
 */
export function getProportionalPrice(item: PricedItem, isFinal: boolean): number | undefined {
  const { plannedPrice } = item
  const isOpen =
    !isFinal && !hasReason(item.shortReasonCode) && item.byPlan !== false && getFirstActualSize(item) === 0
  if (plannedPrice === undefined || isOpen || isAsPlanned(item)) return plannedPrice

  const { planned, actual } = getQuantityInFirstUnit(item)
  if (planned === 0) return isUnplanned(item) ? plannedPrice : 0
  if (item.parts) {
    return roundAmount(sum(item.parts.map(part => getPriceOfPart(part, item, { planned, actual }))))
  }
  if (planned === actual) return plannedPrice
  const { unitPrice = 0 } = item
  // Of a gift only what comes on top is charged.
  if (plannedPrice === 0) return roundAmount(multiply(unitPrice, Math.max(0, subtract(actual, planned))))
  // In whole cents, as when the driver counts: else two phones differ, and the day's money has a rest.
  const byUnit = multiply(unitPrice, actual)
  // The total was rounded: without a discount in it, the unit price says better what a kilo more costs.
  if (roundAmount(multiply(unitPrice, planned)) === plannedPrice) return roundAmount(byUnit)
  return roundAmount(
    actual < planned && unitPrice > 0 && !item.isNew
      ? atMostPlanned(item, byUnit)
      : divide(multiply(plannedPrice, actual), planned),
  )
}
