import { createSelector } from 'reselect'
import { createItemsFilterSelectors } from '../../../fragments/itemsFilter'
import type { Named } from '../../../server/records'
import { deriveEach } from '../../../store/deriveEach'
import { groupBy } from '../../../util/collections'
import { add, divide, multiply, subtract } from '../../../util/decimal'
import type { Id, SizeAlias } from '../../records'
import { hasNoQuantities, mapSizes, SLOTS, type StockSizes } from '../../rules/sizes'
import { getUnitSlot, getUnitSlots, getUnitsByPreferredSize, hasUnit } from '../../rules/units'
import { getActiveLineItems } from '../orders/pricedOrders'
import { getConversionsByParentSkuId } from '../tables/goods'
import { routeField } from '../tables/read'
import { getAllSizeAliases } from '../tables/tables'
import { getActiveAdditionalMaterials, getActiveNotLoadedSkus } from './activeGoods'
import { getAllSkusForBilling } from './pricedSkus'
import {
  calculateStock,
  completeStock,
  getCompound,
  groupByProduct,
  type StockEntry,
  stockWithoutZeroedPackages,
  toStockEntries,
} from './stock'

// What the truck should hold now, whole packages as such.

type Conversions = ReturnType<typeof getConversionsByParentSkuId>

/** Loose units become packages as far as there are crates for them; where they run out, packages are opened. */
export function convertStockUnits(
  stock: readonly StockEntry[],
  conversions: Conversions,
): readonly StockEntry[] {
  const before = new Map(stock.map(entry => [entry.id, entry]))
  const after = new Map(before)
  const change = (id: Id, sizes: StockSizes) => {
    const entry = after.get(id)
    if (entry) after.set(id, { ...entry, ...sizes })
  }
  const addTo = (id: Id, slot: 1 | 2 | 3, quantity: number) =>
    change(id, { [`stockSize${slot}`]: add(after.get(id)?.[`stockSize${slot}`], quantity) })

  for (const entry of stock) {
    const { id, secondaryQty: size, secondaryCompoundQty } = entry
    const crate = getCompound(entry)
    const { base, packages } = getUnitSlots(entry)
    const loose = entry[`stockSize${base}`] ?? 0
    if (!size || !hasUnit(entry.secondaryUnit) || base === packages) continue
    if (crate) {
      const crateSlot = getUnitSlot(crate.baseUnit) ?? 3
      const crates = before.get(crate.id)?.[`stockSize${crateSlot}`] ?? 0
      const packed = Math.min(Math.floor(divide(loose, size)), crates)
      change(id, {
        [`stockSize${packages}`]: packed,
        [`stockSize${base}`]: subtract(loose, multiply(packed, size)),
      })
      addTo(crate.id, crateSlot, -multiply(packed, secondaryCompoundQty))
    } else if (loose < 0) {
      const opened = Math.ceil(divide(-loose, size))
      addTo(id, packages, -opened)
      addTo(id, base, multiply(opened, size))
      const child = conversions.get(id)?.find(({ sizeAlias }) => getUnitSlot(sizeAlias) !== base)?.skuChild
      if (child) addTo(child.id, getUnitSlots(child).base, multiply(opened, child.secondaryQty))
    }
  }
  return [...after.values()]
}

/** Whole packages as such, and only what there is or was. */
const toUnits = (stock: readonly StockEntry[], conversions: Conversions) =>
  stockWithoutZeroedPackages(convertStockUnits(stock, conversions)).filter(entry => !hasNoQuantities(entry))

export const calculateStockAndConvertToUnits = (...stocked: Parameters<typeof calculateStock>) =>
  toUnits(calculateStock(...stocked), stocked[2])

/** Empties lie in crates that nobody has counted: there seem to be fewer than none. */
function withoutMissingCrates(stock: readonly StockEntry[]): readonly StockEntry[] {
  const crates = new Set(stock.map(entry => getCompound(entry)?.id))
  return stock.filter(
    entry => !crates.has(entry.id) || SLOTS.every(slot => (entry[`stockSize${slot}`] ?? 0) >= 0),
  )
}

/** A delivery changes only its own products: all others aren't counted again. */
const getEntriesOfProducts = deriveEach({
  items: createSelector([getActiveLineItems, getActiveAdditionalMaterials], (lineItems, materials) =>
    groupByProduct([...lineItems, ...materials]),
  ),
  inputs: [],
  partsOf: ({ lines }) => ({ lines }),
  make: toStockEntries,
})
export const getStockFromActiveLineItems = createSelector(
  [getEntriesOfProducts, getActiveNotLoadedSkus, getConversionsByParentSkuId],
  (entries, notLoaded, conversions) =>
    withoutMissingCrates(toUnits(completeStock(entries.flat(), notLoaded, conversions), conversions)),
)

/** A product on one of the lists of the stock. */
export interface StockRow extends Named, StockSizes {
  readonly skuType?: Named
  readonly isAdditionalMaterial?: boolean
  readonly size1AliasConfig?: SizeAlias
  readonly size2AliasConfig?: SizeAlias
  readonly size3AliasConfig?: SizeAlias
  /** Of what was never loaded: its one quantity and unit. */
  readonly quantity?: number
  readonly sizeAlias?: SizeAlias
}

export const getDamagedItemsForStock = createSelector(
  [getActiveLineItems, getActiveAdditionalMaterials],
  (lineItems, materials): readonly StockRow[] => {
    const damaged = [...lineItems, ...materials].filter((item: StockSizes) =>
      SLOTS.some(slot => item[`damagedSize${slot}`]),
    )
    return [...groupBy(damaged, ({ sku }) => sku?.id).values()].flatMap(items => {
      const sku = items[0]?.sku
      if (!sku) return []
      const { id, key, description, skuType } = sku
      const units = getUnitsByPreferredSize(sku)
      return {
        id,
        key,
        description,
        skuType,
        size1AliasConfig: units[1],
        size2AliasConfig: units[2],
        size3AliasConfig: units[3],
        ...mapSizes(['damagedSize'], (_, slot) =>
          items.reduce((total, item: StockSizes) => add(total, item[`damagedSize${slot}`]), 0),
        ),
      }
    })
  },
)

/** Not loaded at the warehouse. */
export const getMissingItemsForStock = createSelector(
  [getAllSkusForBilling, getAllSizeAliases, getActiveNotLoadedSkus],
  (skus, sizeAliases, notLoaded): readonly StockRow[] =>
    notLoaded.flatMap(({ sku: id, sizeAlias, quantity = 0 }) => {
      const { key, description, skuType } = skus[id ?? ''] ?? {}
      return id ? { id, key, description, skuType, quantity, sizeAlias: sizeAliases[sizeAlias ?? ''] } : []
    }),
)

/** The stock page has a search for each of its lists. */
const fields = ['description', 'key'] as const
export const intactItemsTabSelectors = createItemsFilterSelectors(routeField('intactItemsTab'), {
  getAllItems: getStockFromActiveLineItems,
  fields,
})
export const damagedItemsTabSelectors = createItemsFilterSelectors(routeField('damagedItemsTab'), {
  getAllItems: getDamagedItemsForStock,
  fields,
})
export const missingItemsTabSelectors = createItemsFilterSelectors(routeField('missingItemsTab'), {
  getAllItems: getMissingItemsForStock,
  fields,
})
