import { expect, test } from 'vitest'
import { stateWith } from '../../app/testState'
import {
  cleanValuesChanged,
  FETCH_BILLING_APPLIED_RULE,
  FETCH_SKU_PRICES_LIST,
  firstValueChanged,
  saveSelfBilling,
  secondValueChanged,
  selectSelfBillingReasonCode,
  setSelfBillingActive,
  typeSelfBillingChanged,
} from '../../route/actions'
import {
  type SelfBillingType,
  TYPE_SELF_BILLING_EXCEEDING,
  TYPE_SELF_BILLING_MISSING,
} from '../../route/actions/selfBilling'
import { act, load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../route/testRecords'
import { getNotBillableSkus, getOrdersToBill } from './orders'

const skus = [7, 8, 9, 10].map(id => ({
  id,
  key: String(id).padStart(4, '0'),
  description: `Water ${id}`,
  skuType: id < 9 ? { id: 1, key: 'FULL' } : { id: 2, key: 'EMPTY' },
}))
const record = (sku: number, type: SelfBillingType, cases: number, bottles: number) => [
  setSelfBillingActive(sku, true),
  typeSelfBillingChanged(type),
  selectSelfBillingReasonCode(5),
  cleanValuesChanged(),
  firstValueChanged(cases, 1),
  secondValueChanged(bottles, 2),
  saveSelfBilling(),
]

test('differences of one type, reason and kind of product are one order', () => {
  const lineItems = skus.map((sku, index) => makeLineItem(100 + index, { sku }))
  const rule = (id: number, type: string, consolidation: string) => ({
    id,
    billingAppliedRuleType: 'DOCUMENT',
    filter: `selfBillingType === '${type}'`,
    consolidation,
    lineItemTaxFormula: 'skuPrice.price * (lineItem.actualSize1 || lineItem.actualPickupSize1 || 0)',
    orderTaxFormula: 'result.subTotalOrder * skuPrice.tax / 100',
  })
  const route = reduceAll(
    undefined,
    load(makeRoute([makeStop(1, { orders: [makeOrder(10, { lineItems })] })])),
    act(FETCH_BILLING_APPLIED_RULE.SUCCEEDED, {
      args: {},
      data: [rule(1, 'bill', 'DEBIT'), rule(2, 'credit', 'CREDIT')],
    }),
    act(FETCH_SKU_PRICES_LIST.SUCCEEDED, {
      args: {} as never,
      data: skus.slice(0, 3).map(({ id, key }) => ({ id, sku: { id, key }, price: 4.02, tax: 22 })) as never,
    }),
    ...record(7, TYPE_SELF_BILLING_MISSING, 3, 2),
    ...record(8, TYPE_SELF_BILLING_MISSING, 1, 4),
    ...record(9, TYPE_SELF_BILLING_EXCEEDING, 2, 0),
    ...record(10, TYPE_SELF_BILLING_MISSING, 1, 0),
  )
  const state = stateWith({ route })
  expect(getOrdersToBill(state)).toMatchObject([
    {
      selfBillingType: TYPE_SELF_BILLING_MISSING,
      actualSize1: 4,
      actualSize2: 6,
      lineItems: [
        // 3 × 4.02 = 12.06, and 22% of it 2.6532.
        { actualSize1: 3, actualSize2: 2, shortReasonCode: { id: 5 }, totalPrice: 14.71 },
        { actualSize1: 1, actualSize2: 4, totalPrice: 4.9 },
      ],
    },
    {
      selfBillingType: TYPE_SELF_BILLING_EXCEEDING,
      actualPickupSize1: 2,
      lineItems: [{ actualPickupSize1: 2, overReasonCode: { id: 5 }, totalPrice: -9.81 }],
    },
  ])
  // It has no price, and so the driver hears that it isn't billed.
  expect(getNotBillableSkus(state)).toEqual([10])
})
