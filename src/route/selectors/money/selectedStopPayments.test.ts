import { describe, expect, it, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { BillingAppliedRule } from '../../../server/operations/documents'
import type { LineItemRecord, LocationRecord, OrderRecord } from '../../../server/records'
import type { Action } from '../../../store/action'
import { sum } from '../../../util/decimal'
import {
  resetRouteReducerState,
  saveNewPricesData,
  selectStop,
  setDataToShowMultiplePaymentMethodPage,
  setNewTotalPriceToOrderAndLineItems,
} from '../../actions'
import { changePaymentMethodToOrders } from '../../paymentMethod/actions'
import * as paymentMethods from '../../paymentMethod/reducer'
import {
  getActiveOrders,
  getAllPaymentsToSelect,
  getAmountRegisteredOfSelectedStop,
  getAmountRemaining,
  getAmountRemainingOfSelectedStop,
  getAmountsEnabled,
  getAmountToPayOfSelectedStop,
  getCorrectedPayments,
  getMaxValuesToPaymentMethodsByOrder,
  getOrderPayments,
  getOrderPaymentsByOrder,
  getRegisteredPaymentsByStop,
  getRelatedPaymentMethods,
  getResaleBesidePayments,
  getSelectedStopPaymentMethods,
  getTotalAmount,
  getTotalAmountOfOrders,
  getTotalAmountOfSelectedStop,
} from '../../selectors'
import { load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../testRecords'

const CREDITS: BillingAppliedRule = {
  id: 1,
  billingAppliedRuleType: 'ORDER',
  filter: 'orderClass.pickup',
  consolidation: 'CREDIT',
}

const GIFTS: BillingAppliedRule = {
  id: 2,
  billingAppliedRuleType: 'ORDER',
  filter: 'orderClass.key === "GIFT"',
  consolidation: 'NOT_APPLICABLE',
}

interface Case {
  readonly orders: readonly OrderRecord[]
  readonly location?: Partial<LocationRecord>
  readonly driverDid?: readonly Action[]
  /** Not where each order is paid with one method. */
  readonly allowMultiplePaymentMethods?: boolean
}

const empty = stateWith({})
/** The driver is at the stop 1, the only one. */
function at({ orders, location, driverDid = [], allowMultiplePaymentMethods }: Case) {
  const stop = makeStop(1, {
    actualArrival: '2024-05-10T08:00:00.000Z',
    orders,
    location: { id: 501, ...location },
  })
  const route = reduceAll(undefined, load(makeRoute([stop])), selectStop({ id: 1, key: 'S1' }), ...driverDid)
  const paymentMethod = {
    ...paymentMethods.reducer.initialState,
    paymentMethods: {
      4: { id: 4, key: 'CASH', description: 'Cash', paymentMethodsTo: [5] },
      5: { id: 5, key: 'CARD', description: 'Card' },
    },
  }
  return stateWith({
    route: { ...route, documents: { ...route.documents, billingAppliedRules: [CREDITS, GIFTS] } },
    paymentMethod: driverDid.reduce(paymentMethods.reducer, paymentMethod),
    configuration: { ...empty.configuration, userConfiguration: { allowMultiplePaymentMethods } },
  })
}

/** Four pieces for 20, all delivered. */
const makeLine = (id: number, fields: Partial<LineItemRecord> = {}) =>
  makeLineItem(id, { plannedSize1: 4, actualSize1: 4, unitPrice: undefined, totalPrice: 20, ...fields })
const orderOf = (id: number, line: Partial<LineItemRecord> = {}, fields: Partial<OrderRecord> = {}) =>
  makeOrder(id, { lineItems: [makeLine(id * 10, line)], ...fields })
const returned = orderOf(
  20,
  { plannedSize1: 0, actualSize1: 0, plannedPickupSize1: 2, actualPickupSize1: 2, totalPrice: 7.5 },
  { orderClass: { id: 9, pickup: true } },
)
const withoutMethod = (order: OrderRecord) => ({ ...order, paymentMethod: undefined })
const shortReasonCode = { id: 8 }
const split = changePaymentMethodToOrders(1, {
  10: {
    id: 10,
    orderPayments: [
      { amount: 12.25, paymentMethod: { id: 4, description: 'Cash' } },
      { amount: 7.75, paymentMethod: { id: 5, description: 'Card' } },
    ],
  },
})

describe("the stop's amount, what is paid there and the day's total are the same", () => {
  it.each<[string, Case, number]>([
    ['delivered in full', { orders: [orderOf(10)] }, 20],
    [
      'one of three pieces',
      { orders: [orderOf(10, { plannedSize1: 3, actualSize1: 1, totalPrice: 10, shortReasonCode })] },
      3.33,
    ],
    ['three of four, once', { orders: [orderOf(10, { actualSize1: 3, shortReasonCode })] }, 15],
    [
      'more than was ordered',
      {
        orders: [orderOf(10, { actualSize1: 6 })],
        driverDid: [
          setNewTotalPriceToOrderAndLineItems(10, 30, [{ lineItemId: 100, newLineItemTotalPrice: 30 }]),
        ],
      },
      30,
    ],
    ['less what comes back', { orders: [orderOf(10), returned] }, 12.5],
    [
      'refused, while empties come back',
      { orders: [orderOf(10, { actualSize1: 0, shortReasonCode }), withoutMethod(returned)] },
      -7.5,
    ],
    ['split', { orders: [orderOf(10)], driverDid: [split] }, 20],
  ])('%s', (_, stop, amount) => {
    const state = at(stop)
    const paid = sum(getSelectedStopPaymentMethods(state).map(({ totalPrice }) => totalPrice))
    expect(
      [getTotalAmountOfSelectedStop(state), paid, getTotalAmount(state)].map(total => total.toFixed(2)),
    ).toEqual(Array(3).fill(amount.toFixed(2)))
  })
})

test.each([undefined, true])(
  'an order without a method is paid as the driver registered it; sold on the road: %s',
  newOrder => {
    const state = at({
      orders: [orderOf(10, {}, { paymentMethod: undefined, newOrder })],
      location: { locationPaymentMethods: [4, 5].map(id => ({ id, paymentMethod: { id } })) },
      driverDid: [split],
      allowMultiplePaymentMethods: true,
    })
    expect(getAllPaymentsToSelect(state).map(({ key, total }) => [key, total])).toEqual([
      ['payment-method-CASH', 12.25],
      ['payment-method-CARD', 7.75],
    ])
  },
)

test('what was registered on a route that the office took away says nothing of the next one', () => {
  const next = load(makeRoute([makeStop(1, { orders: [orderOf(10)] })]))
  const state = at({ orders: [orderOf(10)], driverDid: [split, resetRouteReducerState(), next] })
  expect(getActiveOrders(state)).toMatchObject([{ changedPaymentMethod: false }])
})

test('a customer who pays nothing at the door gets no money there for what comes back', () => {
  const gift = orderOf(10, {}, { orderClass: { id: 8, key: 'GIFT' } })
  const onAccount = withoutMethod(orderOf(10))
  const sale = orderOf(30, { totalPrice: 5 }, { newOrder: true })
  const amounts = [[orderOf(10)], [onAccount], [gift], [onAccount, sale]].map(orders => {
    const state = at({ orders: [...orders, withoutMethod(returned)] })
    return [getAmountToPayOfSelectedStop(state), getResaleBesidePayments(state), getTotalAmount(state)]
  })
  expect(amounts).toEqual([
    [20 - 7.5, 0, 20 - 7.5],
    [0, 0, 0],
    [0, 0, 0],
    [5, 0, 5],
  ])
})

test('where orders are paid with one method, the other one takes all that the order costs', () => {
  const orderPayments = [{ amount: 1, paymentMethod: { id: 5 } }]
  const state = at({
    orders: [orderOf(10), orderOf(30), returned],
    driverDid: [changePaymentMethodToOrders(1, { 10: { id: 10, orderPayments } })],
  })
  const amounts = getSelectedStopPaymentMethods(state).map(({ key, totalPrice }) => [key, totalPrice])
  expect(amounts).toEqual([
    ['CARD', 20],
    ['CASH', 12.5],
  ])
  expect(getTotalAmount(state)).toBe(32.5)
})

test('registered payments count against the total, one entry for each method', () => {
  const state = at({ orders: [orderOf(10), orderOf(20)], driverDid: [split] })
  expect(getAmountRegisteredOfSelectedStop(state)).toBe(20)
  expect(getAmountRemainingOfSelectedStop(state)).toBe(20)
  expect(getRegisteredPaymentsByStop(state)).toMatchObject([
    { paymentMethod: { id: 4 }, amount: 12.25 },
    { paymentMethod: { id: 5 }, amount: 7.75 },
  ])
  expect(getAmountsEnabled(state)).toEqual({ 4: 27.75, 5: 32.25 })
})

describe('the page on which payments are split', () => {
  const locationPaymentMethods = [
    { id: 1, paymentMethod: { id: 4 }, limit: 15 },
    { id: 2, paymentMethod: { id: 5 } },
  ]

  const atSplit = (stop: Case) => at({ ...stop, allowMultiplePaymentMethods: true })

  test('begins with what follows from the orders, within the limits of the customer', () => {
    const state = atSplit({ orders: [orderOf(10), returned], location: { locationPaymentMethods } })
    expect(getOrderPayments(state)).toMatchObject([{ sequence: 1, amount: 12.5, paymentMethod: { id: 4 } }])
    expect(getAmountRemaining(state)).toBe(0)
    expect(getMaxValuesToPaymentMethodsByOrder(state)).toEqual({ 4: 15, 5: 12.5 })
    expect(getRelatedPaymentMethods(state)(getOrderPayments(state)[0] ?? {})).toEqual([
      { label: 'Card', value: 5 },
    ])
  })

  test('shows what is registered, and can spread it over the orders again', () => {
    const state = atSplit({ orders: [orderOf(10)], driverDid: [split] })
    expect(getOrderPayments(state).map(({ amount }) => amount)).toEqual([12.25, 7.75])
    expect(getRelatedPaymentMethods(state)({})).toEqual([])
    expect(getOrderPaymentsByOrder(state)).toMatchObject({
      isAmountValid: true,
      orders: { 10: { totalPaid: 20 } },
    })
  })

  test('keeps a payment beside what can only be paid on account', () => {
    const byCard = { amount: 20, documentKey: '4711', paymentMethod: { id: 5 } }
    const state = atSplit({
      orders: [orderOf(10, {}, { paymentMethod: { id: 6 } }), orderOf(30)],
      driverDid: [changePaymentMethodToOrders(1, { 30: { id: 30, orderPayments: [byCard] } })],
    })
    expect(getCorrectedPayments(state, 0)).toMatchObject([byCard, { amount: 20, paymentMethod: { id: 6 } }])
  })

  const rowOf = (orderId: number) => ({
    entity: { id: orderId },
    type: 'ORDER',
    rowId: `ORDER_${orderId}`,
    items: {},
  })
  const payOrder = (orderId: number) => setDataToShowMultiplePaymentMethodPage({ orderId })
  const pay = (orderId: number, amount: number) =>
    changePaymentMethodToOrders(1, {
      [orderId]: { id: orderId, orderPayments: [{ amount, paymentMethod: { id: 4 } }] },
    })
  const threeDecimals = [orderOf(10, { totalPrice: 10.005 }), orderOf(30, { totalPrice: 10.005 })]

  // The first amount is what the page says is to be paid, the others are those in its rows.
  it.each<[string, Case, number[]]>([
    ['whole cents of prices with three decimals', { orders: threeDecimals }, [20.01, 20.01]],
    ['one of them', { orders: threeDecimals, driverDid: [payOrder(30)] }, [10, 10]],
    [
      'one order of several, as long as the others can take what comes back',
      { orders: [orderOf(10), orderOf(30), returned], driverDid: [payOrder(10)] },
      [20, 20],
    ],
    [
      'what the other order has left to pay',
      { orders: [orderOf(10), orderOf(30), returned], driverDid: [pay(10, 20), payOrder(30)] },
      [12.5, 12.5],
    ],
    [
      'no more than the customer may pay so at the whole stop',
      {
        orders: [orderOf(10), orderOf(30)],
        location: { locationPaymentMethods },
        driverDid: [pay(10, 10), payOrder(30)],
      },
      [20, 5],
    ],
    [
      'an edit that waits, also where the office lists methods without a limit',
      {
        orders: [orderOf(10)],
        location: { locationPaymentMethods: [{ id: 1, paymentMethod: { id: 4 } }] },
        driverDid: [
          pay(10, 20),
          saveNewPricesData({
            orderId: 10,
            newOrderTotalPrice: 30,
            lineItems: [],
            item: rowOf(10),
            validation: {},
          }),
        ],
      },
      [30, 30],
    ],
  ])('pays %s', (_, stop, amounts) => {
    const state = atSplit(stop)
    expect([getTotalAmountOfOrders(state), ...getOrderPayments(state).map(({ amount }) => amount)]).toEqual(
      amounts,
    )
  })
})

test('nothing is made anew while nothing changes', () => {
  const state = at({ orders: [orderOf(10), returned], driverDid: [split] })
  const sameRoute = { ...state, ui: { ...state.ui } }
  for (const select of [getSelectedStopPaymentMethods, getRegisteredPaymentsByStop, getOrderPayments]) {
    expect(select(sameRoute)).toBe(select(state))
  }
})
