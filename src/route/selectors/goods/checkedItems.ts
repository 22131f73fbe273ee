import { createSelector } from 'reselect'
import { byId } from '../../../server/answers'
import type { RootState } from '../../../store/state'
import type { ItemCheckingState } from '../../itemChecking/itemChecking'
import { createItemCheckingSelectors } from '../../itemChecking/itemCheckingSelectors'
import { BRAND, LINE_ITEM, ORDER, SKU, STOP } from '../../recordKinds'
import { getActiveDetailLevel } from '../orders/detailLevel'
import type { PricedLineItem, PricedOrder } from '../orders/priceStop'
import type { GroupedStop } from '../stops/stopRows'
import { getActiveTransports } from '../stops/transports'
import { getAllBrands } from '../tables/goods'
import type { JoinedLineItem } from '../tables/joined'

/** By what the items of stops can be grouped, in the order in which it's offered. */
export function filterStopGroupOptions(
  detailLevel: string,
  orders: readonly object[],
  lineItems: readonly Pick<JoinedLineItem, 'sku'>[],
) {
  const hasItems = detailLevel === LINE_ITEM && orders.length > 0 && lineItems.length > 0
  const isOffered = {
    ORDER: hasItems,
    BRAND: hasItems && lineItems.some(({ sku }) => sku?.brand),
    SKU: hasItems && lineItems.some(({ sku }) => sku),
    STOP: true,
  }
  return ([ORDER, BRAND, SKU, STOP] as const).filter(option => option !== detailLevel && isOffered[option])
}

interface ShownItems {
  readonly getStops: (state: RootState) => readonly GroupedStop[]
  readonly getOrders: (state: RootState) => readonly PricedOrder[]
  readonly getLineItems: (state: RootState) => readonly PricedLineItem[]
}

/**
 * The selectors of a list of stops, orders and line items: by what it can be grouped, and how its items are checked.
 * `getFragment` finds the list's state.
 */
export function createCheckedItems(
  getFragment: (state: RootState) => ItemCheckingState,
  { getStops, getOrders, getLineItems }: ShownItems,
) {
  const getTransports = createSelector([getStops, getActiveTransports], (stops, transports) =>
    transports.filter(({ id }) => stops.some(({ transport }) => transport === id)),
  )
  return createItemCheckingSelectors(getFragment, {
    getICGroupOptions: createSelector(
      [getActiveDetailLevel, getOrders, getLineItems],
      filterStopGroupOptions,
    ),
    getICDetailLevel: getActiveDetailLevel,
    getICTables: createSelector(
      [getStops, getOrders, getLineItems, getAllBrands, getTransports],
      (stops, orders, lineItems, brands, transports) => ({
        stops: byId(stops),
        orders: byId(orders),
        lineItems: byId(lineItems),
        brands,
        transports: byId(transports),
      }),
    ),
  })
}
