import type { SizeAliasRecord, Sizes } from '../../server/records'
import { add, subtract } from '../../util/decimal'
import { hasDeliverySizes, hasPickupSizes, isDisregardedInStock, mapSizes, SIZE_FIELDS, SLOTS } from './sizes'
import { getUnitSlot } from './units'

/** A line item, or goods on the truck beside the orders, which have a quantity in one unit. */
interface StockedItem extends Sizes {
  /** Sold from the truck: it was never planned. */
  readonly isNew?: boolean
  /** Billed as missing on the truck: nobody got it, or gave empties for it. */
  readonly isFromSelfBilling?: boolean
  readonly disregardInStock?: boolean
  readonly isAdditionalMaterial?: boolean
  readonly sizeAlias?: SizeAliasRecord
  readonly quantity?: number
}

const KINDS = ['damagedSize', 'actualSize', 'actualPickupSize', 'stockSize', 'plannedSize'] as const
const { damagedSize, actualSize, actualPickupSize, stockSize, plannedSize } = SIZE_FIELDS
type StockSums = ReturnType<typeof mapSizes<(typeof KINDS)[number]>>
type Writable<Fields> = { -readonly [Field in keyof Fields]: Fields[Field] }

function addTo(sums: Writable<StockSums>, field: keyof StockSums, size: number | undefined) {
  if (size) sums[field] = add(sums[field], size)
}

/** What the items say of the stock on the truck: good pieces and damaged ones apart. */
export function sumStockSizes(items: readonly StockedItem[]): StockSums {
  const sums: Writable<StockSums> = mapSizes(KINDS, () => 0)
  for (const item of items) {
    const isPickup = hasPickupSizes(item)
    const isDelivery = hasDeliverySizes(item)
    const isPlanned = !item.isNew && !isDisregardedInStock(item)
    for (const slot of SLOTS) {
      const damaged = isPickup ? item[damagedSize[slot]] : 0
      const delivered = item[actualSize[slot]]
      const collected = item[actualPickupSize[slot]]
      const planned = isPlanned ? item[plannedSize[slot]] : 0
      const isMaterial = item.isAdditionalMaterial && getUnitSlot(item.sizeAlias) === slot
      const left = isDelivery ? subtract(planned, delivered) : collected
      addTo(sums, damagedSize[slot], damaged)
      addTo(sums, actualSize[slot], item.isFromSelfBilling ? 0 : delivered)
      addTo(sums, actualPickupSize[slot], subtract(collected, damaged))
      addTo(sums, stockSize[slot], subtract(isMaterial ? item.quantity : left, damaged))
      addTo(sums, plannedSize[slot], planned)
    }
  }
  return sums
}
