import type { RouteStockSnapshot } from '../../../server/operations/routeLifeCycle'
import type { RootState } from '../../../store/state'
import { groupBy } from '../../../util/collections'
import type { SizeAlias, Time } from '../../records'
import { getActiveLineItems, getActiveOrdersByTransports } from '../orders/pricedOrders'
import { getConversionsByParentSkuId } from '../tables/goods'
import type { StockEntry } from './stock'
import { calculateStockAndConvertToUnits } from './stockReport'

const toRef = (unit: SizeAlias | undefined) => unit && { id: unit.id }

const toSnapshotItem = (entry: StockEntry) => ({
  sku: { id: entry.id },
  size1: entry.stockSize1,
  size2: entry.stockSize2,
  size3: entry.stockSize3,
  size1AliasConfig: toRef(entry.size1AliasConfig),
  size2AliasConfig: toRef(entry.size2AliasConfig),
  size3AliasConfig: toRef(entry.size3AliasConfig),
})

/** What is left of the goods of each transport, for the office: only of what was planned for customers, or sold. */
export function getRouteStockSnapshots(state: RootState, snapshotDate: Time): readonly RouteStockSnapshot[] {
  const linesOf = groupBy(getActiveLineItems(state), ({ orderId }) => orderId)
  const conversions = getConversionsByParentSkuId(state)
  return [...getActiveOrdersByTransports(state)].map(([transport, orders]) => ({
    snapshotDate,
    ...(transport && { transport: { id: transport } }),
    routeStockSnapshotItems: calculateStockAndConvertToUnits(
      orders.flatMap(({ id }) => linesOf.get(id) ?? []),
      [],
      conversions,
    ).map(toSnapshotItem),
  }))
}
