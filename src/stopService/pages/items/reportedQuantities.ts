import { createSelector } from 'reselect'
import {
  getConfirmDeliveriesBeforeDepart,
  getMandatoryReasonForDelivery,
  getMandatoryReasonForPickup,
} from '../../../configuration/selectors'
import { computeItemActuals } from '../../../route/itemChecking/actualQuantities'
import type { ItemRow } from '../../../route/itemChecking/rows'
import { hasDeliverySizes, hasPickupSizes } from '../../../route/rules/sizes'
import { isSelectedStopDone } from '../../../route/selectors'
import { stopField } from '../../../route/selectors/tables/read'
import type { RowEntity } from './rowEntity'

/** Tells of an item that isn't checked whether it counts as delivered all the same. */
const getCountsUnchecked = createSelector(
  [
    isSelectedStopDone,
    getConfirmDeliveriesBeforeDepart,
    getMandatoryReasonForDelivery,
    getMandatoryReasonForPickup,
  ],
  (isDone, mustConfirm, needsDeliveryReason, needsPickupReason) =>
    ({ entity }: ItemRow) =>
      !isDone &&
      (!mustConfirm ||
        (hasDeliverySizes(entity) && !needsDeliveryReason) ||
        (hasPickupSizes(entity) && !needsPickupReason)),
)

/** Gives the record of an item with the quantities that will be reported as things stand. */
export const getWithQuantities = createSelector(
  [stopField('deliveryDetail'), getCountsUnchecked],
  ({ currentValidations, unreportedChecks }, countsUnchecked) =>
    (item: ItemRow): RowEntity =>
      computeItemActuals(item as Parameters<typeof computeItemActuals>[0], {
        validations: currentValidations,
        unreportedChecks,
        reasons: [],
        mustConfirmDeliveries: !countsUnchecked(item),
      }),
)
