import { SLOTS } from '../../route/rules/sizes'
import { getSelfBillingLineItems } from '../../route/selectors'
import type { Ref, Sizes } from '../../server/records'
import type { Sendable } from '../../store/sendable'
import {
  NOTIFICATION_CONDITION_DURATION_LONG,
  NOTIFICATION_TYPE_ERROR,
  notice,
} from '../../ui/notification/actions'
import { getOrdersToBill } from './orders'

interface BilledItem extends Sizes {
  readonly sku?: Partial<Ref>
}

/** What is billed of each product, in a form that can be compared. */
const toText = (lineItems: readonly BilledItem[]): string =>
  lineItems
    .map(item =>
      [
        item.sku?.id,
        ...SLOTS.flatMap(slot => [item[`actualSize${slot}`] ?? 0, item[`actualPickupSize${slot}`] ?? 0]),
      ].join(),
    )
    .sort()
    .join(' ')

/** When an answer was lost, the office keeps what it got first, whatever the driver has changed since. */
export const pointOutChanges: Sendable = ({ state }) => {
  const recorded = getOrdersToBill(state).flatMap(({ lineItems }) => lineItems)
  return toText(recorded) === toText(getSelfBillingLineItems(state))
    ? []
    : notice(
        'selfBilling.error.alreadyBilled',
        NOTIFICATION_TYPE_ERROR,
        undefined,
        NOTIFICATION_CONDITION_DURATION_LONG,
      )
}
