import { describe, expect, it } from 'vitest'
import type { Stop } from '../simulator/records'
import { confirmOrder } from '../src/orders/confirmOrder'
import {
  addMethod,
  changeAmount,
  changeMethod,
  registerPayments,
  savePayment,
} from '../src/payments/changePayments'
import { correctPayments, dropEdit } from '../src/payments/FixAmountsPopup'
import { openCredit, submitPayment, takeBackPayment } from '../src/payments/payCredit'
import {
  changeReturnedValue,
  completeRouteIfPossible,
  DELETE_ORDER,
  deliveryDetailActions,
  selectStop,
  setCurrentPaymentMethodId,
  syncRoute,
} from '../src/route/actions'
import type { ItemCheckingRow } from '../src/route/itemChecking/rows'
import {
  getActivePaymentMethods,
  getAmountRemaining,
  getAmountRemainingOfSelectedStop,
  getAmountToPayOfSelectedStop,
  getLastSyncDate,
  getOrderPayments,
  getPayablePart,
  getPendingPaymentsTotalPaidAmount,
  getPendingStops,
  getRawLineItems,
  getRegisteredPaymentsByStop,
  getRelatedPaymentMethods,
  getSelectedStopOrders,
  getSelectedStopPendingPayments,
  getSelectedStopTotalPaidAmountPendingPayment,
  getTotalAmount,
  isSelectedStopDone,
  type PendingCredit,
  shouldShowStopSummaryCarousel,
} from '../src/route/selectors'
import type { OrderPaymentRecord } from '../src/server/records'
import { getPendingActions, openNextPendingAction } from '../src/stopService/beforeLeaving/pendingActions'
import { openPayments } from '../src/stopService/items/registeredPayments'
import type { Sendable } from '../src/store/sendable'
import { changPartialPaymentData, popNavigation } from '../src/ui/actions'
import { getNotification } from '../src/ui/notification/selectors'
import { fixAmountsPopup } from '../src/ui/selectors'
import { selectTransport } from '../src/workflow/pages/choose/TransportSelectionPage'
import {
  app,
  changePhone,
  clock,
  device,
  logIn,
  route,
  simulator,
  startApp,
  startEachTestAnew,
  until,
} from './driverApp'
import {
  arriveAndLook,
  deleteSale,
  deliver,
  drive,
  edit,
  groupOf,
  isSent,
  leave,
  linesOf,
  logInToRoute,
  openNewOrder,
  reasonId,
  received,
  rowOf,
  typeWater,
} from './visit'

startEachTestAnew()

const idOf = (key: string) => simulator.data.paymentMethods.find(method => method.key === key)?.id ?? 0
/** On the page where they're typed. */
const payments = () =>
  app.read(getOrderPayments).map(({ paymentMethod, amount }) => [paymentMethod?.description, amount])
const toPay = () => app.read(getAmountToPayOfSelectedStop)
async function sell(cases: number, method?: string) {
  const orders = app.read(getSelectedStopOrders).length
  await openNewOrder()
  if (method) app.send(setCurrentPaymentMethodId(idOf(method)))
  typeWater(cases)
  app.send(confirmOrder)
  await until(() => app.read(getSelectedStopOrders).length > orders && isSent())
}
/** What else the payment can be made with; without one, what can be added. */
const offered = (payment: OrderPaymentRecord = {}) =>
  app
    .read(getRelatedPaymentMethods)(payment)
    .map(({ label }) => label)
/** Until the office's rules are there, what comes back isn't a credit. */
const hasRules = () => app.read(getSelectedStopOrders).some(order => order.consolidationType === 'CREDIT')

// What they cost: beer and cola, kegs and ice, less the empties.
const BEER = 15_006
const KEGS = 11_346
const EMPTIES = 2100

