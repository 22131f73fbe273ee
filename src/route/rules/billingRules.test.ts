import { describe, expect, test } from 'vitest'
import type { BillingAppliedRule } from '../../server/operations/documents'
import {
  applyConsolidationSign,
  calculateLineItemTotalPrice,
  evaluateFormula,
  findBillingAppliedRule,
  findUnreadable,
} from './billingRules'

const rule = (id: number, filter: string, fields: Partial<BillingAppliedRule> = {}): BillingAppliedRule => ({
  id,
  filter,
  ...fields,
})

const delivered = { plannedSize1: 4, actualSize1: 4, actualSize2: 0, actualSize3: 0 }
const refused = { ...delivered, actualSize1: 0 }

describe('the first rule that accepts what is given counts', () => {
  const billingAppliedRules = [
    rule(1, 'orderClass.pickup'),
    rule(2, 'items.some(isCancelled) || items.some(isPartialDelivery)'),
    rule(3, "word === 'documentReport'"),
    rule(4, 'not a formula'),
    rule(5, "selfBillingType === 'bill' && reasonCode.id == 7"),
    rule(6, 'isNewOrder && allOrdersOfStop.length > 1'),
    rule(7, 'isNewOrder'),
    rule(8, 'paymentMethod.key'),
  ]
  test.each([
    [{ orderClass: { pickup: true }, isNewOrder: true }, 1],
    [{ items: [delivered, refused] }, 2],
    [{ items: [{ ...delivered, actualSize1: 3 }] }, 2],
    [{ items: [delivered], word: 'documentReport' }, 3],
    [{ selfBillingType: 'bill', reasonCode: { id: 7 } }, 5],
    [{ isNewOrder: true, allOrdersOfStop: [{}, {}] }, 6],
    [{ isNewOrder: true, paymentMethod: undefined }, 7],
    [{}, undefined],
  ])('%j', (given, id) => {
    expect(findBillingAppliedRule({ billingAppliedRules, ...given })?.id).toBe(id)
  })
})

test.each([
  [10, 'CREDIT', -10],
  [0, 'CREDIT', 0],
  [10, 'NOT_APPLICABLE', 0],
  [10, 'DEBIT', 10],
  [10, undefined, 10],
])('%d with the consolidation %s counts as %d', (amount, consolidation, expected) => {
  expect(applyConsolidationSign(amount, consolidation)).toBe(expected)
})

test('a formula knows its names everywhere, and tells 0 from no amount', () => {
  const pricing = rule(1, 'true', {
    lineItemTaxFormula: "getProperty(skusPrices, [sku.key, 'price'], 0) * unid + qty + location.missing",
    orderTaxFormula: "'12.50'",
    lineItemUnitPrice: 'unknown * 2',
    lineItemDiscountFormula: '[3]',
  })
  expect(evaluateFormula(pricing, 'lineItemTaxFormula', { unid: 2 })).toBe(undefined)
  expect(evaluateFormula(pricing, 'orderTaxFormula', {})).toBe(12.5)
  expect(evaluateFormula(pricing, 'lineItemUnitPrice', {})).toBe(undefined)
  expect(evaluateFormula(pricing, 'lineItemDiscountFormula', {})).toBe(undefined)
  expect(evaluateFormula({ id: 1, orderTaxFormula: 'qty * 0' }, 'orderTaxFormula', {})).toBe(undefined)
  expect(evaluateFormula({ id: 1, orderTaxFormula: 'firstPlannedOrder' }, 'orderTaxFormula', {})).toBe(0)
})

test('what the phone cannot read of a rule is known before it is needed', () => {
  const unreadable = rule(1, "Object.keys(order).length || orderClass.key === 'PU'", {
    lineItemTaxFormula: 'Math.round(unid)',
    orderTaxFormula: 'result.subTotalOrder * skuPrice.tax',
  })
  expect(findUnreadable(unreadable)).toEqual(['filter: keys', 'lineItemTaxFormula: round'])
  expect(findUnreadable(rule(1, 'items.some(isCancelled) && items.every(item => item.a > unid)'))).toEqual([
    'filter: unid',
  ])
})

describe('the price of a line item', () => {
  const billingAppliedRules = [
    rule(1, 'orderClass.pickup', {
      lineItemTaxFormula: 'skusPrices[sku.key].price * unid',
      orderTaxFormula: 'result.subTotalOrder * skuPrice.tax / 100',
    }),
  ]
  const skusPrices = { COLA: { price: 0.35, tax: 22 } }
  const line = { plannedSize1: 10, sku: { key: 'COLA' } }
  const priced = { orderClass: { pickup: true } }

  test.each([
    ['short, by the rule with its tax', { ...line, actualSize1: 3, unitPrice: 9 }, priced, 1.28],
    ['new, by the rule', { ...line, actualSize1: 10 }, { ...priced, newOrder: true }, 4.27],
    ['refused, by the rule', { ...line, actualSize1: 0, unitPrice: 9 }, priced, 0],
    ['a gift that comes short', { ...line, actualSize1: 7, unitPrice: 9, totalPrice: 0 }, priced, 0],
    ['as planned, by its own price', { ...line, actualSize1: 10, unitPrice: 0.333 }, priced, 3.33],
    // Nine at 0.35 are 3.15, and 3.84 with the tax: more than all ten cost together.
    ['short of what was cheaper together', { ...line, actualSize1: 9, totalPrice: 3.5 }, priced, 3.5],
    [
      'sold for a price of its own, and then less of it',
      { ...line, actualSize1: 9, totalPrice: 3.5, unitPrice: 0.3, isNew: true },
      { ...priced, newOrder: true },
      3.15,
    ],
    [
      'cheaper together, and as planned again',
      { ...line, actualSize1: 10, unitPrice: 9, totalPrice: 80 },
      priced,
      80,
    ],
    [
      'cheaper together, and more of it',
      { ...line, actualSize1: 12, unitPrice: 9, totalPrice: 80 },
      priced,
      96,
    ],
    ['short without a rule', { ...line, actualSize1: 3, totalPrice: 10 }, {}, 3],
    ['not recorded, without a rule', { ...line, unitPrice: 2 }, {}, 20],
  ])('%s', (_, lineItem, order, price) => {
    const given = { lineItem, order, allOrdersOfStop: [order], billingAppliedRules, skusPrices, stop: {} }
    expect(calculateLineItemTotalPrice(given)).toBe(price)
  })

  // Three of ten at 9: 27. By the rule 1.05, and 0.23 of tax.
  test.each<[string, Partial<BillingAppliedRule>, prices: object, number]>([
    ['no formula', { lineItemTaxFormula: undefined }, skusPrices, 27],
    ['a formula that cannot be read', { lineItemTaxFormula: 'Math.round(unid)' }, skusPrices, 27],
    ['no prices', {}, {}, 27],
    ['a tax that cannot be read', { orderTaxFormula: 'Number(result.subTotalOrder)' }, skusPrices, 27],
    ['no tax', { orderTaxFormula: undefined }, skusPrices, 1.05],
    ['a price of 0', { lineItemTaxFormula: 'unid * 0' }, skusPrices, 0],
  ])('with %s in the rule', (_, formulas, prices, price) => {
    const lineItem = { ...line, actualSize1: 3, unitPrice: 9 }
    const rules = billingAppliedRules.map(each => ({ ...each, ...formulas }))
    const given = { lineItem, order: priced, allOrdersOfStop: [priced], billingAppliedRules: rules, stop: {} }
    expect(calculateLineItemTotalPrice({ ...given, skusPrices: prices as typeof skusPrices })).toBe(price)
  })
})
