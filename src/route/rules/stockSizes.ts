import type { SizeAliasRecord, SizeSlot, Sizes } from '../../server/records'
import { subtract } from '../../util/decimal'
import { getEntitySizes, hasDeliverySizes, hasPickupSizes, isDisregardedInStock, mapSizes } from './sizes'
import { getUnitSlot } from './units'

/** A line item, or goods on the truck beside the orders, which have a quantity in one unit. */
interface StockedItem extends Sizes {
  /** Sold from the truck: it was never planned. */
  readonly isNew?: boolean
  readonly disregardInStock?: boolean
  readonly isAdditionalMaterial?: boolean
  readonly sizeAlias?: SizeAliasRecord
  readonly quantity?: number
}

const KINDS = ['damagedSize', 'actualSize', 'actualPickupSize', 'stockSize', 'plannedSize'] as const

/** What the item says of the stock on the truck: good pieces and damaged ones apart. */
export function getStockSizes(item: StockedItem) {
  const isUnplanned = item.isNew || isDisregardedInStock(item)
  const isPickup = hasPickupSizes(item)
  const isDelivery = hasDeliverySizes(item)
  const sizes = getEntitySizes(item)

  const getSlotStockQuantity = (slot: SizeSlot): number | undefined => {
    if (item.isAdditionalMaterial && getUnitSlot(item.sizeAlias) === slot) return item.quantity
    const actual = sizes[`actualSize${slot}`]
    if (!isDelivery) return actual
    return subtract(isUnplanned ? 0 : sizes[`plannedSize${slot}`], actual)
  }

  return mapSizes(KINDS, (kind, slot) => {
    const damaged = isPickup ? item[`damagedSize${slot}`] : 0
    switch (kind) {
      case 'damagedSize':
        return damaged
      case 'actualSize':
        return item[`actualSize${slot}`]
      case 'actualPickupSize':
        return subtract(item[`actualPickupSize${slot}`], damaged)
      case 'stockSize':
        return subtract(getSlotStockQuantity(slot), damaged)
      case 'plannedSize':
        return isUnplanned ? 0 : item[`plannedSize${slot}`]
    }
  })
}
