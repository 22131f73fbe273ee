import { describe, expect, it, test } from 'vitest'
import type { BillingAppliedRule } from '../../../server/operations/documents'
import type { LineItem, Order } from '../../records'
import { type PriceBasis, type PricedStopParts, priceStop } from './priceStop'

const basis: PriceBasis = {
  allowsSplit: true,
  billingAppliedRules: [],
  paymentMethods: {
    4: { id: 4, description: 'Cash', paymentMethodsTo: [5] },
    5: { id: 5, description: 'Check', askPaymentDocument: '2' },
  },
  orderClasses: { 9: { id: 9, key: 'RETURN', pickup: true, allDamaged: true } },
  skus: { 7: { id: 7, key: 'COLA' } },
  skusPrices: { COLA: { price: 0.35, tax: 22, appliedTax: 0 } },
  resolveUnits: () => ({}) as never,
  detailLevel: 'LINE_ITEM',
}

interface Case {
  /** Four pieces for 20, unless it says something else. */
  readonly line?: Partial<LineItem>
  readonly order?: Partial<Order>
  readonly stop?: Partial<PricedStopParts>
  readonly rule?: Partial<BillingAppliedRule>
}

const emptyStop: PricedStopParts = {
  id: 1,
  isFromSelfBilling: false,
  isClosed: false,
  isLeft: false,
  orders: [],
  lineItems: [],
  newOrderPrices: [],
  newLineItemPrices: [],
  paymentChanges: [],
  basis,
}

/** A stop with one order that has one line item. */
function price({ line, order, stop, rule }: Case) {
  const item: LineItem = { id: 100, orderId: 10, plannedSize1: 4, totalPrice: 20, ...line }
  const { orders, lineItems } = priceStop({
    ...emptyStop,
    orders: [{ id: 10, lineItems: [100], paymentMethod: 4, ...order }],
    lineItems: [item],
    basis: { ...basis, billingAppliedRules: rule ? [{ id: 1, filter: 'true', ...rule }] : [] },
    ...stop,
  })
  return { ...orders[0], item: lineItems[0] }
}

const shortReasonCode = { id: 8 }
const atLevel = (detailLevel: PriceBasis['detailLevel']): PriceBasis => ({ ...basis, detailLevel })

describe('what an order costs', () => {
  it.each<[string, Case, number]>([
    ['as it was ordered', { line: { actualSize1: 4 } }, 20],
    ['before it is known what was delivered', {}, 20],
    ['less, for no reason', { line: { actualSize1: 3 } }, 15],
    [
      "less, by the office's rule",
      { line: { actualSize1: 3, unitPrice: 5 }, rule: { lineItemTaxFormula: 'unid * 4.9' } },
      14.7,
    ],
    ['more', { line: { actualSize1: 6 } }, 30],
    ['refused for no reason, once the driver has left', { stop: { isLeft: true } }, 0],
    ['where stops are checked whole', { stop: { isLeft: true, basis: atLevel('STOP') } }, 20],
    [
      'where stops are checked whole, and another app has canceled it',
      {
        line: { actualSize1: 0, actualSize2: 0, actualSize3: 0 },
        stop: { isLeft: true, basis: atLevel('STOP') },
      },
      0,
    ],
    [
      'where orders are checked whole',
      {
        order: { plannedSize1: 4, actualSize1: 3, shortReasonCode },
        stop: { isLeft: true, basis: atLevel('ORDER') },
      },
      15,
    ],
    ['a short order: a part of the total', { line: { actualSize1: 3 }, order: { shortReasonCode } }, 15],
    ['a short line item: its unit price', { line: { actualSize1: 3, unitPrice: 6, shortReasonCode } }, 18],
    [
      'one piece of three, exactly',
      { line: { plannedSize1: 3, actualSize1: 1, totalPrice: 30, shortReasonCode } },
      10,
    ],
    ['at a canceled stop', { line: { actualSize1: 0 }, stop: { isClosed: true } }, 0],
    [
      'one piece of two that come back',
      { line: { plannedSize1: 0, plannedPickupSize1: 2, actualPickupSize1: 1, shortReasonCode } },
      10,
    ],
    ['sold on the road, before it has quantities', { line: { isNew: true }, stop: { isLeft: true } }, 20],
    ['sold on the road, and counted again', { line: { isNew: true, unitPrice: 6, actualSize1: 3 } }, 15],
    ['sold on the road, at a canceled stop', { line: { isNew: true }, stop: { isClosed: true } }, 0],
    ['edited before the stop was canceled', { stop: { isClosed: true, newLineItemPrices: [15] } }, 0],
    [
      'edited before the order got other lines',
      { stop: { newOrderPrices: [99], newLineItemPrices: [15] } },
      15,
    ],
    [
      'edited where orders are checked whole',
      { order: { plannedSize1: 4 }, stop: { newOrderPrices: [12.5], basis: atLevel('ORDER') } },
      12.5,
    ],
  ])('%s', (_, order, totalPrice) => {
    expect(price(order).totalPrice).toBe(totalPrice)
  })
})

it.each<[string, Case, number]>([
  ['another phone has counted', { line: { actualSize1: 3 } }, 15],
  [
    'went with a whole order that was refused',
    {
      line: { actualSize1: 0, byPlan: true },
      order: { plannedSize1: 4, actualSize1: 0, byPlan: false },
      stop: { basis: atLevel('ORDER') },
    },
    0,
  ],
])('tells of a line that %s what it costs, beside what was planned', (_, stop, totalPrice) => {
  expect(price(stop).item).toMatchObject({ plannedPrice: 20, totalPrice })
})

