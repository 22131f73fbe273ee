import { describe, expect, test } from 'vitest'
import type { BillingAppliedRule } from '../../server/operations/documents'
import {
  applyConsolidationSign,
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
