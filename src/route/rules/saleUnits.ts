import type { SizeAliasConfigs, SizeAliasRecord, SizeSlot } from '../../server/records'
import { sortByKey } from '../../util/collections'
import { divide, multiply, roundAmount, roundDown, subtract, sum } from '../../util/decimal'
import type { QuantityName } from '../actions/newOrders'
import { SLOTS, type StockSizes } from './sizes'
import { getPiecesPerPackage, getUnitSlot, type SkuUnits } from './units'

/** A unit in which a product is sold or collected. */
export interface SaleUnit {
  /** The field in which its quantity is typed. */
  readonly name: QuantityName
  readonly slot: SizeSlot
  readonly unit: SizeAliasRecord
  /** How many pieces one holds. Nobody knows that of a pallet: it's sold as such, and only a rule can price it. */
  readonly pieces?: number
}
export interface SaleQuantity extends SaleUnit {
  readonly quantity: number
}

/** All of a product's units, in the order of their slots. */
export function getSaleUnits(sku: SkuUnits): readonly SaleUnit[] {
  const units = [
    { name: 'firstQuantity', unit: sku.baseUnit, pieces: 1 },
    { name: 'secondQuantity', unit: sku.secondaryUnit, pieces: getPiecesPerPackage(sku) },
    { name: 'thirdQuantity', unit: sku.tertiaryUnit },
  ] as const
  const bySlot = new Map<SizeSlot, SaleUnit>()
  for (const { unit, ...rest } of units) {
    const slot = getUnitSlot(unit)
    // Of units that share a slot the first counts.
    if (unit && slot && !bySlot.has(slot)) bySlot.set(slot, { ...rest, unit, slot })
  }
  return sortByKey([...bySlot.values()], ({ slot }) => slot)
}

/** A product with what the truck has of it. */
type Stocked = SkuUnits & StockSizes & SizeAliasConfigs

/** The first unit in which a product was planned, or else in which something of it is left. Pallets come last. */
function getMainUnit(product: Stocked): SaleUnit {
  const units = getSaleUnits(product)
  const pallets = units.find(({ name }) => name === 'thirdQuantity')
  const slots = sortByKey(SLOTS, slot => Number(slot === pallets?.slot))
  const has = (kind: 'plannedSize' | 'stockSize') => slots.find(each => (product[`${kind}${each}`] ?? 0) > 0)
  const slot = has('plannedSize') ?? has('stockSize') ?? 1
  const unit = { ...product[`size${slot}AliasConfig`], preferredSize: slot } as SizeAliasRecord
  return units.find(each => each.slot === slot) ?? { name: 'firstQuantity', slot, unit, pieces: 1 }
}

/** Where the office allows it a product is sold in all its units, else in one. */
export function getOfferedUnits(product: Stocked, inAllUnits: boolean): readonly SaleUnit[] {
  const all = inAllUnits ? getSaleUnits(product) : []
  return all.length > 0 ? all : [getMainUnit(product)]
}

const countPieces = (quantities: readonly SaleQuantity[]): number =>
  sum(quantities.map(({ quantity, pieces }) => multiply(quantity, pieces)))

/** How much of a product can be sold in a unit, beside what is sold of it in other units. */
export function getRoom(product: Stocked, unit: SaleUnit, others: readonly SaleQuantity[] = []): number {
  const { slot, pieces, unit: alias } = unit
  const units = getSaleUnits(product)
  const isPacked = pieces !== undefined && units.some(each => each.slot === slot)
  const stock = (isPacked ? units : [unit]).map(each => ({
    ...each,
    quantity: product[`stockSize${each.slot}`] ?? 0,
  }))
  const room = isPacked
    ? divide(subtract(countPieces(stock), countPieces(others)), pieces)
    : (stock[0]?.quantity ?? 0)
  return Math.max(0, roundDown(room, alias.sizeDecimalPlaces ?? 0))
}

/** Tells whether the truck has less than that. */
export const isTooMuch = (product: Stocked, quantities: readonly SaleQuantity[]): boolean =>
  quantities.some(
    each =>
      each.quantity >
      getRoom(
        product,
        each,
        quantities.filter(other => other !== each),
      ),
  )

/** By the product's price, which is that of a package; undefined when nobody knows how many packages it is. */
export const getPriceByPackage = (
  sku: SkuUnits,
  price: number,
  quantities: readonly SaleQuantity[],
): number | undefined =>
  quantities.some(({ pieces }) => pieces === undefined)
    ? undefined
    : roundAmount(divide(multiply(price, countPieces(quantities)), getPiecesPerPackage(sku)))