it.each([
  ['who registers them anew', registerPayments],
  ['who goes back', popNavigation()],
])('the office gets the payments that follow another quantity: %s', async (_, close) => {
  const [stop] = await drive('Duende')
  const [, , keg] = linesOf(stop)
  await arriveAndLook()
  await until(hasRules)
  app.send(openPayments())
  expect(payments()).toEqual([['Card', BEER + KEGS - EMPTIES]])
  const [card] = app.read(getOrderPayments)
  app.send(changeAmount(card ?? {}, 9000), addMethod(idOf('CASH')), registerPayments)
  expect(app.page()).toBe('StopArrivalItemDetailsPage')

  const price = keg?.unitPrice ?? 0
  edit(keg, { quantity2: 1 })
  expect(app.read(fixAmountsPopup.isVisible)).toBe(true)
  expect(toPay()).toBe(BEER + KEGS - EMPTIES)
  app.send(correctPayments)
  const total = BEER + KEGS - EMPTIES - price
  const split = [
    ['Card', 9000],
    ['Cash', total - 9000],
  ]
  expect(payments()).toEqual(split)
  app.send(close)
  expect([price > 0, toPay()]).toEqual([true, total])

  deliver()
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  expect(
    stop.orders.map(({ orderPayments }) =>
      orderPayments.map(({ sequence, amount, paymentMethod }) => [sequence, paymentMethod?.key, amount]),
    ),
  ).toEqual([
    [
      [1, 'CARD', 9000],
      [2, 'CASH', BEER - 9000],
    ],
    [[1, 'CASH', total - BEER]],
    [],
  ])
  expect(
    app.read(getActivePaymentMethods).map(({ description, totalPrice }) => [description, totalPrice]),
  ).toEqual(split)

  app.send(changeReturnedValue(app.read(getTotalAmount)), completeRouteIfPossible())
  await until(() => received('completeRoute').length > 0)
  expect(received('completeRoute')[0]?.body).toMatchObject({ amountReceived: total })
})

it('goods that are refused are taken off the last payment, and off the one before where that is too little', async () => {
  const [stop] = await drive('Rodó')
  await arriveAndLook()
  await until(() => app.read(getSelectedStopOrders).some(order => order.consolidationType))
  // 18,178, planned in cash.
  app.send(openPayments())
  app.send(changeMethod(app.read(getOrderPayments)[0] ?? {}, idOf('CARD')))
  app.send(
    changeAmount(app.read(getOrderPayments)[0] ?? {}, 18_000),
    addMethod(idOf('CASH')),
    registerPayments,
  )
  app.send(deliveryDetailActions.removeItem(rowOf(linesOf(stop)[3])), correctPayments)
  expect(payments()).toEqual([['Card', 18_178 - 2684]])
})

it('cash that is at its limit stays, and the check takes the difference', async () => {
  const [stop] = await drive('Ancla')
  await arriveAndLook()
  await until(hasRules)
  const total = toPay()
  app.send(openPayments(), changeAmount(app.read(getOrderPayments)[0] ?? {}, total - 5000))
  app.send(addMethod(idOf('CASH')), registerPayments)
  // The empties stay with the customer.
  app.send(deliveryDetailActions.removeItem(groupOf(stop.orders[2]?.id)), correctPayments)
  expect(payments()).toEqual([
    ['Bank check', total + 3600 - 5000],
    ['Cash', 5000],
  ])
})

it('where orders have methods of their own, a change concerns the one of its order', async () => {
  const visit = route().stops.find(({ location }) => location?.description.includes('Duende'))
  const account = simulator.data.paymentMethods.find(({ key }) => key === 'ACCOUNT')
  Object.assign(visit?.orders[0] ?? {}, { paymentMethod: account })
  const [stop] = await drive('Duende')
  const [beer] = linesOf(stop)
  await arriveAndLook()
  await until(hasRules)
  app.send(openPayments(), registerPayments)
  edit(beer, { quantity1: 7 })
  app.send(correctPayments)
  expect(payments()).toEqual([
    ['On account', BEER - (beer?.unitPrice ?? 0)],
    ['Card', KEGS - EMPTIES],
  ])
})

type Refusal = (stop: Stop) => ItemCheckingRow
const refuseBeer: Refusal = ({ orders }) => rowOf(orders[0]?.lineItems[0])
const refuseOrder =
  (index: number): Refusal =>
  ({ orders }) =>
    groupOf(orders[index]?.id)
it.each<[string, ...Refusal[]]>([
  ['a product', refuseBeer],
  // It was paid by card: what is left of the cash would be enough.
  ['a whole order', refuseOrder(0)],
  // By then the card pays for the other order.
  ['one thing after another', refuseBeer, refuseOrder(1)],
])('after %s is refused, the customer still pays as the driver has registered it', async (_, ...refusals) => {
  const [stop] = await drive('Duende')
  await arriveAndLook()
  await until(hasRules)
  app.send(openPayments(), changeAmount(app.read(getOrderPayments)[0] ?? {}, 1000))
  app.send(addMethod(idOf('CASH')), registerPayments)
  for (const refuse of refusals) {
    app.send(deliveryDetailActions.removeItem(refuse(stop)))
    expect(app.read(fixAmountsPopup.isVisible)).toBe(true)
    app.send(correctPayments)
    expect(payments()).toEqual([
      ['Card', 1000],
      ['Cash', toPay() - 1000],
    ])
    app.send(registerPayments)
  }
})

