import { describe, expect, it, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { LocationPendingPaymentRecord } from '../../../server/records'
import { reducer as reduceToday } from '../../../ui/today'
import { payPendingCredit, RESOLVE_PENDING_PAYMENT, selectStop } from '../../actions'
import {
  getAllPendingPaymentsRecovered,
  getDriverBalanceData,
  getPendingPaymentsData,
  getSelectedStopPendingPayments,
  getSelectedStopTotalPaidAmountPendingPayment,
  hasPendingBalances,
} from '../../selectors'
import { act, load, makeRoute, makeStop, reduceAll } from '../../testRecords'

const market = { id: 7, description: 'Market', key: 'M', zipCode: '123' }
const kiosk = { id: 3, key: 'K', addressLine1: 'Main St 1' }
const owing = (id: number, fields: Partial<LocationPendingPaymentRecord>) => ({
  id,
  location: market,
  ...fields,
})

const withPayments = (...locationPendingPayments: LocationPendingPaymentRecord[]) =>
  reduceAll(
    undefined,
    load(
      makeRoute([makeStop(1, { location: market }), makeStop(2, { location: kiosk })], {
        locationPendingPayments,
      }),
    ),
    selectStop({ id: 1, key: 'S1', location: market }),
  )

test('what customers owe is summed for each of them, in the order of their ids', () => {
  const route = withPayments(
    owing(1, { amount: 0.1 }),
    owing(2, { amount: 5, location: kiosk }),
    owing(3, { amount: 0.2 }),
  )
  expect(getPendingPaymentsData(stateWith({ route }))).toMatchObject([
    { mainInfo: 'K', secondaryInfo: 'K - Main St 1', locationId: 3, totalAmount: 5 },
    {
      mainInfo: 'Market',
      secondaryInfo: 'M - 123',
      totalAmount: 0.3,
      transactionDetailList: [{ id: 1 }, { id: 3 }],
    },
  ])
})

describe('a credit of 100 at the selected stop', () => {
  it.each([
    [0, '', 100],
    [40, 'EDITED', 60],
    [100, 'OK', 0],
  ])('of which %d is paid', (paidAmount, status, remainingAmount) => {
    const route = reduceAll(
      withPayments(owing(1, { amount: 100 }), owing(2, { amount: 9, location: kiosk })),
      payPendingCredit(1, paidAmount),
      payPendingCredit(2, 9),
    )
    const state = stateWith({ route })
    expect(getSelectedStopPendingPayments(state)).toMatchObject([
      { id: 1, paidAmount, status, remainingAmount },
    ])
    expect(getSelectedStopTotalPaidAmountPendingPayment(state)).toBe(paidAmount)
  })
})

test('a credit that waits for the server is paid, and not charged on a second visit', () => {
  const route = reduceAll(
    withPayments(owing(1, { amount: 100 })),
    payPendingCredit(1, 100),
    act(RESOLVE_PENDING_PAYMENT.QUEUED, { args: { paymentID: 1, amountPayed: 100 } }),
  )
  const state = stateWith({ route })
  expect(getSelectedStopPendingPayments(state)).toMatchObject([{ paidAmount: 100, status: 'OK' }])
  expect(getSelectedStopTotalPaidAmountPendingPayment(state)).toBe(0)
})

test('the route knows only what was really collected', () => {
  const route = withPayments(
    owing(1, { amount: 100, amountPayed: 30 }),
    owing(2, { amount: 5, amountPayed: 0 }),
  )
  expect(getAllPendingPaymentsRecovered(stateWith({ route }))).toMatchObject([
    { id: 1, paidAmount: 30, locationDescription: 'Market', locationKey: 'M' },
  ])
})

test('invoices that are due are overdue from the next day on, in an app that runs on', () => {
  const route = withPayments(owing(1, { amount: 1, dueDate: '2024-05-10' }))
  const isOverdueAt = (...time: readonly [day: number, hour: number, minute: number]) => {
    const today = reduceToday(undefined, {
      type: 'any',
      payload: undefined,
      at: new Date(2024, 4, ...time).getTime(),
    })
    return getSelectedStopPendingPayments(stateWith({ route, today }))[0]?.invoiceExpired
  }
  expect([isOverdueAt(10, 23, 50), isOverdueAt(11, 0, 10)]).toEqual([false, true])
})

test('of the balances the driver sees the own ones', () => {
  const driverPendingBalances = [
    { id: 1, driver: { id: 5 }, amount: 0.7, description: 'Monday' },
    { id: 2, driver: { id: 6 }, amount: 9 },
    { id: 3, driver: { id: 5 }, amount: 0.1 },
  ]
  const route = reduceAll(undefined, load(makeRoute(undefined, { driverPendingBalances })))
  const { driver } = stateWith({})
  const balanceOf = (id: number) =>
    getDriverBalanceData(stateWith({ route, driver: { ...driver, driver: { id } } }))
  expect(balanceOf(5)).toMatchObject([{ totalAmount: 0.8, financialTransactions: [{ id: 1 }, { id: 3 }] }])
  expect(balanceOf(8)).toMatchObject([{ totalAmount: 0, financialTransactions: [] }])
  expect(hasPendingBalances(stateWith({ route }))).toBe(true)
})
