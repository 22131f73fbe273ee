import { createSelector } from 'reselect'
import { getAllowMultiplePaymentMethods } from '../../configuration/selectors'
import { isBankCheck } from '../../route/paymentMethod/rules'
import {
  getAmountRemainingOfSelectedStop,
  getRegisteredPaymentsByStop,
  getSelectedStopDebitOrders,
} from '../../route/selectors'
import { getBillingRulesEnabled } from '../../session/featureToggle/selectors'
import { pushNavigation } from '../../ui/actions'
import { openPayments } from '../items/registeredPayments'
import type { PendingAction } from './pendingAction'

/** Checks with which the customer pays. What the driver registered has the word. */
const getBankChecks = createSelector(
  [getSelectedStopDebitOrders, getRegisteredPaymentsByStop],
  (orders, registered) => {
    const registeredChecks = registered.filter(isBankCheck)
    return registeredChecks.length > 0
      ? registeredChecks.map(({ documentKey }) => ({ isKnown: Boolean(documentKey) }))
      : orders
          .flatMap(({ paymentDescription }) => paymentDescription)
          .filter(line => isBankCheck(line) && line.amount > 0)
          .map(({ checkInfomation = false }) => ({ isKnown: checkInfomation }))
  },
)

export const bankChecks: PendingAction = {
  name: 'registerCheck',
  label: 'bankCheckPopup.title',
  // The number is typed on the page above that of the goods.
  open: [pushNavigation('StopArrivalItemDetailsPage'), openPayments()],
  isNeeded: state => getBillingRulesEnabled(state) && getBankChecks(state).length > 0,
  isDone: state => getBankChecks(state).every(({ isKnown }) => isKnown),
}

export const missingMoney: PendingAction = {
  name: 'amountRemaining',
  label: 'driver.registerPendingPayment',
  open: openPayments(),
  isNeeded: state =>
    getAllowMultiplePaymentMethods(state) &&
    getRegisteredPaymentsByStop(state).length > 0 &&
    getAmountRemainingOfSelectedStop(state) !== 0,
  isDone: () => false,
}