const refuseCola = (stop: Stop) => app.send(deliveryDetailActions.removeItem(rowOf(linesOf(stop)[0])))
const takeFiveOfSixColas = (stop: Stop) => edit(linesOf(stop)[0], { quantity1: 5 })
// 18,178 are to be paid, 793 of it for a case of cola.
it.each([
  ['what is open', refuseCola, 18_178 - 6 * 793],
  ['more than is open', refuseCola, 18_000],
  ['less than is open', takeFiveOfSixColas, 17_000],
  ['more than is open', takeFiveOfSixColas, 18_000],
])('who can pay only a part, and gives back %s, pays as much of it as is due', async (_, giveBack, paid) => {
  const [stop] = await drive('Rodó')
  await arriveAndLook()
  await until(() => app.read(getSelectedStopOrders).some(order => order.consolidationType))
  app.send(openPayments(), changeAmount(app.read(getOrderPayments)[0] ?? {}, paid), registerPayments)
  giveBack(stop)
  const isAsked = app.read(fixAmountsPopup.isVisible)
  if (isAsked) app.send(correctPayments, registerPayments)
  expect([isAsked, app.read(getRegisteredPaymentsByStop).map(({ amount }) => amount)]).toEqual([
    paid > toPay(),
    [Math.min(paid, toPay())],
  ])
})

it.each([
  ['needs another method for the rest', [], 'driver.selectPaymentMethod'],
  ['has no other method', ['CASH'], 'driver.registerPendingPayment'],
])('who can pay only a part %s, and the driver is told', async (_, accepted, id) => {
  const place = route().stops.find(({ location }) => location?.description.includes('Rodó'))?.location
  const methods = simulator.data.paymentMethods.filter(({ key = '' }) => accepted.includes(key))
  Object.assign(place ?? {}, {
    locationPaymentMethods: methods.map(paymentMethod => ({ id: paymentMethod.id, paymentMethod })),
  })
  await drive('Rodó')
  await arriveAndLook()
  app.send(openPayments(), changeAmount(app.read(getOrderPayments)[0] ?? {}, 18_000), registerPayments)
  app.send(openNextPendingAction)
  expect([app.page(), app.read(getNotification)]).toMatchObject([
    'MultiplePaymentMethodsPage',
    { props: { id } },
  ])
})

it('where only one order is paid, its goods change nothing about how the others will be', async () => {
  const [stop] = await drive('Duende')
  const [beer, cola] = linesOf(stop)
  await arriveAndLook()
  await until(hasRules)
  app.send(openPayments(stop.orders[0]?.id))
  app.send(changeMethod(app.read(getOrderPayments)[0] ?? {}, idOf('CASH')), registerPayments)
  const isOpen = () => app.read(getAmountRemaining) === KEGS - EMPTIES
  edit(beer, { quantity1: 7 })
  app.send(correctPayments)
  const price = BEER - (beer?.unitPrice ?? 0)
  expect([payments(), isOpen()]).toEqual([[['Cash', price]], true])
  app.send(registerPayments, deliveryDetailActions.removeItem(rowOf(cola)), correctPayments)
  expect([payments(), isOpen()]).toEqual([[['Cash', price - (cola?.totalPrice ?? 0)]], true])
})

it('an edit that the driver drops never counts, and payments follow a refusal', async () => {
  const [stop] = await drive('Duende')
  const [beer, , keg] = linesOf(stop)
  await arriveAndLook()
  await until(hasRules)
  const isAsked = () => app.read(fixAmountsPopup.isVisible)
  const registered = () => app.read(getRegisteredPaymentsByStop).map(({ amount }) => amount)
  const all = BEER + KEGS - EMPTIES
  app.send(openPayments(), registerPayments)
  expect(registered()).toEqual([all])

  edit(keg, { quantity2: 1 })
  expect(isAsked()).toBe(true)
  app.send(dropEdit, openPayments(), registerPayments)
  expect([isAsked(), toPay(), registered()]).toEqual([false, all, [all]])

  // Typed, and never registered.
  app.send(openPayments(), changeAmount(app.read(getOrderPayments)[0] ?? {}, 100), popNavigation())
  app.send(deliveryDetailActions.removeItem(rowOf(beer)))
  const price = beer?.totalPrice ?? 0
  expect([isAsked(), toPay()]).toEqual([true, all - price])
  app.send(correctPayments)
  expect([isAsked(), app.page()]).toEqual([false, 'MultiplePaymentMethodsPage'])
  expect([registered(), payments()]).toEqual([[all - price], [['Card', all - price]]])
  app.send(registerPayments)
  expect(app.read(getAmountRemainingOfSelectedStop)).toBe(0)

  // What comes back was taken off the order that is refused now.
  app.send(deliveryDetailActions.removeItem(groupOf(stop.orders[0]?.id)), correctPayments)
  expect([registered(), payments()]).toEqual([[KEGS - EMPTIES], [['Card', KEGS - EMPTIES]]])
  app.send(registerPayments)
  expect(app.read(getAmountRemainingOfSelectedStop)).toBe(0)
})

