import { createSelector } from 'reselect'
import type { OrderPaymentRecord } from '../../../server/records'
import type { RootState } from '../../../store/state'
import { roundAmount, subtract, sum } from '../../../util/decimal'
import type { PaymentPageData } from '../../actions'
import { getRowId } from '../../itemChecking/itemStatus'
import {
  distributePayments,
  getPaymentsOfOrders,
  maxAmountPerPaymentMethod,
  possiblePaymentMethods,
  toOrderPayments,
} from '../../paymentMethod/rules'
import { getAllPaymentMethods } from '../../paymentMethod/selectors'
import { LINE_ITEM, ORDER } from '../../recordKinds'
import { getSelectedStopOrders } from '../orders/pricedOrders'
import { getDataToChangePaymentMethods, getNewPricesTemporaryState } from '../tables/stopFields'
import {
  getCreditValueToOrder,
  getRegisteredPaymentsByStop,
  getSelectedLocationPaymentMethods,
  getSelectedStopDebitOrders,
  getTotalAmountOfSelectedStop,
} from './selectedStopPayments'

// The page on which the driver splits what the customer pays between payment methods.

/** The order on which the driver works in the list of the stop's items, or of which an item is edited. */
const getOrderBeingEdited = createSelector(
  [getSelectedStopOrders, ({ route }: RootState) => route.stop.deliveryDetail.itemBeingEdited],
  (orders, row) => {
    const rowId = row?.itemRowId ?? row?.groupRowId
    return orders.find(
      ({ id, lineItems = [] }) =>
        getRowId(ORDER, id) === rowId || lineItems.some(itemId => getRowId(LINE_ITEM, itemId) === rowId),
    )
  },
)
export const getItemsToChangePaymentMethod = createSelector(
  [getOrderBeingEdited, getSelectedStopOrders],
  (edited, orders) => (edited ? [edited] : orders),
)
const getOrdersToPay = createSelector([getOrderBeingEdited, getSelectedStopDebitOrders], (edited, orders) =>
  edited ? [edited] : orders,
)

export const getPossiblePaymentMethodsByOrder = createSelector(
  [getOrdersToPay, getAllPaymentMethods, getSelectedLocationPaymentMethods, getNewPricesTemporaryState],
  possiblePaymentMethods,
)
export const getMaxValuesToPaymentMethodsByOrder = createSelector(
  [getPossiblePaymentMethodsByOrder, getSelectedLocationPaymentMethods],
  maxAmountPerPaymentMethod,
)

const getPaymentsFromOrders = createSelector(
  [getOrdersToPay, getAllPaymentMethods, getCreditValueToOrder, getNewPricesTemporaryState],
  getPaymentsOfOrders,
)
const getRegisteredPayments = createSelector(
  [getTotalAmountOfSelectedStop, getRegisteredPaymentsByStop, getAllPaymentMethods],
  (totalAmount, registered, methods) => ({
    totalAmount,
    orderPayments: toOrderPayments(registered, methods),
  }),
)
const isEmpty = (record: object) => Object.keys(record).length === 0
/** What the driver has changed on the page; before that, what is registered, or what follows from the orders. */
export const getInitialDataToChangePaymentMethods = (state: RootState): PaymentPageData => {
  const changed = getDataToChangePaymentMethods(state)
  if (!isEmpty(changed)) return changed
  const isChangingItem = getOrderBeingEdited(state) ?? state.route.stop.deliveryDetail.itemBeingCanceled
  const isRegistered = getRegisteredPaymentsByStop(state).length > 0
  return isRegistered && !isChangingItem && isEmpty(getNewPricesTemporaryState(state))
    ? getRegisteredPayments(state)
    : getPaymentsFromOrders(state)
}

export const getTotalAmountOfOrders = (state: RootState): number =>
  roundAmount(getInitialDataToChangePaymentMethods(state).totalAmount ?? 0)
const NO_PAYMENTS: readonly OrderPaymentRecord[] = []
export const getOrderPayments = (state: RootState): readonly OrderPaymentRecord[] =>
  getInitialDataToChangePaymentMethods(state).orderPayments ?? NO_PAYMENTS
export const getAmountRemaining = (state: RootState): number =>
  roundAmount(
    subtract(getTotalAmountOfOrders(state), sum(getOrderPayments(state).map(({ amount }) => amount))),
  )

export const getOrderPaymentsByOrder = createSelector(
  [getOrderPayments, getPossiblePaymentMethodsByOrder],
  distributePayments,
)
/** The methods that can still be added. */
export const getRelatedPaymentMethods = createSelector(
  [getPossiblePaymentMethodsByOrder, getOrderPayments, getAllPaymentMethods],
  (orders, payments, methods) => {
    const used = new Set(payments.map(({ paymentMethod }) => paymentMethod?.id))
    const possible = new Set(orders.flatMap(({ possiblePaymentMethods }) => possiblePaymentMethods))
    return [...possible]
      .filter(id => !used.has(id))
      .map(id => ({ label: methods[id]?.description, value: id }))
  },
)
