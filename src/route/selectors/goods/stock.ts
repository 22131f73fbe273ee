import type { Named, SizeAliasConfigs } from '../../../server/records'
import { groupBy } from '../../../util/collections'
import { add, divide, multiply, subtract, sum } from '../../../util/decimal'
import type { Id, RecordOf, SizeSlot, Sku } from '../../records'
import {
  getFirstActualSize,
  hasNoQuantities,
  hasPickupSizes,
  mapSizes,
  SLOTS,
  type StockSizes,
} from '../../rules/sizes'
import { type StockedItem, sumStockSizes, toStockSizes } from '../../rules/stockSizes'
import {
  getSecondaryQty,
  getUnitSlot,
  getUnitSlots,
  hasUnit,
  type SkuUnits,
  toSlotUnits,
} from '../../rules/units'
import type { getConversionsByParentSkuId } from '../tables/goods'
import type { JoinedConversion, SkuWithPrice } from '../tables/joined'

// The stock is never kept: it follows from what was planned and what became of it.

/** A product with what the truck has of it. */
export interface StockEntry extends Sku, StockSizes, SizeAliasConfigs {
  /** Goods that lie on the truck beside the orders. */
  readonly isAdditionalMaterial?: boolean
  /** It came with another product, which was delivered. */
  readonly isImplicit?: boolean
}

interface StockedLine extends StockedItem, SizeAliasConfigs {
  readonly sku?: SkuWithPrice
  readonly isAdditionalMaterial?: boolean
}
type Conversions = ReturnType<typeof getConversionsByParentSkuId>
type NotLoadedSkus = readonly RecordOf<'notLoadedSkus'>[]

/** One entry for each product. Of all but its quantities the newest counts. */
const sumEntries = (entries: readonly StockEntry[]): readonly StockEntry[] =>
  [...groupBy(entries, ({ id }) => id).values()].flatMap((same): readonly StockEntry[] =>
    same.length === 1 ? same : [Object.assign({}, ...same, sumStockSizes(same))],
  )

/** What was to be picked up counts once it's on the truck, and what is no stock once it was handed over. */
function isInStock(item: StockedItem): boolean {
  const isDone = getFirstActualSize(item) > 0
  return item.disregardInStock ? isDone && !hasPickupSizes(item) : isDone || !hasPickupSizes(item)
}
interface ProductLines {
  readonly id: Id
  readonly lines: readonly StockedLine[]
}
export const groupByProduct = (items: readonly StockedLine[]): readonly ProductLines[] =>
  [...groupBy(items, ({ sku }) => sku?.id)].flatMap(([id, lines]) => (id ? { id, lines } : []))

/** What the lines of one product leave of it on the truck; nothing where none of them has to do with the stock. */
export function toStockEntries({ lines }: Pick<ProductLines, 'lines'>): readonly StockEntry[] {
  const stocked = lines.filter(isInStock)
  const [first] = stocked
  if (!first?.sku) return []
  const { size1AliasConfig, size2AliasConfig, size3AliasConfig } = first
  const units = first.sku.baseUnit
    ? toSlotUnits(first.sku)
    : { size1AliasConfig, size2AliasConfig, size3AliasConfig }
  const isAdditionalMaterial = stocked.some(line => line.isAdditionalMaterial)
  const sizes = sumStockSizes(stocked.map(toStockSizes))
  return [Object.assign({}, first.sku, units, sizes, { isAdditionalMaterial, price: undefined })]
}
export const getStockFromLineItems = (items: readonly StockedLine[]): readonly StockEntry[] =>
  groupByProduct(items).flatMap(toStockEntries)

function toImplicitEntry(parent: StockEntry, conversion: JoinedConversion): readonly StockEntry[] {
  if (!conversion.skuChild) return []
  const { price: _, ...sku } = conversion.skuChild
  const slot = getUnitSlot(conversion.sizeAlias) ?? 1
  const parentSlot = getUnitSlot(conversion.parentSkuSizeAlias) ?? 1
  const converted = multiply(parent[`actualSize${parentSlot}`], conversion.qty)
  // Bottles from an open crate come back one by one. What comes in no crates is converted already.
  const isLoose = getUnitSlots(parent).base === slot && slot !== parentSlot
  const loose = isLoose ? parent[`actualSize${slot}`] : 0
  return [
    {
      ...sku,
      [`size${slot}AliasConfig`]: conversion.sizeAlias,
      ...toSlotUnits(sku),
      [`stockSize${slot}`]: add(converted, loose),
      isImplicit: true,
    },
  ]
}
/** Customers swap crates: for each full one that they get, an empty one comes back onto the truck. */
const addImplicitsToStock = (stock: readonly StockEntry[], conversions: Conversions) =>
  sumEntries([
    ...stock,
    ...stock.flatMap(entry =>
      (conversions.get(entry.id) ?? []).flatMap(conversion => toImplicitEntry(entry, conversion)),
    ),
  ])