it('what the office plans while the driver types payments is to be paid too', async () => {
  const [stop] = await drive('Rodó')
  const [cola] = linesOf(stop)
  await arriveAndLook()
  await until(() => app.read(getSelectedStopOrders).some(order => order.consolidationType) && isSent())
  app.send(openPayments(), changeAmount(app.read(getOrderPayments)[0] ?? {}, 10_000))
  Object.assign(cola ?? {}, { plannedSize1: 7, totalPrice: 7 * 793 })
  app.send(syncRoute())
  await until(() => toPay() === 18_178 + 793)
  expect(app.read(getAmountRemaining)).toBe(18_178 + 793 - 10_000)
})

it('an edit of what was sold at the stop waits for its payment, also while the route is loaded again', async () => {
  const [stop] = await drive('Rodó')
  await arriveAndLook()
  await until(() => app.read(getSelectedStopOrders).some(order => order.consolidationType) && isSent())
  // Others sell too: the server gives other ids than the phone.
  simulator.data.nextId('lineItem')
  await sell(3, 'CASH')
  app.send(openPayments(), registerPayments)
  const before = toPay()
  const [water] = Object.values(app.read(getRawLineItems)).filter(({ isNew }) => isNew)
  edit(water, { quantity1: 1 })
  const loaded = app.read(getLastSyncDate)
  app.send(syncRoute())
  await until(() => app.read(getLastSyncDate) !== loaded)
  app.send(correctPayments, registerPayments)
  expect(toPay()).toBe(before - 2 * 400)
  deliver()
  await until(() => linesOf(stop).at(-1)?.actualSize1 === 1)
})

it('where each order has one method, the office gets the check that fits the goods in the end', async () => {
  const WINE = 2318
  const [LAGER, CANS, ANCLA_EMPTIES] = [16_104, 4529.25, 3600]
  simulator.control.configure({ allowMultiplePaymentMethods: false })
  const order = route().stops.find(({ location }) => location?.description.includes('Ancla'))?.orders[1]
  if (order) order.paymentMethod = simulator.data.paymentMethods.find(({ key }) => key === 'CASH')
  const [stop] = await drive('Ancla')
  const [, cans, wine] = linesOf(stop)
  await arriveAndLook()
  await until(hasRules)
  const due = () => Object.keys(app.read(getPendingActions))
  const typeCheck = (documentKey: string) =>
    app.send(savePayment({ ...app.read(getOrderPayments)[0], documentKey, dueDate: '2029-12-31' }))
  const numbers = () => app.read(getOrderPayments).map(({ documentKey }) => documentKey)

  app.send(openPayments())
  expect(payments()).toEqual([
    ['Bank check', LAGER + CANS - ANCLA_EMPTIES],
    ['Cash', 2 * WINE],
  ])
  typeCheck('4711')
  app.send(registerPayments)
  expect(due()).toEqual([])

  await app.services.saved()
  await startApp()
  edit(wine, { quantity1: 1 })
  app.send(correctPayments)
  expect(numbers()).toEqual(['4711', undefined])
  app.send(registerPayments)
  expect([toPay(), due()]).toEqual([LAGER + CANS - ANCLA_EMPTIES + WINE, []])

  app.send(deliveryDetailActions.removeItem(rowOf(cans)))
  expect([app.read(fixAmountsPopup.isVisible), due()]).toEqual([true, ['registerCheck']])
  app.send(correctPayments)
  expect(numbers()).toEqual([undefined, undefined])
  typeCheck('4712')
  app.send(registerPayments)
  deliver()
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  expect(stop.orders.map(({ paymentMethod }) => paymentMethod?.key)).toEqual(['CHECK', 'CASH', 'CHECK'])
  expect(stop.orders.map(({ orderPayments }) => orderPayments)).toMatchObject([
    [{ sequence: 1, amount: LAGER - ANCLA_EMPTIES, documentKey: '4712', dueDate: '2029-12-31' }],
    [{ sequence: 1, amount: WINE, documentKey: '' }],
    [],
  ])

  const totals = () =>
    app.read(getActivePaymentMethods).map(({ description, totalPrice }) => [description, totalPrice])
  const handedBack = [
    ['Bank check', LAGER - ANCLA_EMPTIES],
    ['Cash', WINE],
  ]
  expect(totals()).toEqual(handedBack)
  await changePhone()
  await logIn(app, simulator)
  await until(() => totals().length > 0)
  expect(totals()).toEqual(handedBack)
})

