import { expect, test } from 'vitest'
import { stateWith } from '../../app/testState'
import { ADD_ORDER_INVOICES, FETCH_BILLING_APPLIED_RULE } from '../../route/actions'
import type { OrderPaymentsChange } from '../../route/paymentMethod/reducer'
import { act, load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll } from '../../route/testRecords'
import type { OrderPaymentRecord, OrderRecord } from '../../server/records'
import { generateDocumentReportSelector } from './documentReport'
import { sumUpBankChecks } from './reportedChecks'

const check = (documentKey: string, amount: number, dueDate: string): OrderPaymentRecord => ({
  documentKey,
  amount,
  dueDate,
  bank: { id: 1, key: 'BROU' },
  paymentMethod: { id: 5, askPaymentDocument: '2' },
})
const paid = (stopId: number, ...orderPayments: OrderPaymentRecord[]) =>
  ({ stopId, orderPayments }) as OrderPaymentsChange

test('bank checks stand in the order of their numbers, each once, and only those of today are cash', () => {
  const today = new Date(2026, 4, 10, 18).getTime()
  const places = [1, 2].map(id => [id, { id, location: { id, key: `C${id}`, description: 'Ann' } }] as const)
  const { reportedChecks, ...totals } = sumUpBankChecks(
    {
      10: paid(1, check('900', 10.1, '2026-05-10'), check('ABC', 5, '2026-05-11')),
      11: paid(1, check('900', 20.2, '2026-05-10'), { amount: 99, paymentMethod: { id: 4 } }),
      20: paid(2, check('70', 7, '2026-05-12'), check('ABC', 1, '2026-05-10')),
    },
    new Map(places),
    today,
  )
  expect(totals).toEqual({ totalChecksDay: '31.30', totalChecksDif: '12.00' })
  expect(
    reportedChecks.map(row => [
      row.documentKey,
      row.locationKey,
      row.dueDate,
      row.orderPaymentsAmount,
      row.orderPaymentsDif,
    ]),
  ).toEqual([
    ['70', 'C2', '05/12/26', '', '7.00'],
    ['900', 'C1', '05/10/26', '30.30', ''],
    // Two customers may have checks of the same number.
    ['ABC', 'C1', '05/11/26', '', '5.00'],
    ['ABC', 'C2', '05/10/26', '1.00', ''],
  ])
})

test('bills stand in the order of the visits, and what was refused comes last', () => {
  const invoice = (id: number, orderInvoiceSource: string, totalValue?: number) => ({
    id,
    generatedFormId: `A${id}`,
    orderInvoiceSource,
    totalValue,
  })
  const order = (id: number, actualSize1: number, fields: Partial<OrderRecord> = {}) => {
    const sizes = { actualSize1, actualSize2: 0, actualSize3: 0 }
    return makeOrder(id, { ...sizes, lineItems: [makeLineItem(id * 10, sizes)], ...fields })
  }
  const visit = (id: number, ...orders: OrderRecord[]) =>
    makeStop(id, { plannedSequenceNum: 10 - id, orders, actualDeparture: '2024-05-10T08:00:00.000Z' })
  const rules = [
    {
      id: 1,
      billingAppliedRuleType: 'DOCUMENT',
      filter: "word === 'documentReport'",
      template: { value: 'T' },
    },
    {
      id: 2,
      billingAppliedRuleType: 'DOCUMENT',
      filter: 'items.some(isPartialDelivery) || items.some(isCancelled)',
      consolidation: 'CREDIT',
    },
  ]
  const printed = { orderId: 20, orderKey: 'O20', generatedFormId: 'A9', totalValue: 4.5 }
  const route = reduceAll(
    undefined,
    act(FETCH_BILLING_APPLIED_RULE.SUCCEEDED, { args: {}, data: rules }),
    load(
      makeRoute([
        visit(
          1,
          order(10, 0, { orderInvoices: [invoice(1, 'ERP', 20)] }),
          order(11, 6, {
            orderInvoices: [invoice(5, 'SYSTEM', 4), invoice(3, 'SYSTEM', 8), invoice(2, 'ERP', 20)],
          }),
          order(12, 10),
        ),
        // It was printed before, with another total.
        visit(2, order(20, 10, { orderInvoices: [invoice(8, 'SYSTEM', 6)] })),
        visit(3, order(30, 10, { orderInvoices: [invoice(4, 'ERP')] })),
      ]),
    ),
    // Without a network the server doesn't know it yet.
    act(ADD_ORDER_INVOICES.QUEUED, { args: { ...printed, orderWithKeyEnabled: true } }),
  )
  const { template, data } = generateDocumentReportSelector()(stateWith({ route }))
  expect(template).toBe('T')
  expect(
    data.reportedBills.map(bill => [bill.locationKey, bill.documentNumber, bill.totalValue, bill.recValue]),
  ).toEqual([
    ['C3', 'A4', '20.00', ''],
    ['C2', 'A9', '4.50', ''],
    ['C1', 'A3', '-8.00', '12.00'],
    ['C1', 'A1', '', '-20.00'],
  ])
})

test('a bill for bags counts also where the order has no slot for them, and all else was refused', () => {
  const unit = (id: number, key: string) => ({ id, key })
  const units = {
    size1AliasConfig: unit(1, 'PAL'),
    size2AliasConfig: unit(2, 'PK'),
    size3AliasConfig: unit(3, 'PC'),
  }
  const refused = {
    plannedSize1: 1,
    plannedSize2: 2,
    plannedSize3: 50,
    actualSize1: 0,
    actualSize2: 0,
    actualSize3: 0,
  }
  const bags = { plannedSize1: 0, plannedSize2: 12, actualSize2: 12, size2AliasConfig: unit(4, 'BAG') }
  const order = makeOrder(10, {
    ...units,
    orderInvoices: [{ id: 1, generatedFormId: 'A1', orderInvoiceSource: 'SYSTEM', totalValue: 68.4 }],
    lineItems: [
      makeLineItem(100, { ...units, ...refused }),
      makeLineItem(101, { ...bags, size1AliasConfig: undefined, totalPrice: 68.4 }),
    ],
  })
  const stop = makeStop(1, { ...units, orders: [order], actualDeparture: '2024-05-10T08:00:00.000Z' })
  const { data } = generateDocumentReportSelector()(
    stateWith({ route: reduceAll(undefined, load(makeRoute([stop]))) }),
  )
  expect(data.reportedBills).toMatchObject([{ isCancelled: false, totalValue: '68.40', recValue: '68.40' }])
})
