import { createSelector } from 'reselect'
import type { Id, Table } from '../../../server/records'
import { add, multiply } from '../../../util/decimal'
import type { SizeAlias, SizeSlot } from '../../records'
import { SLOTS } from '../../rules/sizes'
import { getUnitInFirstSlot } from '../../rules/units'
import { getActiveLineItems } from '../orders/pricedOrders'
import { getConversionsByParentSkuId } from '../tables/goods'
import type { SkuWithPrice } from '../tables/joined'

/** Empty packaging that the driver got for full one: so many pieces, or whatever the unit is. */
interface ReceivedContainer {
  readonly id: Id
  readonly sku: SkuWithPrice
  readonly plannedSize1: number
  readonly size1Alias?: SizeAlias
}

/** Of the whole route: whoever delivers packages takes back what the SKU's conversions name. */
export const getReceivedContainersFromDeliveredSkus = createSelector(
  [getActiveLineItems, getConversionsByParentSkuId],
  (lineItems, conversionsOf): Table<ReceivedContainer> => {
    const containers: Record<string, ReceivedContainer> = {}
    for (const lineItem of lineItems) {
      const isPackage = (slot: SizeSlot) =>
        lineItem[`size${slot}AliasConfig`]?.id !== lineItem.sku?.baseUnit?.id
      const slot = SLOTS.find(slot => (lineItem[`actualSize${slot}`] ?? 0) > 0 && isPackage(slot))
      if (!slot || lineItem.isFromSelfBilling) continue
      for (const { skuChild: sku, qty, sizeAlias } of conversionsOf.get(lineItem.sku?.id) ?? []) {
        if (!sku) continue
        const { plannedSize1 = 0, ...known } = containers[sku.id] ?? {
          id: sku.id,
          sku,
          size1Alias: sizeAlias ?? getUnitInFirstSlot(sku),
        }
        containers[sku.id] = {
          ...known,
          plannedSize1: add(plannedSize1, multiply(lineItem[`actualSize${slot}`], qty)),
        }
      }
    }
    return containers
  },
)