it('after a sale is deleted, the customer still pays as the driver has registered it', async () => {
  await drive('Duende')
  await arriveAndLook()
  await until(hasRules)
  await sell(1, 'CASH')
  app.send(openPayments())
  const [card, cash] = app.read(getOrderPayments)
  app.send(changeAmount(card ?? {}, 1000))
  app.send(changeAmount({ ...cash }, toPay() - 1000), registerPayments)
  expect(app.read(getAmountRemainingOfSelectedStop)).toBe(0)
  await deleteSale()
  expect([app.read(fixAmountsPopup.isVisible), payments()]).toEqual([
    true,
    [
      ['Card', 1000],
      ['Cash', BEER + KEGS - EMPTIES - 1000],
    ],
  ])
})

it('a sale whose deletion is answered late changes nothing at the next customer', async () => {
  await drive('Puerta', 'Brasil')
  await arriveAndLook()
  await until(() => app.read(getSelectedStopOrders).some(order => order.consolidationType))
  await sell(1, 'CARD')
  app.send(openPayments(), registerPayments)
  const { id: orderId = 0, stopId = 0 } = app.read(getSelectedStopOrders).at(-1) ?? {}
  leave()
  await until(() => app.page() === 'StopListPage')
  await arriveAndLook()
  app.send(openPayments(), registerPayments)
  const before = payments()
  app.send({
    type: DELETE_ORDER.SUCCEEDED,
    payload: { args: { orderId, stopId, totalPrice: 400 }, data: undefined },
  })
  expect([app.read(fixAmountsPopup.isVisible), payments()]).toEqual([false, before])
})

describe.each([true, false])('what a check paid for changes (payments can be split: %s)', canSplit => {
  const [COLA_AND_GRAPEFRUIT, CANS, WATER] = [7442, 8052, 2684]
  const refuse = (row: ItemCheckingRow) => app.send(deliveryDetailActions.removeItem(row))

  it.each<[string, number, (stop: Stop) => unknown]>([
    ['an order is refused', COLA_AND_GRAPEFRUIT + 400, ({ orders }) => refuse(groupOf(orders[1]?.id))],
    ['a product is refused', COLA_AND_GRAPEFRUIT + CANS + 400, stop => refuse(rowOf(linesOf(stop)[3]))],
    ['a sale is deleted', COLA_AND_GRAPEFRUIT + CANS + WATER, deleteSale],
    [
      'the office takes an order away',
      COLA_AND_GRAPEFRUIT + 400,
      async stop => {
        stop.orders.splice(1, 1)
        simulator.control.notify('STOP', 'UPDATE_STOP', stop.id)
        await until(() => app.read(fixAmountsPopup.isVisible))
      },
    ],
  ])('%s: the customer still pays by check, but by another one', async (_, left, change) => {
    simulator.control.configure({ allowMultiplePaymentMethods: canSplit })
    // Planned in cash.
    const [stop] = await drive('Rodó')
    await arriveAndLook()
    await until(() => app.read(getSelectedStopOrders).some(order => order.consolidationType) && isSent())
    await sell(1, 'CASH')
    app.send(openPayments())
    const [all] = app.read(getOrderPayments)
    const paymentMethod = simulator.data.paymentMethods.find(({ key }) => key === 'CHECK')
    app.send(savePayment({ ...all, paymentMethod, documentKey: '4711' }), registerPayments)
    expect(app.read(getPendingActions)).toEqual({})

    await change(stop)
    expect([app.read(fixAmountsPopup.isVisible), app.read(getPendingActions)]).toEqual([
      true,
      { registerCheck: false },
    ])
    app.send(correctPayments)
    expect([payments(), app.read(getOrderPayments)[0]?.documentKey]).toEqual([
      [['Bank check', left]],
      undefined,
    ])
  })
})

