import { createSelector } from 'reselect'
import type { RootState } from '../../../store/state'
import { getToday } from '../../../ui/today'
import { subtract, sum } from '../../../util/decimal'
import type { RecordOf } from '../../records'
import { isDetails } from '../stops/selectedStop'
import { getPendingCreditsStatusById, getSelectedLocationId } from '../tables/stopFields'
import { getAllLocationPendingPayments, getRawLocations } from '../tables/tables'
import { type Invoice, toInvoice } from './invoices'
import { toPaymentRows } from './paymentSummary'
import { getSelectedStopNewLineItemsTotalPrice, getSelectedStopPaymentMethods } from './selectedStopPayments'

/** What a customer owes, and what the driver collected of it. */
export interface PendingCredit extends Invoice {
  readonly paidAmount: number
  /** The part of it that was paid before this visit; nothing once the driver has taken that back. */
  readonly settledAmount: number
  /** Empty as long as nothing is paid. */
  readonly status: 'OK' | 'EDITED' | ''
  readonly remainingAmount: number
}

function toPendingCredit(
  payment: RecordOf<'locationPendingPayments'>,
  paidAmount: number,
  today: number,
  isPaidAnew = false,
): PendingCredit {
  const invoice = toInvoice(payment, today)
  const isPaidUp = paidAmount === invoice.invoiceAmount
  return {
    ...invoice,
    paidAmount,
    settledAmount: isPaidAnew ? 0 : (payment.amountPayed ?? 0),
    status: paidAmount === 0 ? '' : isPaidUp ? 'OK' : 'EDITED',
    remainingAmount: subtract(invoice.invoiceAmount, paidAmount),
  }
}

const getPaymentsOfSelectedLocation = createSelector(
  [getAllLocationPendingPayments, getSelectedLocationId],
  (payments, locationId) =>
    Object.values(payments).filter(({ location }) => locationId && location === locationId),
)
/** Of the customer at the selected stop. */
export const getSelectedStopPendingPayments = createSelector(
  [getPaymentsOfSelectedLocation, getPendingCreditsStatusById, isDetails, getToday],
  (payments, collected, isDetails, today) =>
    payments.map(payment => {
      // Once the payment waits for the server, the table has it.
      const { amountPayed = 0, isPaidAnew } = { ...payment, ...collected[payment.id] }
      return { ...toPendingCredit(payment, amountPayed, today, isPaidAnew), isDetails }
    }),
)
export const hasPendingPaymentsInSelectedStop = (state: RootState): boolean =>
  getPaymentsOfSelectedLocation(state).length > 0
/** On this visit: what was paid on an earlier one of today isn't charged again. */
export const getSelectedStopTotalPaidAmountPendingPayment = createSelector(
  [getPaymentsOfSelectedLocation, getPendingCreditsStatusById],
  (payments, collected) =>
    sum(
      payments.map(({ id, amountPayed: paidBefore }) => {
        const credit = collected[id]
        return credit && subtract(credit.amountPayed, paidBefore)
      }),
    ),
)
/** What the customer pays on this visit. */
export const getSelectedStopPaymentRows = createSelector(
  [
    getSelectedStopPaymentMethods,
    getSelectedStopTotalPaidAmountPendingPayment,
    getSelectedStopNewLineItemsTotalPrice,
  ],
  toPaymentRows,
)

/** Of all customers along the route, where something was paid. */
export const getAllPendingPaymentsRecovered = createSelector(
  [getAllLocationPendingPayments, getRawLocations, getToday],
  (payments, locations, today) =>
    Object.values(payments).flatMap(payment => {
      const { amountPayed = 0, location } = payment
      const { description, key } = locations[location ?? ''] ?? {}
      return amountPayed > 0
        ? {
            ...toPendingCredit(payment, amountPayed, today),
            locationDescription: description,
            locationKey: key,
          }
        : []
    }),
)
