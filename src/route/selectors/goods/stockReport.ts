import { createSelector } from 'reselect'
import type { TextKey } from '../../../i18n/messages'
import { sortByKey } from '../../../util/collections'
import { ARRIVED_ORIGIN, COMPLETED, DEPARTED_ORIGIN, STARTED } from '../../routeStatus'
import { mapSizes, SLOTS, type StockSizes } from '../../rules/sizes'
import { getUnitSlots, type SkuUnits } from '../../rules/units'
import { getRawRoute, getRawTransports } from '../tables/tables'
import {
  getDamagedItemsForStock,
  getMissingItemsForStock,
  getStockFromActiveLineItems,
  type StockRow,
} from './stockOnTruck'

// The stock on paper.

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
    ? Object.values(getUnitSlots(row)).some(held => held === slot)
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