it('who has paid only a part is asked for another check, too, once its order costs less', async () => {
  const visit = route().stops.find(({ location }) => location?.description.includes('Rodó'))
  for (const [index, key] of ['ACCOUNT', 'CHECK'].entries()) {
    Object.assign(visit?.orders[index] ?? {}, {
      paymentMethod: simulator.data.paymentMethods.find(method => method.key === key),
    })
  }
  const [stop] = await drive('Rodó')
  await arriveAndLook()
  await until(() => app.read(getSelectedStopOrders).some(order => order.consolidationType))
  app.send(openPayments())
  const [account, check] = app.read(getOrderPayments)
  app.send(
    changeAmount(account ?? {}, 1000),
    savePayment({ ...check, documentKey: '4711' }),
    registerPayments,
  )
  edit(linesOf(stop)[3], { quantity1: 1 })
  app.send(openPayments())
  const cheaper = toPay() - 7442
  expect([
    cheaper < 10_736,
    payments(),
    app.read(getOrderPayments).map(({ documentKey }) => documentKey),
  ]).toEqual([
    true,
    [
      ['On account', 7442],
      ['Bank check', cheaper],
    ],
    [undefined, undefined],
  ])
})

it.each([
  ['planned', false],
  ['sold on the road', true],
])('an order that was %s keeps its own check when goods of another one are refused', async (_, newOrder) => {
  const visit = route().stops.find(({ location }) => location?.description.includes('Rodó'))
  Object.assign(visit?.orders[1] ?? {}, { newOrder })
  const [stop] = await drive('Rodó')
  await arriveAndLook()
  await until(() => app.read(getSelectedStopOrders).some(order => order.consolidationType))
  const paymentMethod = simulator.data.paymentMethods.find(({ key }) => key === 'CHECK')
  const typeCheck = (documentKey: string) => {
    const payment = app.read(getOrderPayments).find(each => !each.documentKey)
    app.send(savePayment({ ...payment, paymentMethod, documentKey }), registerPayments)
  }
  for (const [index, { id }] of stop.orders.entries()) {
    app.send(openPayments(id))
    typeCheck(`471${index}`)
  }
  app.send(deliveryDetailActions.removeItem(rowOf(linesOf(stop)[3])), correctPayments)
  typeCheck('4712')
  // Who only looks changes nothing.
  app.send(openPayments(), registerPayments)
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  const sent = stop.orders.map(({ orderPayments }) =>
    orderPayments.map(({ amount, documentKey }) => [amount, documentKey]),
  )
  expect(sent).toEqual([[[7442, '4710']], [[10_736 - 2684, '4712']]])
})

it('a check stays the same when the office takes away a gift', async () => {
  simulator.control.configure({ allowMultiplePaymentMethods: false })
  const visit = route().stops.find(({ location }) => location?.description.includes('Rodó'))
  const paymentMethod = simulator.data.paymentMethods.find(({ key }) => key === 'CHECK')
  for (const line of visit?.orders[0]?.lineItems ?? []) line.totalPrice = 0
  Object.assign(visit?.orders[1] ?? {}, { paymentMethod })
  const [stop] = await drive('Rodó')
  await arriveAndLook()
  await until(() => app.read(getSelectedStopOrders).some(order => order.consolidationType) && isSent())
  app.send(openPayments())
  const [all] = app.read(getOrderPayments)
  app.send(savePayment({ ...all, paymentMethod, documentKey: '4711' }), registerPayments)
  stop.orders.shift()
  simulator.control.notify('STOP', 'UPDATE_STOP', stop.id)
  await until(() => app.read(getSelectedStopOrders).length === 1 && isSent())
  expect(app.read(getRegisteredPaymentsByStop)).toMatchObject([{ amount: 10_736, documentKey: '4711' }])
})

