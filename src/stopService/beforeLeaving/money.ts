import { createSelector } from 'reselect'
import { getDriverCanViewAndReceivePayment } from '../../configuration/selectors'
import { isBankCheck } from '../../route/paymentMethod/rules'
import {
  getAmountRemainingOfSelectedStop,
  getAmountToPayOfSelectedStop,
  getRegisteredPaymentsByStop,
  getRelatedPaymentMethods,
  getSelectedStopDebitOrders,
  hasSplitPayments,
} from '../../route/selectors'
import { getBillingRulesEnabled } from '../../session/featureToggle/selectors'
import { hint } from '../../ui/notification/actions'
import { openPayments } from '../items/registeredPayments'
import type { PendingAction } from './pendingAction'

/**
 * Checks with which the customer pays, and whether they were typed. Once the driver has registered checks, or all that's
 * to be paid, only those without a number are left.
 */
const getBankChecks = createSelector(
  [getSelectedStopDebitOrders, getRegisteredPaymentsByStop, getAmountRemainingOfSelectedStop],
  (orders, registered, remaining): readonly boolean[] => {
    const registeredChecks = registered.filter(({ paymentMethod = {} }) => isBankCheck(paymentMethod))
    return registeredChecks.length > 0 || remaining === 0
      ? registeredChecks.filter(({ documentKey }) => !documentKey).map(() => false)
      : orders
          .flatMap(({ paymentDescription }) => paymentDescription)
          .filter(line => isBankCheck(line) && line.amount > 0)
          .map(({ checkInfomation = false }) => checkInfomation)
  },
)

export const bankChecks: PendingAction = {
  name: 'registerCheck',
  label: 'bankCheckPopup.title',
  open: openPayments(),
  // A customer may get back more than the goods cost, or settle it with the office.
  isNeeded: state =>
    getDriverCanViewAndReceivePayment(state) &&
    getBillingRulesEnabled(state) &&
    getAmountToPayOfSelectedStop(state) > 0 &&
    getBankChecks(state).length > 0,
  isDone: state => getBankChecks(state).every(Boolean),
}

export const missingMoney: PendingAction = {
  name: 'amountRemaining',
  label: 'driver.registerPendingPayment',
  // The page takes a part as well: then the driver would come here again and again.
  open: [
    openPayments(),
    ({ state }) =>
      hint(
        getRelatedPaymentMethods(state)({}).length > 0
          ? 'driver.selectPaymentMethod'
          : 'driver.registerPendingPayment',
      ),
  ],
  isNeeded: state =>
    hasSplitPayments(state) &&
    getRegisteredPaymentsByStop(state).length > 0 &&
    getAmountRemainingOfSelectedStop(state) !== 0,
  isDone: () => false,
}
