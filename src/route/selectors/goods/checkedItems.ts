import { createSelector } from 'reselect'
import { byId } from '../../../server/answers'
import type { RootState } from '../../../store/state'
import type { ItemCheckingState } from '../../itemChecking/itemChecking'
import { createItemCheckingSelectors } from '../../itemChecking/itemCheckingSelectors'
import { getActiveDetailLevel } from '../orders/detailLevel'
import type { PricedLineItem, PricedOrder } from '../orders/priceStop'
import type { GroupedStop } from '../stops/stopRows'
import { getActiveTransports } from '../stops/transports'
import { getAllBrands } from '../tables/goods'
import { brandsFromActiveSkus, filterStopGroupOptions, skuFromActiveLineItems } from './activeGoods'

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
  const getSkus = createSelector([getLineItems], skuFromActiveLineItems)
  const _getBrands = createSelector([getAllBrands, getSkus], brandsFromActiveSkus)
  const getTransports = createSelector([getStops, getActiveTransports], (stops, transports) =>
    transports.filter(({ id }) => stops.some(({ transport }) => transport === id)),
  )
  return createItemCheckingSelectors(getFragment, {
    getICGroupOptions: createSelector(
      [getActiveDetailLevel, getOrders, getLineItems, getSkus],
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
