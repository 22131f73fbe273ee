import type { SizeSlot, Sizes } from '../../server/records'
import { add, subtract } from '../../util/decimal'
import { hasDeliverySizes, hasPickupSizes, mapSizes, SIZE_FIELDS, SLOTS, type StockSizes } from './sizes'

/** A line item, or goods on the truck beside the orders. */
export interface StockedItem extends Sizes {
  /** Sold from the truck: it was never planned. */
  readonly isNew?: boolean
  /** Billed as missing on the truck: nobody got it, or gave empties for it. */
  readonly isFromSelfBilling?: boolean
  readonly disregardInStock?: boolean
}

const KINDS = ['damagedSize', 'actualSize', 'actualPickupSize', 'stockSize', 'plannedSize'] as const
const { damagedSize, actualSize, actualPickupSize, stockSize, plannedSize } = SIZE_FIELDS

/** What several rows of the stock have together. */
export const sumStockSizes = (entries: readonly StockSizes[]) =>
  mapSizes(KINDS, (kind, slot) => {
    const field = SIZE_FIELDS[kind][slot]
    let total = 0
    for (const entry of entries) if (entry[field]) total = add(total, entry[field])
    return total
  })

/** How much was loaded for the customer. */
export const getLoadedSize = (item: StockedItem, slot: SizeSlot): number =>
  item.isNew || item.disregardInStock ? 0 : (item[plannedSize[slot]] ?? 0)

/**
 * What an item says of the stock on the truck: good pieces and damaged ones apart. Of what is delivered and picked up the
 * delivery counts.
 */
export function toStockSizes(item: StockedItem): StockSizes {
  const isPickup = hasPickupSizes(item)
  const isDelivery = hasDeliverySizes(item)
  const sizes: { [field: string]: number | undefined } = {}
  for (const slot of SLOTS) {
    const loaded = getLoadedSize(item, slot)
    const delivered = item[actualSize[slot]]
    const damaged = isPickup ? item[damagedSize[slot]] : 0
    const collected = subtract(item[actualPickupSize[slot]], damaged)
    sizes[plannedSize[slot]] = loaded
    sizes[actualSize[slot]] = item.isFromSelfBilling ? 0 : delivered
    sizes[damagedSize[slot]] = damaged
    sizes[actualPickupSize[slot]] = collected
    sizes[stockSize[slot]] = isDelivery ? subtract(subtract(loaded, delivered), damaged) : collected
  }
  return sizes
}