/** Less what was never loaded. */
export const addMissingItems = (
  stock: readonly StockEntry[],
  notLoadedSkus: NotLoadedSkus,
): readonly StockEntry[] =>
  stock.map(entry => {
    const notLoaded = notLoadedSkus.filter(({ sku }) => sku === entry.id)
    if (notLoaded.length === 0) return entry
    const missingIn = (slot: SizeSlot) => {
      const unit = entry[`size${slot}AliasConfig`]?.id
      return sum(notLoaded.filter(({ sizeAlias }) => sizeAlias === unit).map(({ quantity }) => quantity))
    }
    return {
      ...entry,
      ...mapSizes(['missingSize'], (_, slot) => missingIn(slot)),
      ...mapSizes(['stockSize'], (_, slot) => subtract(entry[`stockSize${slot}`], missingIn(slot))),
    }
  })

/** The crate in which a package comes. */
export const getCompound = ({ secondaryCompound, secondaryCompoundQty }: StockEntry) =>
  secondaryCompoundQty ? (secondaryCompound as (Named & SkuUnits) | undefined) : undefined

/** How many packages can be made of the loose pieces. Where pieces are missing, so many are opened: it's below zero. */
export function countNewPackages(entry: StockEntry): number {
  const { base, packages } = getUnitSlots(entry)
  return hasUnit(entry.secondaryUnit) && base !== packages
    ? Math.floor(divide(entry[`stockSize${base}`], entry.secondaryQty))
    : 0
}
export function makePackages(entry: StockEntry, count: number): StockEntry {
  if (count === 0) return entry
  const { base, packages } = getUnitSlots(entry)
  return {
    ...entry,
    [`stockSize${packages}`]: add(entry[`stockSize${packages}`], count),
    [`stockSize${base}`]: subtract(entry[`stockSize${base}`], multiply(count, getSecondaryQty(entry))),
  }
}

/** Counts packages that come in crates as loose units, and their crates apart. */
const convertSkusWithCompoundToBase = (stock: readonly StockEntry[], conversions: Conversions) =>
  sumEntries(
    stock.flatMap((entry): readonly StockEntry[] => {
      const crate = getCompound(entry)
      const slots = getUnitSlots(entry)
      if (!crate || slots.base === slots.packages) return [entry]
      const packages = entry[`stockSize${slots.packages}`] ?? 0
      const loose = makePackages(entry, -packages)
      if (!conversions.has(entry.id)) return [loose]
      const crateSlot = getUnitSlots(crate).base
      const crates: StockEntry = {
        ...crate,
        [`stockSize${crateSlot}`]: multiply(packages, entry.secondaryCompoundQty),
        [`actualPickupSize${crateSlot}`]: packages,
        [`size${crateSlot}AliasConfig`]: crate.baseUnit,
      }
      return [loose, crates]
    }),
  )

/** Loose units become packages as far as there are crates for them; where they run out, packages are opened. */
export function convertStockUnits(
  stock: readonly StockEntry[],
  conversions: Conversions,
): readonly StockEntry[] {
  const before = new Map(stock.map(entry => [entry.id, entry]))
  const after = new Map(before)
  const change = (id: Id, toChanged: (entry: StockEntry) => StockEntry) => {
    const entry = after.get(id)
    if (entry) after.set(id, toChanged(entry))
  }
  const addTo = (id: Id, slot: SizeSlot, quantity: number) =>
    change(id, entry => ({ ...entry, [`stockSize${slot}`]: add(entry[`stockSize${slot}`], quantity) }))

  for (const entry of stock) {
    const crate = getCompound(entry)
    const crateSlot = getUnitSlot(crate?.baseUnit) ?? 3
    const crates = (crate && before.get(crate.id)?.[`stockSize${crateSlot}`]) ?? 0
    const count = Math.min(countNewPackages(entry), crates)
    if (count === 0) continue
    change(entry.id, changed => makePackages(changed, count))
    if (crate) {
      addTo(crate.id, crateSlot, -multiply(count, entry.secondaryCompoundQty))
      continue
    }
    // Of an opened package all empties are expected.
    const { base } = getUnitSlots(entry)
    const child = conversions
      .get(entry.id)
      ?.find(({ sizeAlias }) => getUnitSlot(sizeAlias) !== base)?.skuChild
    if (child) addTo(child.id, getUnitSlots(child).base, -multiply(count, child.secondaryQty))
  }
  return [...after.values()]
}

/** Only what there is or was. Crates of which none is left say nothing. */
export function stockWithoutZeroedPackages(stock: readonly StockEntry[]): readonly StockEntry[] {
  const crates = new Set(stock.map(({ secondaryCompound }) => secondaryCompound?.id))
  return stock.filter(entry =>
    crates.has(entry.id) ? SLOTS.some(slot => entry[`stockSize${slot}`]) : !hasNoQuantities(entry),
  )
}

/** What follows from the lines: empties that came back, less what was never loaded, without packages. */
export const calculateStock = (
  entries: readonly StockEntry[],
  notLoadedSkus: NotLoadedSkus,
  conversions: Conversions,
): readonly StockEntry[] =>
  convertSkusWithCompoundToBase(
    addMissingItems(addImplicitsToStock(entries, conversions), notLoadedSkus),
    conversions,
  )

/** The same with whole packages as such. */
export const calculateStockAndConvertToUnits = (
  entries: readonly StockEntry[],
  notLoadedSkus: NotLoadedSkus,
  conversions: Conversions,
): readonly StockEntry[] =>
  stockWithoutZeroedPackages(
    convertStockUnits(calculateStock(entries, notLoadedSkus, conversions), conversions),
  )
