import type { Ref, Sizes } from '../../server/records'
import { divide, multiply } from '../../util/decimal'
import { getFirstPlannedSlot } from './sizes'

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

/** At the unit price, if there's one, or else at a part of the total. */
export const getPriceOfActualSize = (item: PricedItem): number =>
  item.unitPrice
    ? multiply(getFirstPlannedSlot(item).actualSize, item.unitPrice)
    : getProportionalPrice({ ...item, priceCalculated: false })

/** What an item costs once it was delivered or picked up. Short ones are charged by the piece. */
export function getDeliveredPrice(item: PricedItem): number {
  const { plannedSize, actualSize } = getFirstPlannedSlot(item)
  const isShort = actualSize < plannedSize || item.shortReasonCode?.id !== undefined
  return isShort && !item.priceCalculated ? getPriceOfActualSize(item) : getProportionalPrice(item)
}
