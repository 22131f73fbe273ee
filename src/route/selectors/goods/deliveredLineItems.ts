import { createSelector } from 'reselect'
import { SLOTS } from '../../rules/sizes'
import { getActiveLineItems } from '../orders/pricedOrders'
import type { PricedLineItem } from '../orders/priceStop'

const isPickedUp = (item: PricedLineItem) => SLOTS.some(slot => (item[`actualPickupSize${slot}`] ?? 0) > 0)
const isDelivered = (item: PricedLineItem) => SLOTS.some(slot => (item[`actualSize${slot}`] ?? 0) > 0)

/**
 * Line items of which something changed hands. Delivered ones come first; one of which something was picked up too
 * comes a second time.
 */
export const pickDeliveredOrPickedUp = (lineItems: readonly PricedLineItem[]): readonly PricedLineItem[] => [
  ...lineItems.filter(isDelivered),
  ...lineItems.filter(isPickedUp),
]

export const getDeliveredOrPickedUpLineItems = createSelector([getActiveLineItems], pickDeliveredOrPickedUp)
