import { describe, expect, it, test } from 'vitest'
import { LINE_ITEM, ORDER } from '../../recordKinds'
import type { Order } from '../../records'
import type { PricedLineItem, PricedOrder } from '../orders/priceStop'
import { calculatePaymentMethodAmountFromOrders, paymentMethodsFromActiveOrdersByType } from './paymentTotals'

const paymentMethods = {
  4: { id: 4, key: 'CASH', description: 'Cash' },
  5: { id: 5, key: 'CARD', description: 'Card' },
}

const makeItem = (id: number, fields: Partial<PricedLineItem> = {}): PricedLineItem => ({
  id,
  orderId: Math.floor(id / 10),
  plannedSize1: 4,
  actualSize1: 4,
  totalPrice: 20,
  consolidationType: 'DEBIT',
  allDamaged: false,
  isNew: false,
  ...fields,
})
const makeOrder = (id: number, fields: Partial<Order> = {}) =>
  ({
    id,
    plannedSize1: 4,
    paymentMethod: 4,
    totalPrice: 20,
    lineItems: [id * 10, id * 10 + 1],
    ...fields,
  }) as PricedOrder

const payments = {
  paymentMethods,
  paymentChanges: {},
  detailLevel: LINE_ITEM,
} as const
const amountsOf = (totals: ReturnType<typeof calculatePaymentMethodAmountFromOrders>) =>
  Object.fromEntries(totals.map(({ key, totalPrice }) => [key, totalPrice]))

describe('the goods of an order with its own method', () => {
  it.each<[string, readonly PricedLineItem[], number]>([
    [
      'debits less credits',
      [makeItem(10, { totalPrice: 30 }), makeItem(11, { consolidationType: 'CREDIT', totalPrice: 10 })],
      20,
    ],
    ['short ones, for what is left of them', [makeItem(10, { actualSize1: 3, totalPrice: 15 })], 15],
    ['once, though something was picked up too', [makeItem(10), makeItem(10)], 20],
    ['to the cent', [makeItem(10, { totalPrice: 0.1 }), makeItem(11, { totalPrice: 0.2 })], 0.3],
  ])('%s', (_, lineItems, total) => {
    expect(
      amountsOf(calculatePaymentMethodAmountFromOrders([[makeOrder(1)]], { ...payments, lineItems })),
    ).toEqual({ CASH: total })
  })

  test('are its total where line items are not checked', () => {
    const orders = [
      makeOrder(1, { totalPrice: 7 }),
      makeOrder(2, { totalPrice: 9, plannedSize1: 0 }),
      { ...makeOrder(3, { totalPrice: 2 }), consolidationType: 'CREDIT' },
    ]
    const totals = calculatePaymentMethodAmountFromOrders([orders], {
      ...payments,
      lineItems: [],
      detailLevel: ORDER,
    })
    expect(amountsOf(totals)).toEqual({ CASH: 5 })
  })
})

test('registered payments take the place of the goods', () => {
  const orderPayments = [
    { amount: 12.1, paymentMethod: { id: 5, description: 'Card' } },
    { amount: 8.2, paymentMethod: { id: 4 } },
  ]
  const orders = [
    makeOrder(1, { orderPayments }),
    makeOrder(2),
    makeOrder(3),
    makeOrder(4, { paymentMethod: undefined }),
  ]
  const totals = calculatePaymentMethodAmountFromOrders([orders], {
    ...payments,
    lineItems: [makeItem(10), makeItem(20), makeItem(30), makeItem(40)],
    paymentChanges: { 3: { orderPayments: [] } },
  })
  expect(amountsOf(totals)).toEqual({ CARD: 12.1, CASH: 28.2 })
  expect(totals[0]).toMatchObject({ description: 'Card' })
})

test('each customer pays whole cents, of totals that are not', () => {
  const visits = [[makeOrder(1), makeOrder(2, { paymentMethod: 5 })], [makeOrder(3)]]
  const lineItems = [10, 20, 30].map(id => makeItem(id, { totalPrice: 12.345 }))
  expect(amountsOf(calculatePaymentMethodAmountFromOrders(visits, { ...payments, lineItems }))).toEqual({
    CASH: 24.7,
    CARD: 12.34,
  })
})

test('the rules part what customers pay from what they get back', () => {
  const orders = [makeOrder(1), makeOrder(2, { orderClass: { id: 9, pickup: true } })]
  const lineItems = [makeItem(10), makeItem(20, { totalPrice: 5 })]
  const { debit, credit } = paymentMethodsFromActiveOrdersByType([orders], { ...payments, lineItems }, [
    { id: 1, filter: 'orderClass.pickup && items.length === 1', consolidation: 'CREDIT' },
    { id: 2, filter: 'true', consolidation: 'DEBIT' },
  ])
  expect([amountsOf(debit), amountsOf(credit)]).toEqual([{ CASH: 20 }, { CASH: 5 }])
})
