import { createSelector } from 'reselect'
import { getAllowMultiplePaymentMethods } from '../../configuration/selectors'
import {
  getAmountRemainingOfSelectedStop,
  getRegisteredPaymentsByStop,
  getSelectedStopDebitOrders,
} from '../../route/selectors'
import { pushNavigation } from '../../ui/actions'
import type { PendingAction } from './pendingAction'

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

export const bankChecks: PendingAction = {
  name: 'registerCheck',
  label: 'bankCheckPopup.title',
  open: pushNavigation('StopArrivalItemDetailsPage'),
  isNeeded: state => getBankChecks(state).length > 0,
  isDone: state => getBankChecks(state).every(({ checkInfomation }) => checkInfomation),
}

export const missingMoney: PendingAction = {
  name: 'amountRemaining',
  label: 'driver.registerPendingPayment',
  open: pushNavigation('MultiplePaymentMethodsPage'),
  isNeeded: state =>
    getAllowMultiplePaymentMethods(state) &&
    getRegisteredPaymentsByStop(state).length > 0 &&
    getAmountRemainingOfSelectedStop(state) !== 0,
  isDone: () => false,
}
