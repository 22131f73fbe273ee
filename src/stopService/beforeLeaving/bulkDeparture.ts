import {
  getConfirmDeliveriesBeforeDepart,
  getMandatoryReasonForDelivery,
  getMandatoryReasonForPickup,
  getMandatorySignature,
} from '../../configuration/selectors'
import { ORDER } from '../../route/recordKinds'
import { hasDeliverySizes, hasPickupSizes } from '../../route/rules/sizes'
import {
  getActiveDetailLevel,
  getBulkArriveStops,
  getProductUnloadLineItems,
  getProductUnloadOrders,
  getSignature,
  shouldShowDepartStopButton,
} from '../../route/selectors'
import { hasReason } from '../../route/selectors/orders/priceStop'
import type { RootState } from '../../store/state'
import { hasDetailedAllItems } from './goods'

/** At stops that are served together each is signed for, and each delivery and pickup has its reason if it must. */
export function shouldDisableDepartAllStopsButton(state: RootState): boolean {
  const signatures = getSignature(state)
  const stops = getBulkArriveStops(state)
  const signed = new Set(
    stops
      .filter(({ id, signatureReasonCode }) => signatures[id] || hasReason(signatureReasonCode))
      // A customer of several trucks signs once.
      .flatMap(({ stopKeys }) => stopKeys),
  )
  const areSigned = stops.every(({ key }) => signed.has(key))
  if (shouldShowDepartStopButton(state)) {
    if (getMandatorySignature(state) && !areSigned) return true
    if (getConfirmDeliveriesBeforeDepart(state) && !hasDetailedAllItems(state)) return true
  }
  const mustExplainDelivery = getMandatoryReasonForDelivery(state)
  const mustExplainPickup = getMandatoryReasonForPickup(state)
  const items =
    getActiveDetailLevel(state) === ORDER ? getProductUnloadOrders(state) : getProductUnloadLineItems(state)
  return items.some(
    item =>
      (mustExplainDelivery && !hasPickupSizes(item) && !hasReason(item.deliveryReasonCode)) ||
      (mustExplainPickup && !hasDeliverySizes(item) && !hasReason(item.pickupReasonCode)),
  )
}
