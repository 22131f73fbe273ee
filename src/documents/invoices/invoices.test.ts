import { describe, expect, test } from 'vitest'
import { stateWith } from '../../app/testState'
import {
  FETCH_BILLING_APPLIED_RULE,
  FETCH_ORGANIZATION_SKU_PRICES_LIST,
  selectStop,
  setNewTotalPriceToOrderAndLineItems,
} from '../../route/actions'
import { act, load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../route/testRecords'
import type { LineItemRecord, OrderRecord } from '../../server/records'
import { generateInvoiceBill, getContent } from './selectors'
import { getTotals } from './totals'

const units = { baseUnit: { id: 1, preferredSize: 1 }, tertiaryUnit: { id: 3, preferredSize: 3 } } as const
const sku = { id: 7, key: '0007', description: 'Water', ...units }
/** Six bottles are a case. */
const cola = {
  ...sku,
  baseUnit: { id: 1, preferredSize: 2 },
  secondaryUnit: { id: 2, preferredSize: 1 },
  secondaryQty: 6,
  tertiaryUnit: undefined,
} as const
const templates = ['en', 'es'].map(language => ({
  value: language,
  description: 'Note',
  locale: { language },
}))
const rule = {
  id: 1,
  billingAppliedRuleType: 'DOCUMENT',
  filter: "order.number !== 'without'",
  consolidation: 'CREDIT',
  lineItemUnitPrice: 'skusPrices[sku.key].price',
  lineItemTaxFormula:
    'skusPrices[sku.key].price * (isDelivery && order.newOrder ? lineItem.plannedSize1 : unid)',
  orderTaxFormula: 'result.subTotalOrder * skuPrice.tax / 100',
  templates,
}

/** Documents of a stop with one order that has one line: ten cases of water at 4.02. */
function makeDocuments(
  item: Partial<LineItemRecord> = {},
  order: Partial<OrderRecord> = {},
  { locale = 'en', formulas = {} } = {},
  ...edits: Parameters<typeof reduceAll>[1][]
) {
  const lineItem = makeLineItem(100, { sku, ...item })
  const route = reduceAll(
    undefined,
    load(makeRoute([makeStop(1, { orders: [makeOrder(10, { lineItems: [lineItem], ...order })] })])),
    act(FETCH_BILLING_APPLIED_RULE.SUCCEEDED, { args: {}, data: [{ ...rule, ...formulas }] }),
    act(FETCH_ORGANIZATION_SKU_PRICES_LIST.SUCCEEDED, {
      args: {} as never,
      data: [{ id: 1, sku: { id: 7, key: '0007' }, price: 4.02, tax: 22 }] as never,
    }),
    selectStop({ id: 1, key: 'S1' }),
    ...edits,
  )
  const state = stateWith({ route })
  return generateInvoiceBill({ ...state, i18n: { ...state.i18n, locale } })
}

test.each<[string, Partial<LineItemRecord>, Partial<OrderRecord>, object | undefined]>([
  [
    'two and a half cases are missing',
    { actualSize1: 7.5, unitPrice: 5, totalPrice: 50 },
    {},
    // 2.5 × 4.02 = 10.05, and 22% of it 2.211.
    {
      name: 'credit',
      skuList: [{ unid: 2, price: '4.02', brute: '10.05', subTotal: '10.05' }],
      totalProduct: 2,
      subTotalOrder: '10.05',
      iva: '2.21',
      ivaPercentage: 22,
      billTotal: '12.26',
    },
  ],
  [
    'two of three bottles are missing, and none of four cases',
    { sku: cola, plannedSize1: 4, plannedSize2: 3, actualSize1: 4, actualSize2: 1 },
    {},
    // A third of a case: 4.02 / 3 = 1.34, and 22% of it 0.2948.
    { skuList: [{ unid: '0/2', subTotal: '1.34' }], totalProduct: 0, iva: '0.29', billTotal: '1.63' },
  ],
  [
    'a pallet is missing, and only its price says what it holds',
    // Ten cases at 5, and 300 for the pallet: as much as 60 cases. 60 × 4.02 = 241.20, and 22% of it 53.064.
    { plannedSize1: 10, plannedSize3: 1, actualSize1: 10, actualSize3: 0, unitPrice: 5, totalPrice: 350 },
    {},
    { skuList: [{ unid: '0/1' }], totalProduct: 60, subTotalOrder: '241.20', billTotal: '294.26' },
  ],
  [
    'all was delivered',
    { actualSize1: 10 },
    {},
    { name: 'credit', skuList: [], deliveredItems: [{ key: '0007' }], billTotal: '0.00', ivaPercentage: 0 },
  ],
  [
    'it was sold on the road',
    { plannedSize1: 5, plannedSize3: 2 },
    { newOrder: true },
    { name: 'bill', type: 'new', skuList: [{ unid: '5/2', brute: '' }], totalProduct: 5, billTotal: '24.52' },
  ],
  [
    'two of five sold cases were given back',
    { actualSize1: 3, plannedSize1: 5 },
    { newOrder: true },
    // 3 × 4.02, and 22% of it 2.6532.
    { name: 'bill', skuList: [{ unid: '3/0' }], totalProduct: 3, billTotal: '14.71' },
  ],
  [
    'all that was sold was given back',
    { plannedSize1: 5, actualSize1: 0, actualSize2: 0, actualSize3: 0 },
    { newOrder: true },
    undefined,
  ],
  [
    'the office has no price for what is missing',
    { sku: { ...sku, id: 8, key: '0008' }, actualSize1: 8, unitPrice: 3, totalPrice: 30 },
    {},
    { skuList: [{ price: '3.00', subTotal: '6.00' }], billTotal: '6.00' },
  ],
  [
    'less is asked less than what is missing costs',
    // Ten cases for 30 instead of 40.20, and eight are left: 32.16 would be more than all of it cost.
    { actualSize1: 8, unitPrice: 4.02, totalPrice: 30 },
    {},
    undefined,
  ],
  ['more was delivered', { actualSize1: 12 }, {}, undefined],
  ['goods came back', { plannedSize1: 0, plannedPickupSize1: 4, actualPickupSize1: 4 }, {}, undefined],
  ['the office wants none', {}, { number: 'without' }, undefined],
])('the document when %s', (_, item, order, document) => {
  const documents = makeDocuments(item, order)
  expect(documents.map(({ data }) => data)).toMatchObject(document ? [document] : [])
  expect(documents).toHaveLength(document ? 1 : 0)
})

test.each([
  // 3 × 4.02, and 3.00 for one more where ten cost 30.
  ['one case of a cheaper line', { actualSize1: 11, totalPrice: 30 }, ['9.06']],
  ['as much as is missing', { actualSize1: 13 }, []],
])('a credit is less by what came on top: %s', (_, item, credits) => {
  const lineItems = [{ actualSize1: 7 }, item].map((fields, index) =>
    makeLineItem(100 + index, { sku, unitPrice: 4.02, totalPrice: 40.2, ...fields }),
  )
  const formulas = { orderTaxFormula: undefined }
  const documents = makeDocuments({}, { lineItems: lineItems as never }, { formulas })
  expect(documents.map(({ data }) => data.billTotal)).toEqual(credits)
})

test('nothing is given back for what has no price, also where the formula itself says how much is missing', () => {
  const free = { actualSize1: 10, unitPrice: undefined, totalPrice: undefined }
  const formulas = { lineItemTaxFormula: 'skusPrices[sku.key].price * 2' }
  expect(makeDocuments(free, {}, { formulas })).toEqual([])
})

test.each([
  ['without prices', { lineItemUnitPrice: '0', lineItemTaxFormula: '0' }, '0.00'],
  [
    'with what that is worth',
    { consolidation: 'DEBIT', lineItemTaxFormula: 'skusPrices[sku.key].price * lineItem.actualSize1' },
    // 8 × 4.02, and 22% of it.
    '39.24',
  ],
])('a delivery note says what the customer got where two cases are missing, %s', (_, formulas, billTotal) => {
  const [note] = makeDocuments({ actualSize1: 8 }, {}, { formulas })
  expect(note?.data).toMatchObject({ deliveredItems: [{ firstActualSize: 8 }], billTotal })
})

const byActual = (kind: string) => ({ lineItemTaxFormula: `skusPrices[sku.key].price * lineItem.${kind}1` })
const empties = { plannedSize1: 0, plannedPickupSize1: 7, unitPrice: 5, totalPrice: 35 }
test.each<[string, Partial<LineItemRecord>, object, readonly string[]]>([
  // 6 × 4.02, and 22% of it.
  ['six of seven empties', { ...empties, actualPickupSize1: 6 }, byActual('actualPickupSize'), ['29.43']],
  [
    'no empties',
    { ...empties, actualPickupSize1: 0, actualPickupSize2: 0, actualPickupSize3: 0 },
    byActual('actualPickupSize'),
    [],
  ],
  // 2 × 4.02, and 22% of it.
  ...[10, 11].map((actualSize1): [string, Partial<LineItemRecord>, object, readonly string[]] => [
    `two broken cases where ten are planned and ${actualSize1} came`,
    { actualSize1, damagedSize1: 2 },
    byActual('damagedSize'),
    ['9.81'],
  ]),
  [
    'ten broken cases, which cost less than by the list',
    { actualSize1: 10, damagedSize1: 10 },
    byActual('damagedSize'),
    ['20.00'],
  ],
  ['no cases, where none is missing or broken', { actualSize1: 10 }, byActual('actualSize'), []],
  [
    "eight of ten cases, where the office doesn't say whether it's a credit",
    { actualSize1: 8, unitPrice: undefined, totalPrice: undefined },
    { ...byActual('actualSize'), consolidation: undefined },
    // 8 × 4.02, and 22% of it.
    ['39.24'],
  ],
])('a paper about what changed hands is for %s', (_, item, formulas, billTotals) => {
  expect(makeDocuments(item, {}, { formulas }).map(({ data }) => data.billTotal)).toEqual(billTotals)
})

test('nobody needs a delivery note where all was refused that the office had left of the order', () => {
  const refused = { actualSize1: 0, actualSize2: 0, actualSize3: 0 }
  const lineItems = [8, 0].map((plannedSize1, index) =>
    makeLineItem(100 + index, { sku, ...refused, plannedSize1 }),
  )
  const formulas = { ...byActual('actualSize'), consolidation: 'DEBIT' }
  expect(makeDocuments({}, { lineItems: lineItems as never }, { formulas })).toEqual([])
})

test.each([
  ['a delivery note is another one', 'DEBIT', {}, 2],
  ['a delivery note is another one where a case is missing', 'DEBIT', { actualSize1: 9 }, 2],
  ['a credit for what came broken stays', 'CREDIT', { damagedSize1: 1 }, 1],
])('with more of a gift, though it comes to as much, %s', (_, consolidation, item, size) => {
  const formulas = { lineItemTaxFormula: 'lineItem.totalPrice', consolidation }
  const contents = [1, 2].flatMap(actualSize1 => {
    const gift = makeLineItem(101, { sku, plannedSize1: 1, actualSize1, totalPrice: 0, unitPrice: 0 })
    const lineItems = [makeLineItem(100, { sku, actualSize1: 10, ...item }), gift]
    return makeDocuments({}, { lineItems: lineItems as never }, { formulas }).map(({ data }) =>
      getContent(data),
    )
  })
  expect(contents).toHaveLength(2)
  expect(new Set(contents).size).toBe(size)
})

test.each([
  ['es', 'es'],
  ['fr', 'en'],
])('a driver who reads %s sees it in %s', (locale, language) => {
  expect(makeDocuments({ actualSize1: 8 }, {}, { locale })).toMatchObject([{ template: language }])
})

describe('where the phone cannot read a formula of the office, the order itself tells', () => {
  const orderTaxFormula = 'round(result.subTotalOrder * skuPrice.tax) / 100'
  const lineItemTaxFormula = 'round(skusPrices[sku.key].price * unid)'
  const refused = { actualSize1: 0, unitPrice: 4.9, totalPrice: 49 }
  test.each<[string, object, Partial<LineItemRecord>, Partial<OrderRecord>, object]>([
    [
      'the tax of what is missing',
      { orderTaxFormula },
      { ...refused, actualSize1: 8 },
      {},
      // 2 × 4.02, and 2 × 4.90.
      { subTotalOrder: '8.04', iva: '1.76', billTotal: '9.80' },
    ],
    [
      'the tax of a sale in several units',
      { orderTaxFormula, lineItemTaxFormula: '1000' },
      { plannedSize1: 2, plannedSize3: 6, unitPrice: 400, totalPrice: 1220 },
      { newOrder: true },
      { subTotalOrder: '1000.00', iva: '220.00', billTotal: '1220.00' },
    ],
    [
      'the price of what is left of a sale',
      { orderTaxFormula, lineItemTaxFormula },
      { plannedSize1: 2, actualSize1: 1, totalPrice: 800 },
      { newOrder: true },
      { subTotalOrder: '400.00', billTotal: '400.00' },
    ],
    [
      'the price of what was delivered, for a delivery note',
      { consolidation: 'DEBIT', lineItemTaxFormula, orderTaxFormula: undefined },
      { ...refused, actualSize1: 8 },
      {},
      { billTotal: '39.20' },
    ],
    [
      'the price of what was refused',
      { lineItemTaxFormula, orderTaxFormula },
      refused,
      {},
      { subTotalOrder: '49.00', iva: '0.00', billTotal: '49.00' },
    ],
  ])('%s', (_, formulas, item, order, totals) => {
    // What is refused costs nothing any more.
    const refuse = setNewTotalPriceToOrderAndLineItems(10, 0, [{ lineItemId: 100, newLineItemTotalPrice: 0 }])
    const edits = item.actualSize1 === 0 ? [refuse] : []
    expect(makeDocuments(item, order, { formulas }, ...edits).map(({ data }) => data)).toMatchObject([totals])
  })
})

test.each([
  ['formulas compute a hair less', 400 / 1.22, ((400 / 1.22) * 22) / 100, 22, '400.00'],
  ['there are no cents', 2134, 405, 19, '2539.00'],
  ["it isn't whole", 200, 21, 10, '221.00'],
])('names the tax by its percentage, also where %s', (_, subTotal, tax, ivaPercentage, billTotal) => {
  expect(getTotals(subTotal, tax)).toMatchObject({ ivaPercentage, billTotal })
})
