import { createSelector } from 'reselect'
import { SLOTS } from '../../route/rules/sizes'
import { getSecondaryQty } from '../../route/rules/units'
import type { PricedLineItem, PricedOrder } from '../../route/selectors/orders/priceStop'
import { add, multiply, sum } from '../../util/decimal'
import { getSelectedStopOrdersWithItems } from '../selectors'

type Kind = 'plannedSize' | 'plannedPickupSize' | 'actualSize' | 'actualPickupSize'

/** Packages, loose units, and both in loose units. */
function count(lineItem: PricedLineItem, kind: Kind) {
  const { [`${kind}1` as const]: packages = 0, [`${kind}2` as const]: loose = 0 } = lineItem
  return { packages, loose, converted: add(multiply(packages, getSecondaryQty(lineItem.sku)), loose) }
}

function toDifference(lineItem: PricedLineItem, isPickup: boolean) {
  const planned = count(lineItem, isPickup ? 'plannedPickupSize' : 'plannedSize')
  const collected = count(lineItem, isPickup ? 'actualPickupSize' : 'actualSize')
  return {
    key: lineItem.sku?.key,
    description: lineItem.sku?.description,
    plannedSize1: planned.packages,
    plannedSize2: planned.loose,
    plannedConverted: planned.converted,
    collectedSize1: collected.packages,
    collectedSize2: collected.loose,
    collectedConverted: collected.converted,
  }
}
type Difference = ReturnType<typeof toDifference>

/** An order whose quantities were never recorded may still be delivered. */
const isRefused = (order: PricedOrder) => SLOTS.every(slot => order[`actualSize${slot}`] === 0)

/** What the report of a stop says of each order: what was planned of its goods, and what changed hands. */
export const getSummaryDifferencesForReport = createSelector([getSelectedStopOrdersWithItems], orders =>
  orders
    .filter(({ order, lineItems }) => lineItems.length > 0 && !isRefused(order))
    .map(({ order, lineItems }) => {
      const { pickup = false, description } = order.orderClass ?? {}
      const differences = lineItems
        .map(lineItem => toDifference(lineItem, pickup))
        .filter(({ collectedSize1, collectedSize2 }) => collectedSize1 || collectedSize2)
      const total = (field: Exclude<keyof Difference, 'key' | 'description'>) =>
        sum(differences.map(difference => difference[field]))
      return {
        orderNumber: order.number,
        orderDescription: description,
        differences,
        totalPlannedSize1: total('plannedSize1'),
        totalPlannedSize2: total('plannedSize2'),
        totalPlannedConverted: total('plannedConverted'),
        totalCollectedSize1: total('collectedSize1'),
        totalCollectedSize2: total('collectedSize2'),
        totalCollectedConverted: total('collectedConverted'),
      }
    }),
)