test('of an order that was counted as a whole, each line costs its share in whole cents', () => {
  const ids = [100, 101, 102]
  const lineItems = ids.map(id => ({ id, orderId: 10, plannedSize1: 1, totalPrice: 5 }))
  const orders = [{ id: 10, lineItems: ids, plannedSize1: 3, actualSize1: 2 }]
  const priced = priceStop({ ...emptyStop, orders, lineItems, basis: atLevel('ORDER') })
  expect([...priced.orders, ...priced.lineItems].map(each => each.totalPrice)).toEqual([10, 3.33, 3.34, 3.33])
})

describe("what a line costs by the office's rule", () => {
  const formulas = {
    lineItemTaxFormula: 'skusPrices[sku.key].price * unid',
    orderTaxFormula: 'result.subTotalOrder * skuPrice.tax / 100',
  }
  const line = { plannedSize1: 10, sku: 7, totalPrice: undefined }

  it.each<[string, Partial<LineItem>, number | undefined]>([
    ['short, with the tax', { actualSize1: 3, unitPrice: 9 }, 1.28],
    ['refused', { actualSize1: 0, byPlan: false, unitPrice: 9 }, 0],
    ['a gift that comes short', { actualSize1: 7, unitPrice: 9, totalPrice: 0 }, 0],
    ['short of what has no price', { actualSize1: 3 }, undefined],
    ['as planned: its own price', { actualSize1: 10, unitPrice: 0.333 }, 3.33],
    // Nine at 0.35 are 3.15, and 3.84 with the tax: more than all ten cost together.
    ['short of what was cheaper together', { actualSize1: 9, totalPrice: 3.5 }, 3.5],
    ['cheaper together, and as planned again', { actualSize1: 10, unitPrice: 9, totalPrice: 80 }, 80],
    ['cheaper together, and more of it', { actualSize1: 12, unitPrice: 9, totalPrice: 80 }, 96],
  ])('%s', (_, item, totalPrice) => {
    expect(price({ line: { ...line, ...item }, rule: formulas }).item?.totalPrice).toBe(totalPrice)
  })

  test('of a sale the price holds that was agreed on', () => {
    const sold = { ...line, actualSize1: 9, totalPrice: 3.5, unitPrice: 0.3 }
    expect(price({ line: sold, order: { newOrder: true }, rule: formulas }).totalPrice).toBe(3.15)
  })

  // Three of ten at 9: 27. By the rule 1.05, and 0.23 of tax.
  it.each<[string, Partial<BillingAppliedRule>, skusPrices: PriceBasis['skusPrices'], number]>([
    ['no formula', { lineItemTaxFormula: undefined }, basis.skusPrices, 27],
    ['a formula that cannot be read', { lineItemTaxFormula: 'Math.round(unid)' }, basis.skusPrices, 27],
    ['no prices', {}, {}, 27],
    ['a tax that cannot be read', { orderTaxFormula: 'Number(result.subTotalOrder)' }, basis.skusPrices, 27],
    ['no tax', { orderTaxFormula: undefined }, basis.skusPrices, 1.05],
    ['a price of 0', { lineItemTaxFormula: 'unid * 0' }, basis.skusPrices, 0],
  ])('with %s in it', (_, other, skusPrices, totalPrice) => {
    const rule = { id: 1, filter: 'true', ...formulas, ...other }
    const stop = { basis: { ...basis, skusPrices, billingAppliedRules: [rule] } }
    expect(price({ line: { ...line, actualSize1: 3, unitPrice: 9 }, stop }).totalPrice).toBe(totalPrice)
  })
})

describe('how it is paid', () => {
  const orderPayments = [
    { amount: 12, paymentMethod: { id: 4 } },
    { amount: 8, paymentMethod: { id: 5 } },
  ]
  const registered = [
    { description: 'Cash', amount: 12, checkInfomation: true },
    { description: 'Check', amount: 8, askPaymentDocument: '2', checkInfomation: true },
  ]
  it.each<[string, Case, payments: readonly object[], canChange: boolean]>([
    ['with its own method', {}, [{ description: 'Cash', amount: 20 }], true],
    ['as it was registered', { order: { orderPayments } }, registered, true],
    ['as the driver split it', { stop: { paymentChanges: [{ orderPayments }] } }, registered, false],
    [
      'not at all',
      { order: { orderPayments }, rule: { consolidation: 'NOT_APPLICABLE' } },
      [{ description: 'Cash', amount: 0 }],
      true,
    ],
    ['before the methods are known', { stop: { basis: { ...basis, paymentMethods: {} } } }, [], false],
  ])('%s', (_, order, payments, canChange) => {
    const { paymentDescription, canChangePaymentMethod } = price(order)
    expect(paymentDescription).toEqual(payments)
    expect(canChangePaymentMethod).toBe(canChange)
  })
})

it('takes the class from the list, and the side of the account from the rule for it', () => {
  const order = price({
    order: { orderClass: { id: 9 }, newOrder: true },
    rule: {
      filter: 'orderClass.pickup && isNewOrder && allOrdersOfStop.length === 1',
      consolidation: 'CREDIT',
    },
  })
  expect(order).toMatchObject({ consolidationType: 'CREDIT', orderClass: { key: 'RETURN' } })
  expect(order.item).toMatchObject({ consolidationType: 'CREDIT', allDamaged: true, isNew: true })
})