describe('a method is offered only if the orders can be paid with it', () => {
  // A case of water costs 400. El Ancla pays by check, or up to 5,000 in cash.
  const WINE = 4636
  const ANCLA = 21_669.25

  it('and takes all of a payment where each order has one', async () => {
    simulator.control.configure({ allowMultiplePaymentMethods: false })
    const [stop] = await drive('Ancla')
    await arriveAndLook()
    await until(hasRules)
    app.send(openPayments())
    expect([payments(), offered(app.read(getOrderPayments)[0])]).toEqual([[['Bank check', ANCLA]], []])

    app.send(openPayments(stop.orders[1]?.id))
    const [wine] = app.read(getOrderPayments)
    expect(offered(wine)).toEqual(['Cash'])
    app.send(changeMethod(wine ?? {}, idOf('CASH')), registerPayments)
    // Without a method it's paid in cash.
    await sell(2)
    app.send(openPayments())
    expect(payments()).toEqual([
      ['Bank check', ANCLA - WINE],
      // More than its limit, but all that is asked.
      ['Cash', WINE + 800],
    ])
    const [, cash] = app.read(getOrderPayments)
    expect([app.read(getPayablePart)(cash ?? {}, idOf('CASH')), offered(cash)]).toEqual([
      5000,
      ['Bank check'],
    ])
    app.send(changeMethod(cash ?? {}, idOf('CHECK')))
    expect(payments()).toEqual([['Bank check', ANCLA + 800]])
    app.send(savePayment({ ...app.read(getOrderPayments)[0], documentKey: '4711' }), registerPayments)
    expect([app.read(getPendingActions), app.read(getTotalAmount)]).toEqual([{}, ANCLA + 800])
  })

  it('and no check is asked of who pays otherwise in the end', async () => {
    await drive('Duende', 'La Puerta')
    await arriveAndLook()
    await until(hasRules)
    app.send(openPayments(), registerPayments)
    await sell(1, 'CHECK')
    const total = BEER + KEGS - EMPTIES + 400
    app.send(openPayments(), changeAmount(app.read(getOrderPayments)[0] ?? {}, total), registerPayments)
    expect([payments(), app.read(getPendingActions)]).toEqual([[['Card', total]], {}])
    leave()
    await until(() => app.page() === 'StopListPage' && isSent())

    await arriveAndLook()
    const before = toPay()
    app.send(openPayments(), registerPayments)
    await sell(2, 'ACCOUNT')
    app.send(openPayments())
    expect([payments(), offered()]).toEqual([[['Cash', before]], ['On account']])
    // What is on account can't be paid in cash.
    app.send(changeAmount(app.read(getOrderPayments)[0] ?? {}, before + 800))
    expect(payments()).toEqual([['Cash', before]])
    app.send(addMethod(idOf('ACCOUNT')), registerPayments)
    expect([app.read(getPendingActions), app.read(getAmountRemainingOfSelectedStop)]).toEqual([{}, 0])
  })
})

it('what is sold on the road counts once, also when it is paid with a method and paid anew', async () => {
  await drive('Ancla')
  await arriveAndLook()
  await until(hasRules)
  const planned = toPay()
  await sell(2)
  app.send(openPayments(), addMethod(idOf('CASH')), registerPayments)
  const totals = () => [toPay(), app.read(getTotalAmount)]
  expect(totals()).toEqual([planned + 800, planned + 800])
  app.send(openPayments(), registerPayments)
  expect(totals()).toEqual([planned + 800, planned + 800])
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  await changePhone()
  await logIn(app, simulator)
  await until(() => app.read(getTotalAmount) === planned + 800)
})

it.each([
  ['one method', 'ACCOUNT'],
  ['two methods', 'CARD'],
])('what was sold is not paid with %s that only the other orders may have', async (_, key) => {
  const methodOf = (wanted: string) => simulator.data.paymentMethods.find(method => method.key === wanted)
  const ancla = route().stops.find(({ location }) => location?.description.includes('Ancla'))
  for (const order of ancla?.orders ?? []) order.paymentMethod = methodOf('ACCOUNT')
  Object.assign(ancla?.orders[1] ?? {}, { paymentMethod: methodOf(key) })
  await drive('Ancla')
  await arriveAndLook()
  await until(hasRules)
  const planned = toPay()
  await sell(1)
  app.send(openPayments())
  const [onAccount = {}] = app.read(getOrderPayments)
  app.send(changeAmount(onAccount, (onAccount.amount ?? 0) + app.read(getAmountRemaining)))
  app.send(addMethod(idOf('CASH')), registerPayments)
  expect(app.read(getRegisteredPaymentsByStop).at(-1)?.amount).toBe(400)
  expect([toPay(), app.read(getTotalAmount)]).toEqual([planned + 400, planned + 400])
})

it('what comes back is taken off once, where the customer has goods in two loads', async () => {
  const [, second] = route().stops.filter(({ location }) => location?.description.includes('Trébol'))
  const [sale] = second?.orders ?? []
  const [lager] = sale?.lineItems ?? []
  if (!sale || !lager) throw new Error('No second load')
  // Two cases, and empties for 3,600: no payment is left for them.
  sale.lineItems = [Object.assign(lager, { plannedSize1: 2, totalPrice: 2684 })]
  await drive('Trébol')
  await arriveAndLook()
  await until(hasRules)
  const total = 99_796 + 41_175 + 2684 - 3600
  app.send(openPayments(), registerPayments)
  expect(payments()).toEqual([['On account', total]])
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  expect(app.read(getTotalAmount)).toBe(total)
  await changePhone()
  await logIn(app, simulator)
  await until(() => app.read(getTotalAmount) === total)
})

