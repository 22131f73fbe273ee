import { createSelector } from 'reselect'
import type { RouteStockSnapshot } from '../../../server/operations/routeLifeCycle'
import { groupBy } from '../../../util/collections'
import type { SizeAlias, Time } from '../../records'
import { getActiveLineItems, getActiveOrdersByTransports } from '../orders/pricedOrders'
import { getConversionsByParentSkuId } from '../tables/goods'
import { calculateStockAndConvertToUnits, getStockFromLineItems, type StockEntry } from './stock'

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
export const getRouteStockSnapshots = createSelector(
  [getActiveLineItems, getActiveOrdersByTransports, getConversionsByParentSkuId],
  (lineItems, ordersOf, conversions) =>
    (snapshotDate: Time): readonly RouteStockSnapshot[] => {
      const linesOf = groupBy(lineItems, ({ orderId }) => orderId)
      return [...ordersOf].map(([transport, orders]) => {
        const lines = orders.flatMap(({ id }) => linesOf.get(id) ?? [])
        return {
          snapshotDate,
          ...(transport && { transport: { id: transport } }),
          routeStockSnapshotItems: calculateStockAndConvertToUnits(
            getStockFromLineItems(lines),
            [],
            conversions,
          ).map(toSnapshotItem),
        }
      })
    },
)
