import { createSelector } from 'reselect'
import { createItemsFilterSelectors } from '../../../fragments/itemsFilter'
import type { TextKey } from '../../../i18n/messages'
import type { Named } from '../../../server/records'
import { deriveEach } from '../../../store/deriveEach'
import { groupBy, sortByKey } from '../../../util/collections'
import { add, divide, multiply, subtract } from '../../../util/decimal'
import type { Id, SizeAlias } from '../../records'
import { ARRIVED_ORIGIN, COMPLETED, DEPARTED_ORIGIN, STARTED } from '../../routeStatus'
import { hasNoQuantities, mapSizes, SLOTS, type StockSizes } from '../../rules/sizes'
import { getUnitSlot, getUnitsByPreferredSize, hasUnit, type SkuUnits } from '../../rules/units'
import { getActiveLineItems } from '../orders/pricedOrders'
import { getConversionsByParentSkuId } from '../tables/goods'
import { routeField } from '../tables/read'
import { getAllSizeAliases, getNotLoadedSkus, getRawRoute, getRawTransports } from '../tables/tables'
import { getActiveAdditionalMaterials } from './activeGoods'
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

const slotsOf = ({ baseUnit, secondaryUnit, tertiaryUnit }: SkuUnits) => ({
  base: getUnitSlot(baseUnit) ?? 1,
  packages: getUnitSlot(secondaryUnit) ?? 2,
  pallets: getUnitSlot(tertiaryUnit) ?? 3,
})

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
    const { base, packages } = slotsOf(entry)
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
      if (child) addTo(child.id, slotsOf(child).base, multiply(opened, child.secondaryQty))
    }
  }
  return [...after.values()]
}

/** Whole packages as such, and only what there is or was. */
const toUnits = (stock: readonly StockEntry[], conversions: Conversions) =>
  stockWithoutZeroedPackages(convertStockUnits(stock, conversions)).filter(entry => !hasNoQuantities(entry))

export const calculateStockAndConvertToUnits = (...stocked: Parameters<typeof calculateStock>) =>
  toUnits(calculateStock(...stocked), stocked[2])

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
  [getEntriesOfProducts, getNotLoadedSkus, getConversionsByParentSkuId],
  (entries, notLoaded, conversions) =>
    toUnits(completeStock(entries.flat(), Object.values(notLoaded), conversions), conversions),
)

/** A product on one of the lists for printing. */
export interface StockRow extends Named, StockSizes {
  readonly skuType?: { readonly id?: Id }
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
  [getAllSkusForBilling, getAllSizeAliases, getNotLoadedSkus],
  (skus, sizeAliases, notLoaded): readonly StockRow[] =>
    Object.values(notLoaded).flatMap(({ sku: id, sizeAlias, quantity = 0 }) => {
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

/** By the types of the products and their keys. Goods that lie beside the orders come last. */
export function orderItemsToPrint<Row extends StockRow>(rows: readonly Row[]): readonly Row[] {
  const typeOf = ({ skuType }: Row) => skuType?.id ?? 0
  const numberOf = ({ key }: Row) => Number(key) || 0
  const sort = (group: readonly Row[]) => sortByKey(sortByKey(group, numberOf), typeOf)
  const goods = rows.filter(({ isAdditionalMaterial }) => !isAdditionalMaterial)
  return [
    ...sort(goods.filter(typeOf)),
    ...goods.filter(row => !typeOf(row)),
    ...sort(rows.filter(({ isAdditionalMaterial }) => isAdditionalMaterial)),
  ]
}

const hasAny = (row: StockSizes, kind: 'stockSize' | 'damagedSize') =>
  SLOTS.some(slot => (row[`${kind}${slot}`] ?? 0) > 0)

export const getItemsForStockOrdered = createSelector([getStockFromActiveLineItems], stock =>
  orderItemsToPrint(
    stock
      .filter(entry => hasAny(entry, 'stockSize'))
      .map(entry => ({ ...entry, ...mapSizes(['damagedSize'], () => 0) })),
  ),
)
export const getDamagedForStockOrdered = createSelector([getDamagedItemsForStock], items =>
  orderItemsToPrint(items.filter(item => hasAny(item, 'damagedSize'))),
)
export const getMissingItemsForStockOrdered = createSelector([getMissingItemsForStock], orderItemsToPrint)

/** What a slot of a row says: damaged pieces have lists of their own. */
export const getPrintedQuantity = (row: StockSizes, slot: 1 | 2 | 3): number =>
  row[`damagedSize${slot}`] || row[`stockSize${slot}`] || 0

/** A product has all its slots, also those for which it has no unit: the printer app expects "5 UN / 0 ". */
const holdsSlot = (row: StockRow & SkuUnits, slot: 1 | 2 | 3): boolean =>
  row.baseUnit
    ? Object.values(slotsOf(row)).some(held => held === slot)
    : row[`size${slot}AliasConfig`] !== undefined

function getQuantityText(row: StockRow & SkuUnits): string {
  const textOf = (slot: 1 | 2 | 3) =>
    `${getPrintedQuantity(row, slot)} ${row[`size${slot}AliasConfig`]?.key ?? ''}`
  const isFilled = (slot: 1 | 2 | 3) => getPrintedQuantity(row, slot) !== 0
  const usual = ([1, 2] as const).filter(slot => holdsSlot(row, slot))
  // Pallets are named only where there are some, and alone where there's nothing else.
  const pallets = ([3] as const).filter(slot => holdsSlot(row, slot) && isFilled(slot))
  const shown = pallets.length > 0 && !usual.some(isFilled) ? pallets : [...usual, ...pallets]
  if (shown.length > 0) return shown.map(textOf).join(' / ')
  if (row.sizeAlias && (row.quantity ?? 0) > 0) return `${row.quantity} ${row.sizeAlias.key ?? ''}`
  return String(row.plannedSize1 || row.stockSize1 || 0)
}

const toStockPrintRow = (row: StockRow) => ({
  key: row.key,
  desc: row.description,
  skuType: row.isAdditionalMaterial ? 'additionalMaterial' : String(row.skuType?.id ?? 0),
  unid: getQuantityText(row),
})

/** For the printer app. */
export const getItemsForStockReport = createSelector(
  [
    getRawRoute,
    getRawTransports,
    getItemsForStockOrdered,
    getDamagedForStockOrdered,
    getMissingItemsForStockOrdered,
  ],
  (route, transports, intact, damaged, notLoaded) => ({
    routeKey: route?.key,
    routeDate: route?.date,
    transports: Object.values(transports).map(({ key = '' }) => ({ key })),
    intactSkuList: intact.map(toStockPrintRow),
    damagedSkuList: damaged.map(toStockPrintRow),
    notLoadedSkuList: notLoaded.map(toStockPrintRow),
  }),
)

const STATUS_TEXTS: Readonly<Record<string, TextKey>> = {
  [STARTED]: 'filter.route.status.started',
  [ARRIVED_ORIGIN]: 'Velmora.Route.IconDescription.arrivedOrigin',
  [DEPARTED_ORIGIN]: 'filter.route.status.departedOrigin',
  [COMPLETED]: 'filter.route.status.completed',
}
export const getRouteStatusTranslated = (status: string, translate: (key: TextKey) => string): string =>
  translate(STATUS_TEXTS[status] ?? 'filter.route.status.notStarted')
