import { expect, test } from 'vitest'
import { stateWith } from '../../../app/testState'
import type { OrderRecord } from '../../../server/records'
import type { Action } from '../../../store/action'
import {
  ADD_ORDER,
  CANCEL_STOP,
  removeNewTotalPriceToOrderAndLineItems,
  setNewTotalPriceToOrderAndLineItems,
} from '../../actions'
import { getActiveNewLineItemsTotalPrice, getActiveOrders } from '../../selectors'
import { act, load, makeLineItem, makeOrder, makeRoute, makeStop, reduceAll, reload } from '../../testRecords'

const [first, second, added] = [makeLineItem(100), makeLineItem(101), makeLineItem(102, { totalPrice: 50 })]
const routeWith = (...lineItems: NonNullable<OrderRecord['lineItems']>) =>
  makeRoute([makeStop(1, { orders: [makeOrder(10, { lineItems })] })])
const edit = (lineItemId: number, orderTotal: number) =>
  setNewTotalPriceToOrderAndLineItems(10, orderTotal, [{ lineItemId, newLineItemTotalPrice: 2.1 }])
const edits = [edit(100, 22.1), edit(101, 4.2)]

test.each<[string, readonly Action[], number, detailLevel?: string]>([
  ['two edits', edits, 4.2],
  [
    'one of them taken back',
    [...edits, removeNewTotalPriceToOrderAndLineItems(10, [{ lineItemId: 100 }])],
    22.1,
  ],
  [
    'goods that the office adds after an edit',
    [edit(100, 22.1), reload(routeWith(first, second, added))],
    72.1,
  ],
  [
    'goods that it adds to an order that was counted as a whole',
    [setNewTotalPriceToOrderAndLineItems(10, 30, []), reload(routeWith(first, second, added))],
    90,
    'ORDER',
  ],
  [
    'a reload that brings nothing new',
    [setNewTotalPriceToOrderAndLineItems(10, 30, []), reload(routeWith(first, second))],
    30,
    'ORDER',
  ],
])('an order costs what its lines cost: %s', (_, actions, total, detailLevel = 'LINE_ITEM') => {
  const route = reduceAll(undefined, load(routeWith(first, second)), ...actions)
  const { configuration } = stateWith({})
  const state = stateWith({ route, configuration: { ...configuration, userConfiguration: { detailLevel } } })
  expect(getActiveOrders(state).map(({ totalPrice }) => totalPrice)).toEqual([total])
})

test('the orders belong to the visit that is still to come, wherever the server lists it', () => {
  const orders = [makeOrder(10)]
  const again = makeStop(2, { orders })
  const before = makeStop(1, { orders, redelivered: true, redeliveryStop: { id: 5 } })
  for (const stops of [
    [before, again],
    [again, before],
  ]) {
    const route = reduceAll(undefined, load(makeRoute(stops)))
    expect(getActiveOrders(stateWith({ route }))).toMatchObject([{ stopId: 2, totalPrice: 20 }])
  }
})

test('what was sold at a stop that is canceled then is not charged', () => {
  const [args, cancel] = [
    { routeId: 1, stopId: 1, stopKey: 'S1', orderWithKeyEnabled: true },
    { routeId: 1, stopsKeys: [{ key: 'S1' }], cancelId: 3, actualCancelTime: '2024-05-10T08:10:00.000Z' },
  ]
  const lineItems = [{ key: 'a', sku: { id: 7 }, plannedSize1: 4, totalPrice: 10 }]
  const order = { key: 'new', number: 'new', newOrder: true, plannedSize1: 4, lineItems }
  const sold = reduceAll(
    undefined,
    load(makeRoute([makeStop(1)])),
    act(ADD_ORDER.QUEUED, { args: { ...args, order } }),
  )
  const canceled = reduceAll(sold, act(CANCEL_STOP.QUEUED, { args: cancel }))
  expect(
    [sold, canceled].map(route => {
      const state = stateWith({ route })
      return [
        ...getActiveOrders(state).map(({ totalPrice }) => totalPrice),
        getActiveNewLineItemsTotalPrice(state),
      ]
    }),
  ).toEqual([
    [20, 10, 10],
    [0, 0, 0],
  ])
})
