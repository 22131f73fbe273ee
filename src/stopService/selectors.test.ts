import { expect, test } from 'vitest'
import { stateWith } from '../app/testState'
import { FETCH_BILLING_APPLIED_RULE, selectStop } from '../route/actions'
import { getSelectedStopDebitOrders, getSelectedStopOrders } from '../route/selectors'
import { act, load, makeOrder, makeRoute, makeStop, reduceAll } from '../route/testRecords'
import type { OrderRecord } from '../server/records'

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
  const kindsOf = (orders: readonly { readonly id: number; readonly consolidationType?: string }[]) =>
    orders.map(({ id, consolidationType }) => [id, consolidationType])
  expect(kindsOf(getSelectedStopOrders(state))).toEqual([
    [10, undefined],
    [11, 'CREDIT'],
    [20, 'NOT_APPLICABLE'],
    [21, undefined],
  ])
  expect(getSelectedStopDebitOrders(state).map(({ id }) => id)).toEqual([10, 21])
})
