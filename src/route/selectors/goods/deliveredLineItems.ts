import { createSelector } from 'reselect'
import { getProportionalPrice } from '../../rules/prices'
import { SLOTS } from '../../rules/sizes'
import { getActiveLineItems } from '../orders/pricedOrders'
import type { PricedLineItem } from '../orders/priceStop'
import { extend } from '../tables/extend'

const isPickedUp = (item: PricedLineItem) => SLOTS.some(slot => (item[`actualPickupSize${slot}`] ?? 0) > 0)
const isDelivered = (item: PricedLineItem) => SLOTS.some(slot => (item[`actualSize${slot}`] ?? 0) > 0)

const charge = (item: PricedLineItem): PricedLineItem =>
  extend(item, { totalPrice: getProportionalPrice(item), priceCalculated: true })

/**
 * Line items of which something changed hands, at the price of that. Delivered ones come first; one of which something
 * was picked up too comes a second time.
 */
export const pickDeliveredOrPickedUp = (lineItems: readonly PricedLineItem[]): readonly PricedLineItem[] =>
  [...lineItems.filter(isDelivered), ...lineItems.filter(isPickedUp)].map(charge)

export const getDeliveredOrPickedUpLineItems = createSelector([getActiveLineItems], pickDeliveredOrPickedUp)
