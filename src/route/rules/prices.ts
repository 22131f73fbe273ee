import type { Ref, Sizes } from '../../server/records'
import { add, divide, multiply, subtract, sum } from '../../util/decimal'
import { getFirstActualSize, getFirstPlannedSlot, SLOTS } from './sizes'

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

/** The sizes in all units but the first one planned, one after the other. */
function getOtherUnits(item: Sizes): readonly (readonly [planned: number, actual: number])[] {
  const isDelivered = SLOTS.some(slot => (item[`plannedSize${slot}`] ?? 0) > 0)
  return SLOTS.map((slot): [number, number] =>
    isDelivered
      ? [item[`plannedSize${slot}`] ?? 0, item[`actualSize${slot}`] ?? 0]
      : [item[`plannedPickupSize${slot}`] ?? 0, item[`actualPickupSize${slot}`] ?? 0],
  )
    .filter(([planned]) => planned > 0)
    .slice(1)
}

/**
 * What of the total is for other units than the first: of ten cases and a pallet, say, the pallet's part. The unit
 * price is that of the cases.
 */
function getPlannedPriceOfOtherUnits(item: PricedItem): number {
  if (getOtherUnits(item).length === 0) return 0
  const { plannedSize } = getFirstPlannedSlot(item)
  return Math.max(0, subtract(item.totalPrice, multiply(item.unitPrice, plannedSize)))
}

/** What of the total is for those other units, by the quantities that were really delivered. */
export function getPriceOfOtherUnits(item: PricedItem): number {
  const units = getOtherUnits(item)
  const planned = sum(units.map(([size]) => size))
  const actual = sum(units.map(([, size]) => size))
  return divide(multiply(getPlannedPriceOfOtherUnits(item), actual), planned)
}

/** At the unit price, if there's one, or else at a part of the total. */
const getPriceOfActualSize = (item: PricedItem): number =>
  item.unitPrice
    ? add(multiply(getFirstPlannedSlot(item).actualSize, item.unitPrice), getPriceOfOtherUnits(item))
    : getProportionalPrice({ ...item, priceCalculated: false })

/** What an item costs once it was delivered or picked up. Short ones are charged by the piece. */
export function getDeliveredPrice(item: PricedItem): number {
  const { plannedSize, actualSize } = getFirstPlannedSlot(item)
  const isShort = actualSize < plannedSize || item.shortReasonCode?.id !== undefined
  const isByThePiece = isShort || getPlannedPriceOfOtherUnits(item) > 0
  return isByThePiece && !item.priceCalculated ? getPriceOfActualSize(item) : getProportionalPrice(item)
}

/** As planned, until it's recorded what was done. */
export const getCurrentPrice = (item: PricedItem): number =>
  getFirstActualSize(item) > 0 || item.shortReasonCode?.id !== undefined
    ? getDeliveredPrice(item)
    : (item.totalPrice ?? 0)
