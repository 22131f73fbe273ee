import { expect, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { BillingAppliedRule } from '../../../server/operations/documents'
import {
  addSelectedPayment,
  CANCEL_STOP,
  FETCH_BILLING_APPLIED_RULE,
  selectStop,
  setNewTotalPriceToOrderAndLineItems,
} from '../../actions'
import {
  getSelectedStopNewLineItemsTotalPrice,
  getSelectedStopPaymentMethods,
  getSelectedStopPaymentRows,
  getTotalAmount,
  getTotalAmountByType,
  getTotalAmountOfSelectedStop,
  sumRows,
  totalOfPaymentsToReturn,
} from '../../selectors'
import { act, load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../testRecords'

const billingAppliedRules = ['ORDER', 'REPORT'].flatMap(
  (billingAppliedRuleType, index): BillingAppliedRule[] => [
    { id: index * 2, billingAppliedRuleType, filter: 'orderClass.pickup', consolidation: 'CREDIT' },
    { id: index * 2 + 1, billingAppliedRuleType, filter: 'true', consolidation: 'DEBIT' },
  ],
)

const times = { actualArrival: '2024-05-10T08:00:00.000Z', actualDeparture: '2024-05-10T08:10:00.000Z' }
const returned = { plannedSize1: 0, plannedPickupSize1: 2, actualPickupSize1: 2, totalPrice: 4.1 }

// Neither names a payment method.
const packaging = { orderClass: { id: 9, pickup: true }, paymentMethod: undefined }
const sold = { newOrder: true, paymentMethod: undefined }

test('what a customer pays, and what the driver brings home, agree to the cent', () => {
  const orders = [
    makeOrder(10, { lineItems: [makeLineItem(100, { plannedSize1: 4, actualSize1: 4, totalPrice: 20.2 })] }),
    makeOrder(11, { lineItems: [makeLineItem(110, { plannedSize1: 3, actualSize1: 1, totalPrice: 10 })] }),
    makeOrder(12, { ...packaging, lineItems: [makeLineItem(120, returned)] }),
    makeOrder(13, { ...sold, lineItems: [makeLineItem(130, { actualSize1: 10, totalPrice: 5 })] }),
    makeOrder(14, { ...sold, ...packaging, lineItems: [makeLineItem(140, { ...returned, totalPrice: 2 })] }),
  ]
  const route = reduceAll(
    undefined,
    act(FETCH_BILLING_APPLIED_RULE.SUCCEEDED, { args: {}, data: billingAppliedRules }),
    load(makeRoute([makeStop(1, { ...times, orders }), makeStop(2)])),
    selectStop({ id: 1, key: 'S1' }),
    addSelectedPayment('payment-method-CASH'),
    setNewTotalPriceToOrderAndLineItems(11, 3.33, [{ lineItemId: 110, newLineItemTotalPrice: 3.33 }]),
    act(CANCEL_STOP.QUEUED, {
      args: { routeId: 1, stopsKeys: [{ key: 'S2' }], cancelId: 3, actualCancelTime: times.actualDeparture },
    }),
  )
  const cash = { id: 4, key: 'CASH', description: 'Cash' }
  const state = stateWith({
    route,
    paymentMethod: { paymentMethods: { 4: cash }, paymentMethodsChangedToOrder: {} },
  })

  // 20.20 and 3.33, less 4.10 for what came back; and 5.00 less 2.00 of new orders.
  expect(getTotalAmountOfSelectedStop(state)).toBe(22.43)
  expect(getSelectedStopNewLineItemsTotalPrice(state)).toBe(3)
  expect(getSelectedStopPaymentMethods(state).map(({ totalPrice }) => totalPrice)).toEqual([19.43])
  expect(getTotalAmount(state)).toBe(22.43)
  expect(getTotalAmountByType(state)).toEqual({ debit: 23.53, credit: -4.1 })
  expect(totalOfPaymentsToReturn(state)).toBe(19.43)
})

test('what is only taken back on the road lowers what the customer pays', () => {
  const orders = [
    makeOrder(10, { lineItems: [makeLineItem(100, { plannedSize1: 4, actualSize1: 4, totalPrice: 20.2 })] }),
    makeOrder(14, { ...sold, ...packaging, lineItems: [makeLineItem(140, { ...returned, totalPrice: 2 })] }),
  ]
  const route = reduceAll(
    undefined,
    act(FETCH_BILLING_APPLIED_RULE.SUCCEEDED, { args: {}, data: billingAppliedRules }),
    load(makeRoute([makeStop(1, { ...times, orders })])),
    selectStop({ id: 1, key: 'S1' }),
  )
  const rows = getSelectedStopPaymentRows(stateWith({ route }))
  expect([rows.map(({ total }) => total), sumRows(rows)]).toEqual([[20.2, -2], 18.2])
})

test('what came back is taken off only once where payments were registered', () => {
  const lineItem = makeLineItem(100, { plannedSize1: 4, actualSize1: 4, totalPrice: 20.2 })
  const orders = [
    makeOrder(10, { lineItems: [lineItem], orderPayments: [{ amount: 16.1, paymentMethod: { id: 4 } }] }),
    makeOrder(12, { ...packaging, lineItems: [makeLineItem(120, returned)] }),
  ]
  const route = reduceAll(
    undefined,
    act(FETCH_BILLING_APPLIED_RULE.SUCCEEDED, { args: {}, data: billingAppliedRules }),
    load(makeRoute([makeStop(1, { ...times, orders })])),
  )
  const state = stateWith({ route })
  expect([getTotalAmount(state), getTotalAmountByType(state)]).toEqual([16.1, { debit: 16.1, credit: 0 }])
})

test('a customer with two loads pays for them together, in whole cents', () => {
  const stops = [1, 2].map(id => {
    const lineItem = makeLineItem(id * 100, { plannedSize1: 4, actualSize1: 4, totalPrice: 10.005 })
    return makeStop(id, {
      ...times,
      location: { id: 501 },
      orders: [makeOrder(id * 10, { lineItems: [lineItem] })],
    })
  })
  const state = stateWith({ route: reduceAll(undefined, load(makeRoute(stops))) })
  expect(getTotalAmount(state)).toBe(20.01)
})
