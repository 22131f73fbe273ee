import { describe, expect, test } from 'vitest'
import {
  distributePayments,
  getPaymentsOfOrders,
  maxAmountPerPaymentMethod,
  mergePayments,
  possiblePaymentMethods,
  subtractPaid,
  toWholeCents,
} from './rules'

const CASH = { id: 1, description: 'Cash', paymentMethodsTo: [2] }
const CARD = { id: 2, description: 'Card' }
const CHECK = { id: 3, description: 'Check', askPaymentDocument: '2' }
const methods = { 1: CASH, 2: CARD, 3: CHECK }

describe('how orders may be paid', () => {
  const orders = [
    { id: 11, paymentMethod: CASH.id, totalPrice: 30 },
    { id: 12, paymentMethod: CARD.id, totalPrice: 50 },
    { id: 13, totalPrice: 5 },
  ]
  const idsOf = (possible: ReturnType<typeof possiblePaymentMethods>) =>
    possible.map(({ id, possiblePaymentMethods: ids }) => [id, ids])

  test('with their own method and those to which it may be changed', () => {
    const possible = possiblePaymentMethods(orders, methods, {})
    expect(idsOf(possible)).toEqual([
      [11, [1, 2]],
      [12, [2]],
    ])
    expect(maxAmountPerPaymentMethod(possible, {})).toEqual({ 1: 30, 2: 80 })
  })

  test('with what the location accepts, up to its limits', () => {
    const limits = { 2: 20, 3: 80 }
    const possible = possiblePaymentMethods(orders, methods, limits)
    expect(idsOf(possible)).toEqual([
      [11, [1, 2, 3]],
      [12, [2, 3]],
      [13, [2, 3]],
    ])
    expect(maxAmountPerPaymentMethod(possible, limits)).toEqual({ 1: 30, 2: 20, 3: 80 })
  })
})

describe('payments of orders', () => {
  const order = (id: number, paymentMethod: number | undefined, totalPrice: number) => ({
    id,
    paymentMethod,
    totalPrice,
  })

  interface Paid {
    readonly credits?: Record<string, number>
    readonly limits?: Record<string, number>
  }
  test.each<[string, ReturnType<typeof order>[], number, Paid, number[][]]>([
    [
      'one for each method',
      [order(1, 1, 10.1), order(2, 2, 5), order(3, 1, 0.2)],
      15.3,
      {},
      [
        [1, 10.3],
        [2, 5],
      ],
    ],
    [
      'less a credit of the same method',
      [order(1, 1, 10), order(2, 1, 10)],
      16,
      { credits: { 1: 4 } },
      [[1, 16]],
    ],
    [
      'less a credit of another method',
      [order(1, 1, 10), order(2, 2, 5)],
      11,
      { credits: { 3: 4 } },
      [
        [1, 6],
        [2, 5],
      ],
    ],
    [
      'less a credit that is larger than what is paid with its method',
      [order(1, 2, 915), order(2, 1, 2000)],
      1115,
      { credits: { 2: 1800 } },
      [[1, 1115]],
    ],
    ['none where the customer gets back more', [order(1, 1, 10)], 0, { credits: { 3: 40 } }, []],
    ['no more than the method allows', [order(1, 1, 3000)], 3000, { limits: { 1: 2000 } }, [[1, 2000]]],
    ['none where an order has no method', [order(1, undefined, 10)], 10, {}, []],
  ])('%s', (_, orders, totalAmount, { credits = {}, limits = {} }, expected) => {
    const payments = getPaymentsOfOrders(orders, methods, { totalAmount, credits, limits })
    expect(payments.map(({ paymentMethod, amount }) => [paymentMethod?.id, amount])).toEqual(expected)
    expect(payments.map(({ sequence }) => sequence)).toEqual(expected.map((_, index) => index + 1))
  })

  test.each([
    [
      [10.005, 10.005],
      [10.01, 10],
    ],
    [
      [3.335, 3.335, 3.335],
      [3.34, 3.33, 3.34],
    ],
    [
      [0.004, 7, 0.004],
      [0, 7, 0.01],
    ],
  ])('of %j are in whole cents that add up', (prices, cents) => {
    const orders = prices.map(totalPrice => ({ id: 1, totalPrice }))
    expect(toWholeCents(orders).map(({ totalPrice }) => totalPrice)).toEqual(cents)
  })

  test('registered ones are merged by method, and each check is one', () => {
    const payments = [
      { amount: 50, paymentMethod: { id: 3 }, documentKey: 'A' },
      { amount: 9, paymentMethod: { id: 2 } },
      { amount: 20.25, paymentMethod: { id: 3 }, documentKey: 'B' },
      { amount: 5, paymentMethod: { id: 3 }, documentKey: 'A' },
    ]
    expect(mergePayments(payments, methods)).toMatchObject([
      { sequence: 1, amount: 55, paymentMethod: CHECK, documentKey: 'A' },
      { sequence: 2, amount: 20.25, paymentMethod: CHECK, documentKey: 'B' },
      { sequence: 3, amount: 9, paymentMethod: CARD },
    ])
    // Together the checks are 15.25 above their limit.
    expect(subtractPaid({ 2: 10, 3: 60 }, payments)).toEqual({ 2: 1, 3: 0 })
  })
})

describe('payments spread over orders', () => {
  const possible = (id: number, possibleMethods: number[], totalPrice: number) => ({
    id,
    possiblePaymentMethods: possibleMethods,
    totalPrice,
  })
  const pay = (id: number, amount: number) => ({ amount, paymentMethod: { id } })

  test.each([
    [
      'the least choice first',
      [possible(1, [1, 2], 10), possible(2, [1], 10)],
      [pay(1, 15)],
      true,
      { 1: [5], 2: [10] },
    ],
    [
      'then the largest',
      [possible(1, [1], 30), possible(2, [1], 50)],
      [pay(1, 60)],
      true,
      { 1: [10], 2: [50] },
    ],
    ['one after the other', [possible(1, [1, 2], 0.3)], [pay(1, 0.1), pay(2, 0.2)], true, { 1: [0.1, 0.2] }],
    [
      'not to orders that the only payment for others needs',
      [possible(1, [1, 2], 100), possible(2, [1, 3], 50)],
      [pay(1, 50), pay(2, 100)],
      true,
      { 1: [100], 2: [50] },
    ],
    ['too much', [possible(1, [1], 10)], [pay(1, 10.01)], false, { 1: [10] }],
    ['a method that no order takes', [possible(1, [1], 10)], [pay(3, 1)], false, {}],
  ])('%s', (_, orders, payments, isValid, shares) => {
    const { isAmountValid, orders: paid } = distributePayments(payments, orders)
    expect(isAmountValid).toBe(isValid)
    const amounts = Object.entries(paid).map(([id, order]) => [
      id,
      order.orderPayments.map(({ amount }) => amount),
    ])
    expect(Object.fromEntries(amounts)).toEqual(shares)
  })
})
