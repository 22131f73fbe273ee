import {
  getConfirmDeliveriesBeforeDepart,
  getMandatoryReasonForDelivery,
  getMandatoryReasonForPickup,
} from '../../configuration/selectors'
import { isOnDuty } from '../../driver/selectors'
import { STOP } from '../../route/recordKinds'
import { hasDeliverySizes, hasPickupSizes } from '../../route/rules/sizes'
import { isDetails, isSelectedStopDone } from '../../route/selectors'
import type { RootState } from '../../store/state'
import { pushNavigation } from '../../ui/actions'
import { deliveryDetailSelectors, getSelectedStopItems } from '../selectors'
import type { PendingAction } from './pendingAction'

const isChecked = (state: RootState, item: ReturnType<typeof getItems>[number]) =>
  deliveryDetailSelectors.getItemStatus(state, { item }) !== 'UNTOUCHED'

/** A stop that is known only as a whole has nothing to check. */
const getItems = (state: RootState) => getSelectedStopItems(state).filter(({ type }) => type !== STOP)

export const hasDetailedAllItems = (state: RootState): boolean =>
  getItems(state).every(item => isChecked(state, item))

/** Those that the driver must say something of: all, or every delivery or pickup, which then needs a reason. */
function getItemsToCheck(state: RootState) {
  const mustCheckAll = getConfirmDeliveriesBeforeDepart(state)
  const mustCheckDelivery = mustCheckAll || getMandatoryReasonForDelivery(state)
  const mustCheckPickup = getMandatoryReasonForPickup(state)
  return getItems(state).filter(({ entity }) =>
    hasDeliverySizes(entity)
      ? mustCheckDelivery
      : mustCheckAll || (mustCheckPickup && hasPickupSizes(entity)),
  )
}
const isEnoughChecked = (state: RootState): boolean =>
  getItemsToCheck(state).every(item => isChecked(state, item))

/** Goods change hands where the driver is, not where the driver only looks. */
export const shouldEnableDeliverButton = (state: RootState): boolean =>
  isOnDuty(state) && !isDetails(state) && !isSelectedStopDone(state) && isEnoughChecked(state)

export const goodsToCheck: PendingAction = {
  name: 'destailAllItems',
  label: 'driver.deliveredproducts',
  open: pushNavigation('StopArrivalItemDetailsPage'),
  isNeeded: state => getItemsToCheck(state).length > 0,
  isDone: isEnoughChecked,
}
