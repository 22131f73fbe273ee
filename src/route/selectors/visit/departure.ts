import { createSelector } from 'reselect'
import {
  getAllowMultiplePaymentMethods,
  getConfirmDeliveriesBeforeDepart,
  getMandatoryReasonForDelivery,
  getMandatoryReasonForPickup,
  getMandatorySignature,
  getStartHosOnStartRoute,
} from '../../../configuration/selectors'
import { isOnDuty } from '../../../driver/selectors'
import type { RootState } from '../../../store/state'
import { comingParts } from '../../../ui/comingParts'
import { calculateItemStatus, getRowId } from '../../itemChecking/itemStatus'
import { LINE_ITEM, ORDER, STOP } from '../../recordKinds'
import { hasDeliverySizes, hasPickupSizes } from '../../rules/sizes'
import {
  getAmountRemainingOfSelectedStop,
  getRegisteredPaymentsByStop,
  getSelectedStopDebitOrders,
} from '../money/selectedStopPayments'
import { getActiveDetailLevel } from '../orders/detailLevel'
import { getSelectedStopLineItems, getSelectedStopOrders } from '../orders/pricedOrders'
import { hasReason } from '../orders/priceStop'
import {
  getSelectedStopSignatureById,
  getSelectedStopSignatureReasonCodeId,
  isSelectedStopDone,
  isSelectedStopSpecial,
} from '../stops/selectedStop'
import { getSignature } from '../tables/stopFields'
import { getBulkArriveStops, getProductUnloadLineItems, getProductUnloadOrders } from './bulkArrival'
import { shouldShowDepartStopButton } from './buttons'

// What has to be done at a stop before the driver may leave it.

/** Each item of the selected stop, and whether the driver said anything of it. Whole stops have no items. */
const getCheckedItems = createSelector(
  [
    getActiveDetailLevel,
    getSelectedStopOrders,
    getSelectedStopLineItems,
    ({ route }: RootState) => route.stop.deliveryDetail.currentValidations,
  ],
  (level, orders, lineItems, validations) => {
    if (level === STOP) return []
    const [type, entities] = level === ORDER ? [ORDER, orders] : [LINE_ITEM, lineItems]
    return entities.map(entity => {
      const row = { entity, rowId: getRowId(type, entity.id), groupRowId: '' }
      return { entity, isChecked: calculateItemStatus(row, validations) !== 'UNTOUCHED' }
    })
  },
)
export const hasDetailedAllItems = (state: RootState): boolean =>
  getCheckedItems(state).every(({ isChecked }) => isChecked)

/** Those that the driver must say something of: all, or every delivery or pickup, which then needs a reason. */
function getItemsToCheck(state: RootState) {
  const mustCheckAll = getConfirmDeliveriesBeforeDepart(state)
  const mustCheckDelivery = mustCheckAll || getMandatoryReasonForDelivery(state)
  const mustCheckPickup = getMandatoryReasonForPickup(state)
  return getCheckedItems(state).filter(({ entity }) =>
    hasDeliverySizes(entity)
      ? mustCheckDelivery
      : mustCheckAll || (mustCheckPickup && hasPickupSizes(entity)),
  )
}
const isEnoughChecked = (state: RootState): boolean =>
  getItemsToCheck(state).every(({ isChecked }) => isChecked)

export const shouldEnableDeliverButton = (state: RootState): boolean =>
  isOnDuty(state) && !isSelectedStopDone(state) && isEnoughChecked(state)

/** A payment method that takes bank checks asks for two documents. */
const BANK_CHECK = '2'
/** Checks with which the customer pays, unless the driver split the payments and typed them there. */
const getBankChecks = createSelector(
  [getSelectedStopDebitOrders, getRegisteredPaymentsByStop],
  (orders, registered) =>
    registered.some(({ askPaymentDocument }) => askPaymentDocument === BANK_CHECK)
      ? []
      : orders
          .flatMap(({ paymentDescription }) => paymentDescription)
          .filter(({ askPaymentDocument, amount }) => askPaymentDocument === BANK_CHECK && amount > 0),
)
const isMoneyMissing = (state: RootState): boolean =>
  getAllowMultiplePaymentMethods(state) &&
  getRegisteredPaymentsByStop(state).length > 0 &&
  getAmountRemainingOfSelectedStop(state) !== 0
const isSigned = (state: RootState): boolean =>
  Boolean(getSelectedStopSignatureById(state) || getSelectedStopSignatureReasonCodeId(state)) ||
  isSelectedStopSpecial(state)

type Question = (state: RootState) => boolean
const isDone =
  (applies: Question, isItDone: Question) =>
  (state: RootState): boolean | undefined =>
    applies(state) ? isItDone(state) : undefined

const ACTIONS = {
  registerCheck: isDone(
    state => getBankChecks(state).length > 0,
    state => getBankChecks(state).every(({ checkInfomation }) => checkInfomation),
  ),
  amountRemaining: isDone(isMoneyMissing, () => false),
  onDuty: isDone(state => !getStartHosOnStartRoute(state), isOnDuty),
  signature: isDone(getMandatorySignature, isSigned),
  destailAllItems: isDone(state => getItemsToCheck(state).length > 0, isEnoughChecked),
}
type PendingActions = { readonly [Name in keyof typeof ACTIONS]?: boolean }

/** What is still due is false; what doesn't apply is absent. */
export const getPendingActions = createSelector(
  Object.values(ACTIONS),
  (...done): PendingActions =>
    Object.fromEntries(
      Object.keys(ACTIONS).flatMap((name, index) =>
        done[index] === undefined || comingParts.has(name) ? [] : [[name, done[index]]],
      ),
    ),
)
export const shouldEnableDepartStopButton = (state: RootState): boolean =>
  shouldShowDepartStopButton(state) &&
  shouldEnableDeliverButton(state) &&
  Object.values(getPendingActions(state)).every(Boolean)

/** At stops that are served together each is signed for, and each delivery and pickup has its reason if it must. */
export function shouldDisableDepartAllStopsButton(state: RootState): boolean {
  const signatures = getSignature(state)
  const areSigned = getBulkArriveStops(state).every(
    ({ id, signatureReasonCode }) => signatures[id] || hasReason(signatureReasonCode),
  )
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
