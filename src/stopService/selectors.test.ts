import { expect, test } from 'vitest'
import { stateWith } from '../app/testState'
import { FETCH_BILLING_APPLIED_RULE, selectStop } from '../route/actions'
import { act, load, makeOrder, makeRoute, makeStop, reduceAll } from '../route/testRecords'
import type { OrderRecord } from '../server/records'
import {
  getIdsOfOrdersTypeDebit,
  getOrdersGroupedByConsolidationType,
  getSelectedStopOrdersUnmerged,
  getSelectedStopTransports,
} from './selectors'

/** The office tells the kinds of orders apart by the number of the order. */
const billingAppliedRules = [
  { id: 1, billingAppliedRuleType: 'ORDER', filter: "order.number === 'return'", consolidation: 'CREDIT' },
  {
    id: 2,
    billingAppliedRuleType: 'ORDER',
    filter: "order.number === 'gift'",
    consolidation: 'NOT_APPLICABLE',
  },
]
const [A, B] = [
  { id: 21, key: 'A' },
  { id: 22, key: 'B' },
]
const atMarket = (id: number, transport: typeof A, orders: readonly OrderRecord[]) =>
  makeStop(id, { location: { id: 900, key: 'M' }, transport, orders })

test('a row of two trucks has the orders of both, by what they do to the bill', () => {
  const stops = [
    atMarket(1, A, [makeOrder(10), makeOrder(11, { number: 'return' })]),
    atMarket(2, B, [makeOrder(20, { number: 'gift' }), makeOrder(21)]),
  ]
  const route = reduceAll(
    undefined,
    load(makeRoute(stops)),
    act(FETCH_BILLING_APPLIED_RULE.SUCCEEDED, { args: {}, data: billingAppliedRules }),
    selectStop({ id: 1, key: 'S1' }),
  )
  const state = stateWith({ route })
  const idsOf = (records: readonly { readonly id: number }[]) => records.map(({ id }) => id)

  const groups = getOrdersGroupedByConsolidationType(state)
  expect(Object.entries(groups).map(([type, orders]) => [type, idsOf(orders)])).toEqual([
    ['DEBIT', [10, 21]],
    ['CREDIT', [11]],
    ['NOT_APPLICABLE', [20]],
  ])
  expect(getIdsOfOrdersTypeDebit(state)).toEqual([10, 21])
  expect(idsOf(getSelectedStopOrdersUnmerged(state))).toEqual([10, 11])
  expect(idsOf(getSelectedStopTransports(state))).toEqual([A.id])
})
