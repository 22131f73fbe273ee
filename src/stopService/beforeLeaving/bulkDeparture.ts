import { createSelector } from 'reselect'
import {
  getConfirmDeliveriesBeforeDepart,
  getMandatoryReasonForDelivery,
  getMandatoryReasonForPickup,
  getMandatorySignature,
} from '../../configuration/selectors'
import { ORDER } from '../../route/recordKinds'
import { REASON_CODE_KINDS } from '../../route/rules/reasonCodes'
import { hasDeliverySizes, hasPickupSizes } from '../../route/rules/sizes'
import {
  getActiveDetailLevel,
  getPendingBulkArriveStops,
  getProductUnloadLineItems,
  getProductUnloadOrders,
  getSignature,
  shouldShowDepartStopButton,
} from '../../route/selectors'
import { hasReason } from '../../route/selectors/orders/priceStop'
import type { RootState } from '../../store/state'
import { hasDetailedAllItems } from './goods'

/** Those of the stops that are still to be left. */
const getOpenItems = createSelector(
  [getPendingBulkArriveStops, getActiveDetailLevel, getProductUnloadOrders, getProductUnloadLineItems],
  (stops, detailLevel, orders, lineItems) => {
    const orderIds = new Set(stops.flatMap(stop => stop.orders ?? []))
    return detailLevel === ORDER
      ? orders.filter(({ id }) => orderIds.has(id))
      : lineItems.filter(({ orderId = 0 }) => orderIds.has(orderId))
  },
)

/** Also by why it was refused, or came otherwise. */
const isExplained = (item: ReturnType<typeof getOpenItems>[number]) =>
  REASON_CODE_KINDS.some(kind => hasReason(item[`${kind}ReasonCode`]))

/** At stops that are served together each is signed for, and each delivery and pickup has its reason if it must. */
export function shouldDisableDepartAllStopsButton(state: RootState): boolean {
  const signatures = getSignature(state)
  const stops = getPendingBulkArriveStops(state)
  const signed = new Set(
    stops
      .filter(({ id, signatureReasonCode }) => signatures[id] || hasReason(signatureReasonCode))
      // A customer of several trucks signs once.
      .flatMap(({ stopKeys }) => stopKeys),
  )
  if (shouldShowDepartStopButton(state)) {
    if (getMandatorySignature(state) && !stops.every(({ key }) => signed.has(key))) return true
    if (getConfirmDeliveriesBeforeDepart(state) && !hasDetailedAllItems(state)) return true
  }
  const mustExplainDelivery = getMandatoryReasonForDelivery(state)
  const mustExplainPickup = getMandatoryReasonForPickup(state)
  return getOpenItems(state).some(
    item =>
      !isExplained(item) &&
      ((mustExplainDelivery && !hasPickupSizes(item)) || (mustExplainPickup && !hasDeliverySizes(item))),
  )
}
