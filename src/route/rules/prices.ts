import type { Id, Ref, SizeSlot, Sizes, Table } from '../../server/records'
import { add, divide, multiply, roundAmount, subtract, sum } from '../../util/decimal'
import { getFirstActualSize, SIZE_FIELDS, SLOTS } from './sizes'
import { getUnitSlot, type SkuUnits } from './units'

// What the customer pays for a line item follows what was done with it. Every price of one comes from here; the
// office's rules come first where there are any (`calculateLineItemTotalPrice`).

export interface PricedItem extends Sizes {
  /** For one piece of the first unit that's planned. */
  readonly unitPrice?: number
  /** For the planned quantity … */
  readonly totalPrice?: number
  /** … unless it was computed anew for what was really delivered. */
  readonly priceCalculated?: boolean
  /** Of a promotion. */
  readonly bonusKey?: string
  readonly shortReasonCode?: Partial<Ref>
  /** False: somebody has counted it, also where that's 0. */
  readonly byPlan?: boolean
  readonly sku?: SkuUnits
}

interface Quantity {
  readonly slot: SizeSlot
  readonly planned: number
  readonly actual: number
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

/** An earlier edit may have changed the total: what counts is that of the planned quantity. */
export const asOrdered = <Item extends PricedItem & { readonly id: Id }>(
  item: Item,
  storedItems: Table<Pick<PricedItem, 'totalPrice'>>,
): Item => ({ ...item, totalPrice: storedItems[item.id]?.totalPrice, priceCalculated: false })

/** What the planned quantity costs. 0 is a gift; undefined isn't known. */
export function getPlannedPrice(item: Omit<PricedItem, 'sku'>): number | undefined {
  const { totalPrice, unitPrice, bonusKey } = item
  if (typeof totalPrice === 'number') return totalPrice
  if (bonusKey) return 0
  return unitPrice ? multiply(unitPrice, getQuantities(item)[0]?.planned) : undefined
}

const getPart = (price: number | undefined, quantities: readonly Quantity[]): number =>
  divide(
    multiply(price, sum(quantities.map(({ actual }) => actual))),
    sum(quantities.map(({ planned }) => planned)),
  )

/** Of ten cases and a pallet, say, the rest of the total is for the pallet. */
const getPriceOfOthers = (item: PricedItem, first: Quantity): number =>
  Math.max(0, subtract(getPlannedPrice(item), multiply(item.unitPrice, first.planned)))

/** Quantities in several units can only be compared where the product says what the units hold. */
function toComparable(quantities: readonly Quantity[], sku: SkuUnits = {}): readonly Quantity[] {
  const baseSlot = getUnitSlot(sku.baseUnit)
  const packageSlot = getUnitSlot(sku.secondaryUnit)
  const inBaseUnits = quantities.flatMap(({ slot, planned, actual }) => {
    const held = slot === baseSlot ? 1 : slot === packageSlot ? sku.secondaryQty : undefined
    return held ? { slot, planned: multiply(planned, held), actual: multiply(actual, held) } : []
  })
  return inBaseUnits.length === quantities.length ? inBaseUnits : quantities.slice(0, 1)
}

/** Above 0 if more changed hands than planned, below 0 if less; undefined where nobody can compare the units. */
export function compareWithPlan(item: PricedItem): number | undefined {
  const quantities = getQuantities(item)
  const comparable = toComparable(quantities, item.sku)
  return comparable.length === quantities.length
    ? sum(comparable.map(({ planned, actual }) => subtract(actual, planned)))
    : undefined
}

/**
 * All that's planned of an item, and what was done with it, in its first unit: of 4 cases and 3 bottles, say, 4.5 cases.
 * Where nobody knows what the other units hold, their prices tell.
 */
export function getQuantityInFirstUnit(item: PricedItem): Pick<Quantity, 'planned' | 'actual'> {
  const quantities = getQuantities(item)
  const [first, ...others] = quantities
  if (!first) return { planned: 0, actual: 0 }
  const comparable = toComparable(quantities, item.sku)
  if (comparable.length < quantities.length && item.unitPrice) {
    const worth = divide(getPriceOfOthers(item, first), item.unitPrice)
    return { planned: add(first.planned, worth), actual: add(first.actual, getPart(worth, others)) }
  }
  const toFirst = (field: 'planned' | 'actual') =>
    divide(multiply(sum(comparable.map(each => each[field])), first.planned), comparable[0]?.planned)
  return { planned: toFirst('planned'), actual: toFirst('actual') }
}

/** Whoever takes less never pays more, and gets no more back: the unit price knows nothing of a discount for all of it. */
export function atMostPlanned(item: PricedItem, price: number): number {
  const { totalPrice = price } = item
  const quantities = getQuantities(item)
  const isMore = quantities.length === 0 || quantities.some(({ planned, actual }) => actual > planned)
  return isMore || Math.abs(price) < Math.abs(totalPrice) ? price : totalPrice
}

interface Counted {
  /** Whether an item without quantities was refused. Otherwise nobody has counted it yet, and the plan is charged. */
  readonly isCounted?: boolean
}

/** What was done with an item, at its unit price, if it has one, or else as a part of its total. */
function priceByThePiece(item: PricedItem): number {
  const { unitPrice = 0, sku } = item
  const quantities = getQuantities(item)
  const [first, ...others] = quantities
  if (!first) return 0
  const plannedPrice = getPlannedPrice(item)
  // Of a gift only what comes on top is charged.
  if (plannedPrice === 0) return multiply(unitPrice, Math.max(0, subtract(first.actual, first.planned)))
  const comparable = toComparable(quantities, sku)
  if (unitPrice <= 0) return getPart(plannedPrice, comparable)
  // Of a discounted total nothing may be left for the others.
  if (comparable.length === quantities.length) {
    const worth = multiply(multiply(unitPrice, first.planned), sum(comparable.map(({ actual }) => actual)))
    return divide(worth, comparable[0]?.planned)
  }
  return add(multiply(unitPrice, first.actual), getPart(getPriceOfOthers(item, first), others))
}

/** What an item costs: its total, as far as it was delivered or picked up as planned. */
export function getProportionalPrice(item: PricedItem, { isCounted = true }: Counted = {}): number {
  const plannedPrice = getPlannedPrice(item) ?? 0
  const hasReason = item.shortReasonCode?.id !== undefined
  const isOpen = !isCounted && !hasReason && item.byPlan !== false && getFirstActualSize(item) === 0
  if (item.priceCalculated || isOpen) return plannedPrice

  const quantities = getQuantities(item)
  const isAsPlanned = quantities.length > 0 && quantities.every(({ planned, actual }) => actual === planned)
  if (isAsPlanned && !hasReason) return plannedPrice
  // More of the same costs as much as what was planned of it.
  const comparable = toComparable(quantities, item.sku)
  // In whole cents, as what's computed when the driver counts: else two phones differ, and the day's money has a rest.
  return roundAmount(
    (compareWithPlan(item) ?? 0) > 0 && !hasReason && plannedPrice > 0
      ? getPart(plannedPrice, comparable)
      : atMostPlanned(item, priceByThePiece(item)),
  )
}
