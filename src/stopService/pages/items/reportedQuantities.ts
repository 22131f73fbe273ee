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
import { getStandingChecks } from '../../selectors'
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
  [getStandingChecks, getCountsUnchecked],
  (validations, countsUnchecked) =>
    (item: ItemRow): RowEntity =>
      computeItemActuals(item as Parameters<typeof computeItemActuals>[0], {
        validations,
        reasons: [],
        mustConfirmDeliveries: !countsUnchecked(item),
      }),
)
