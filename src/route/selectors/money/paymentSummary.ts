import { createSelector } from 'reselect'
import type { TextKey } from '../../../i18n/messages'
import type { RootState } from '../../../store/state'
import { roundAmount, sum } from '../../../util/decimal'
import type { OrderPaymentsChange } from '../../paymentMethod/reducer'
import { getAllPaymentMethods, getSplitPayments } from '../../paymentMethod/selectors'
import type { Table } from '../../records'
import { CONSOLIDATION_TYPE, isDebit } from '../../rules/billingRules'
import { sumPaidAmounts } from '../../rules/pendingPayments'
import {
  getActiveNewLineItemsTotalPrice,
  getActiveSelfBillingLineItemsTotalPrice,
} from '../goods/activeGoods'
import { getDeliveredOrPickedUpLineItems } from '../goods/deliveredLineItems'
import { getReportBillingAppliedRules } from '../orders/appliedBillingRules'
import { getActiveDetailLevel } from '../orders/detailLevel'
import { getActiveOrdersByVisit } from '../orders/pricedOrders'
import type { PricedOrder } from '../orders/priceStop'
import { getAllLocationPendingPayments, getSelectedPayments } from '../tables/tables'
import {
  calculatePaymentMethodAmountFromOrders,
  type PaymentMethodTotal,
  paymentMethodsFromActiveOrdersByType,
} from './paymentTotals'

/**
 * What a customer gets back is taken off what they pay, if possible with the same method. Who refuses all the goods gets
 * money all the same, but not who would have paid nothing for them.
 */
function withCreditMethod(ordersOfVisit: readonly PricedOrder[]): readonly PricedOrder[] {
  const isCredit = ({ consolidationType }: PricedOrder) => consolidationType === CONSOLIDATION_TYPE.CREDIT
  const debits = ordersOfVisit.filter(order => isDebit(order) && order.paymentMethod)
  const methods = debits.filter(({ totalPrice }) => totalPrice > 0).map(order => order.paymentMethod)
  const planned = debits.find(order => !order.newOrder)
  return ordersOfVisit.map(order => {
    const method = order.paymentMethod ?? planned?.paymentMethod
    return method && isCredit(order) && !order.newOrder && !methods.includes(order.paymentMethod)
      ? { ...order, paymentMethod: methods[0] ?? method }
      : order
  })
}

/** The orders of a visit that tell how it's paid: those with payments, if there are any, or else all. */
export function pickPayingOrders(
  ordersOfVisit: readonly PricedOrder[],
  changes: Table<OrderPaymentsChange>,
): readonly PricedOrder[] {
  const paid = ordersOfVisit.filter(({ id, orderPayments = [] }) => orderPayments.length > 0 || changes[id])
  return (paid.length > 0 ? paid : withCreditMethod(ordersOfVisit)).filter(
    ({ consolidationType }) => consolidationType !== CONSOLIDATION_TYPE.NOT_APPLICABLE,
  )
}

type Payments = Parameters<typeof calculatePaymentMethodAmountFromOrders>[1]
const getPayments = createSelector(
  [getDeliveredOrPickedUpLineItems, getAllPaymentMethods, getSplitPayments, getActiveDetailLevel],
  (lineItems, paymentMethods, paymentChanges, detailLevel): Payments => ({
    lineItems,
    paymentMethods,
    paymentChanges,
    detailLevel,
  }),
)
const getPayingOrders = createSelector(
  [getActiveOrdersByVisit, getSplitPayments],
  (ordersOfVisits, changes) => [...ordersOfVisits.values()].map(orders => pickPayingOrders(orders, changes)),
)
export const getActivePaymentMethods = createSelector(
  [getPayingOrders, getPayments],
  calculatePaymentMethodAmountFromOrders,
)
/** What came back is taken off registered payments already. */
const getActivePaymentMethodsByType = createSelector(
  [getPayingOrders, getPayments, getReportBillingAppliedRules],
  paymentMethodsFromActiveOrdersByType,
)

/** What customers paid of earlier deliveries. */
export const getPendingPaymentsTotalPaidAmount = createSelector([getAllLocationPendingPayments], payments =>
  sumPaidAmounts(Object.values(payments)),
)

/** Money that customers pay, and that the driver hands back at the end of the day. */
interface PaymentSummaryRow {
  readonly key: string
  readonly description: string
  readonly total: number
  /** The description is the key of a text. */
  readonly shouldTranslate: boolean
}

const toMethodRow = ({ key, description = '', totalPrice }: PaymentMethodTotal): PaymentSummaryRow => ({
  key: `payment-method-${key}`,
  description,
  total: totalPrice,
  shouldTranslate: false,
})
const toOtherRow = (key: string, description: TextKey, total: number): PaymentSummaryRow => ({
  key,
  description,
  total: roundAmount(total),
  shouldTranslate: true,
})
/** By how it's paid, then old invoices, then what was sold on the road, less what was taken back there. */
export const toPaymentRows = (
  methods: readonly PaymentMethodTotal[],
  recovered: number,
  resale: number,
): readonly PaymentSummaryRow[] => [
  ...methods.map(toMethodRow),
  ...(recovered !== 0 ? [toOtherRow('payment-received', 'driver.recovered.credits', recovered)] : []),
  ...(resale !== 0 ? [toOtherRow('new-orders', 'driver.resale', resale)] : []),
]
const toSelfBillingRows = (total: number) =>
  total === 0 ? [] : [toOtherRow('self-billing', 'selfBilling.title', total)]

export const getAllPaymentsToSelect = createSelector(
  [
    getActivePaymentMethods,
    getPendingPaymentsTotalPaidAmount,
    getActiveNewLineItemsTotalPrice,
    getActiveSelfBillingLineItemsTotalPrice,
  ],
  (methods, recovered, resale, selfBilling): readonly PaymentSummaryRow[] => [
    ...toPaymentRows(methods, recovered, resale),
    ...toSelfBillingRows(selfBilling),
  ],
)

export const sumRows = (rows: readonly PaymentSummaryRow[]): number => sum(rows.map(({ total }) => total))
export const getTotalAmount = (state: RootState): number => sumRows(getAllPaymentsToSelect(state))
export const getTotalAmountByType = createSelector(
  [getActivePaymentMethodsByType, getActiveSelfBillingLineItemsTotalPrice],
  ({ debit, credit }, selfBilling) => ({
    debit: sumRows([...debit.map(toMethodRow), ...toSelfBillingRows(selfBilling)]),
    credit: sumRows(credit.map(toMethodRow)),
  }),
)
/** What the driver hands back of it. The rows may have grown since they were selected. */
export const totalOfPaymentsToReturn = createSelector(
  [getAllPaymentsToSelect, getSelectedPayments],
  (rows, selectedKeys) => sumRows(rows.filter(({ key }) => selectedKeys.includes(key))),
)