it('the money of the first load belongs to the day, also on a phone where only the next one is chosen', async () => {
  const [, next] = await drive('Duende', 'Brasil')
  await arriveAndLook()
  await until(hasRules)
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  await changePhone()
  await logIn(app, simulator)
  await until(() => app.page() === 'TransportSelectionPage')
  app.send(next.transport ? selectTransport(next.transport, true) : [])
  await until(() => app.read(getTotalAmount) === BEER + KEGS - EMPTIES)
})

it('a customer who gets back more than the goods cost writes no check, and the driver sees the sum', async () => {
  simulator.control.configure({ customersCanRateDelivery: false })
  const [stop] = await drive('Ancla')
  await arriveAndLook()
  await until(hasRules)
  const [lager, cans, wine] = linesOf(stop)
  expect(app.read(getPendingActions)).toHaveProperty('registerCheck', false)
  for (const line of [lager, cans]) app.send(deliveryDetailActions.removeItem(rowOf(line)))
  edit(wine, { quantity1: 1 })
  expect([toPay(), app.read(getPendingActions)]).toEqual([2318 - 3600, {}])
  expect(app.read(shouldShowStopSummaryCarousel)).toBe(true)
})

it('a phone that was left at a customer knows in the morning that another one has finished the visit', async () => {
  const [stop] = await drive('Duende')
  await arriveAndLook()
  await until(isSent)
  await app.services.saved()
  const first = device
  await changePhone()
  await logInToRoute()
  app.send(({ state }) => getPendingStops(state).map(selectStop))
  leave()
  await until(() => stop.actualDeparture)
  clock.ahead = 24 * 60 * 60_000
  await changePhone(first)
  await until(() => app.read(isSelectedStopDone))
})

it.each([
  ['more is paid', false, [6000, 2600], 7600],
  ['the first amount was a slip', true, [6000, 2600], 2600],
  ['the same is paid otherwise', true, [5000], 5000],
])('of an old invoice the office hears what was paid on all visits: %s', async (_, wasSlip, typed, total) => {
  const bar = route().stops.find(({ location }) => location?.description.includes('Duende'))?.location
  for (const stop of route().stops) if (stop.location?.description.includes('Puerta')) stop.location = bar
  await drive('Duende')
  const change = (toSend: (invoice: PendingCredit) => Sendable) => {
    const [invoice] = app.read(getSelectedStopPendingPayments)
    if (!invoice) throw new Error('No invoice')
    app.send(toSend(invoice))
  }
  const pay = (amount: number) =>
    change(invoice => [openCredit(invoice), changPartialPaymentData(amount), submitPayment(invoice)])
  const office = () => received('resolvePendingPayment').map(({ body }) => Object(body).amountPayed)

  await arriveAndLook()
  pay(5000)
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  await arriveAndLook()
  expect(app.read(getSelectedStopPendingPayments)[0]).toMatchObject({
    invoiceAmount: 12_600,
    paidAmount: 5000,
    remainingAmount: 7600,
  })
  if (wasSlip) change(takeBackPayment)
  // Until the driver leaves, what is typed anew takes the place of what was typed before.
  for (const amount of typed) pay(amount)
  expect(app.read(getSelectedStopTotalPaidAmountPendingPayment)).toBe(total - 5000)
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  expect(office()).toEqual([5000, total])
  expect(app.read(getPendingPaymentsTotalPaidAmount)).toBe(total)
})

it('of an old invoice the office hears also when it has ended the visit while the customer paid', async () => {
  const [stop] = await drive('Duende', 'La Puerta')
  await arriveAndLook()
  const [invoice] = app.read(getSelectedStopPendingPayments)
  if (!invoice) throw new Error('No invoice')
  app.send(openCredit(invoice), submitPayment(invoice))
  await until(isSent)
  const cancelCode = { id: reasonId('CancelCode', 'CLOSED') }
  const actualDeparture = new Date().toISOString()
  Object.assign(stop, { cancelCode, canceled: true, actualDeparture, actualSequenceNum: 1 })
  app.send(syncRoute())
  await until(() => app.read(isSelectedStopDone))
  await arriveAndLook()
  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  expect(received('resolvePendingPayment').map(({ body }) => body)).toMatchObject([
    { id: invoice.id, amountPayed: 12_600 },
  ])
})
