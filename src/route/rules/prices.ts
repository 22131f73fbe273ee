import type { Ref, Sizes } from '../../server/records'
import { add, divide, multiply, subtract, sum } from '../../util/decimal'
import { getFirstPlannedSlot, SLOTS } from './sizes'

export interface PricedItem extends Sizes {
  readonly unitPrice?: number
  /** For the planned quantity … */
  readonly totalPrice?: number
  /** … unless it was computed anew for what was really delivered. */
  readonly priceCalculated?: boolean
  readonly shortReasonCode?: Partial<Ref>
}

/** The item's own total, for what was really delivered or picked up of it. */
export function getProportionalPrice(item: PricedItem): number {
  if (item.priceCalculated) return item.totalPrice ?? 0
  const { plannedSize, actualSize } = getFirstPlannedSlot(item)
  return divide(multiply(actualSize, item.totalPrice), plannedSize)
}

/**
 * What an item costs beside the quantity in its first unit: ten cases and a pallet, say. The unit price is that of
 * the cases; the pallet's share of the total follows its own quantity.
 */
export function getPriceOfOtherUnits(item: PricedItem): number {
  const { plannedSize } = getFirstPlannedSlot(item)
  const share = subtract(item.totalPrice, multiply(item.unitPrice, plannedSize))
  const [planned, actual] = getOtherUnits(item)
  return planned > 0 && share > 0 ? divide(multiply(share, actual), planned) : 0
}

/** The sums of what is planned and of what changed hands, in all units but the first one planned. */
function getOtherUnits(item: Sizes): readonly [planned: number, actual: number] {
  const isDelivered = SLOTS.some(slot => (item[`plannedSize${slot}`] ?? 0) > 0)
  const sizes = SLOTS.map(slot =>
    isDelivered
      ? [item[`plannedSize${slot}`] ?? 0, item[`actualSize${slot}`] ?? 0]
      : [item[`plannedPickupSize${slot}`] ?? 0, item[`actualPickupSize${slot}`] ?? 0],
  )
  const others = sizes.filter(([planned = 0]) => planned > 0).slice(1)
  return [sum(others.map(([planned]) => planned)), sum(others.map(([, actual]) => actual))]
}

/** At the unit price, if there's one, or else at a part of the total. */
export const getPriceOfActualSize = (item: PricedItem): number =>
  item.unitPrice
    ? add(multiply(getFirstPlannedSlot(item).actualSize, item.unitPrice), getPriceOfOtherUnits(item))
    : getProportionalPrice({ ...item, priceCalculated: false })

/** What an item costs once it was delivered or picked up. Short ones are charged by the piece. */
export function getDeliveredPrice(item: PricedItem): number {
  const { plannedSize, actualSize } = getFirstPlannedSlot(item)
  const isShort = actualSize < plannedSize || item.shortReasonCode?.id !== undefined
  const isByThePiece = isShort || getPriceOfOtherUnits(item) > 0
  return isByThePiece && !item.priceCalculated ? getPriceOfActualSize(item) : getProportionalPrice(item)
}
