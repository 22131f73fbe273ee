import { expect, it } from 'vitest'
import type { Stop } from '../simulator/records'
import { getAllowMultiplePaymentMethods } from '../src/configuration/selectors'
import { confirmOrder } from '../src/orders/confirmOrder'
import {
  addMethod,
  asksForCheck,
  changeAmount,
  changeMethod,
  registerPayments,
  savePayment,
} from '../src/payments/changePayments'
import { correctPayments } from '../src/payments/FixAmountsPopup'
import { deliveryDetailActions, selectStop, setCurrentPaymentMethodId } from '../src/route/actions'
import {
  getActivePaymentMethods,
  getAllSkusPrices,
  getAmountRemaining,
  getAmountToPayOfSelectedStop,
  getOrderPayments,
  getPayablePart,
  getPendingStops,
  getRegisteredPaymentsByStop,
  getRelatedPaymentMethods,
  getSelectedStopOrders,
  getTotalAmount,
} from '../src/route/selectors'
import type { OrderPaymentRecord } from '../src/server/records'
import {
  openNextPendingAction,
  shouldEnableDepartStopButton,
} from '../src/stopService/beforeLeaving/pendingActions'
import { openPayments } from '../src/stopService/items/registeredPayments'
import { deliveryDetailSelectors } from '../src/stopService/selectors'
import { popNavigation } from '../src/ui/actions'
import { fixAmountsPopup } from '../src/ui/selectors'
import { add } from '../src/util/decimal'
import { app, changePhone, route, simulator, startApp, startEachTestAnew, until } from './driverApp'
import { chooseSeeds, createDice, type Dice } from './seeds'
import {
  arriveAndLook,
  deleteSale,
  drive,
  edit,
  findSold,
  isSettled,
  leave,
  logInToRoute,
  openGoods,
  openNewOrder,
  reasonId,
  typeWater,
} from './visit'

// However customers pay, and whatever changes then: the office and the evening have what the driver has said, and a
// check is for the amount for which it was written. Each visit follows from its seed: `VISITS=1000` tries so many new
// ones, and `SEED=123` repeats one.

startEachTestAnew()

const toCents = (amount = 0) => Math.round(amount * 100) / 100
const pick = <Item>(dice: Dice, items: readonly Item[]) => items[dice(items.length || 1)]

/** By its number: for how much the customer has written it. */
const checks = new Map<string, number>()

function payRest() {
  const pay = ({ amount, ...payment }: OrderPaymentRecord, methodId = payment.paymentMethod?.id ?? 0) =>
    app.read(getPayablePart)({ ...payment, amount: add(amount, app.read(getAmountRemaining)) }, methodId)
  for (const payment of app.read(getOrderPayments)) app.send(changeAmount(payment, pay(payment)))
  for (const { value } of app.read(getRelatedPaymentMethods)({})) {
    const paymentMethod = simulator.data.paymentMethods.find(({ id }) => id === Number(value))
    const amount = pay({}, paymentMethod?.id)
    if (amount > 0) app.send(savePayment({ amount, paymentMethod }))
  }
}

/** The driver fills in what the page still asks for. Not every office lets amounts be typed. */
function register() {
  if (app.read(getAllowMultiplePaymentMethods)) payRest()
  for (const payment of app.read(getOrderPayments)) {
    if (payment.documentKey || !app.read(state => asksForCheck(state, payment))) continue
    const documentKey = String(4711 + checks.size)
    checks.set(documentKey, toCents(payment.amount))
    app.send(savePayment({ ...payment, documentKey }))
  }
  app.send(registerPayments)
}

/** Until the driver could leave. */
function followApp() {
  for (let tap = 0; tap < 6; tap++) {
    if (app.read(fixAmountsPopup.isVisible)) app.send(correctPayments)
    else if (app.page() !== 'MultiplePaymentMethodsPage') {
      if (app.read(shouldEnableDepartStopButton)) return
      app.send(openNextPendingAction)
    }
    if (app.page() === 'MultiplePaymentMethodsPage') register()
  }
  throw new Error(`The driver can't leave: ${app.pages()}`)
}

/** Not every office says what all goods cost, in whole cents, or how each order is paid. */
function agreeOnPayments(dice: Dice) {
  const noTotal = { totalPrice: undefined }
  const agreements = [{}, {}, { ...noTotal, unitPrice: 13.786 }, { ...noTotal, unitPrice: undefined }]
  for (const order of route().stops.flatMap(({ orders }) => orders)) {
    if (dice(4) === 0) order.paymentMethod = undefined
    for (const line of order.lineItems) Object.assign(line, pick(dice, agreements))
  }
}

type Events = Readonly<Record<string, (dice: Dice) => unknown>>

const payments: Events = {
  'it is paid in two ways': dice => {
    if (!app.read(getAllowMultiplePaymentMethods)) return
    app.send(openPayments())
    const [first = {}] = app.read(getOrderPayments)
    const method = pick(dice, app.read(getRelatedPaymentMethods)({}))
    app.send(changeAmount(first, dice(Math.ceil(first.amount ?? 1))))
    if (method) app.send(addMethod(Number(method.value)))
    register()
  },
  'it is paid otherwise': dice => {
    app.send(openPayments())
    const payment = pick(dice, app.read(getOrderPayments))
    const method = payment && pick(dice, app.read(getRelatedPaymentMethods)(payment))
    if (method) app.send(changeMethod(payment, Number(method.value)))
    register()
  },
  'payments are corrected': dice => {
    if (!app.read(fixAmountsPopup.isVisible)) return
    app.send(correctPayments)
    // Or only looked at.
    if (dice(2) > 0) register()
    else app.send(popNavigation())
  },
}

const changes: Events = {
  'goods are refused': dice => {
    const { getGroups, getItems } = deliveryDetailSelectors
    const row = pick(dice, [...app.read(getGroups), ...app.read(getItems)])
    if (row) app.send(deliveryDetailActions.removeItem(row, reasonId('ReasonCode', 'TOO_MUCH')))
  },
  'it is another quantity': dice => {
    const row = pick(dice, app.read(deliveryDetailSelectors.getItems))
    // Or another weight.
    const quantity1 = 1 + dice(9) + dice(2) * 0.475
    if (row) edit({ id: Number(row.entity.id) }, { quantity1, quantity2: 0, quantity3: 0 })
  },
  'goods are shown in other groups': dice =>
    app.send(deliveryDetailActions.changeGroupBy(['ORDER', 'SKU', 'BRAND', 'STOP'][dice(4)] ?? '')),
  'water is sold': async dice => {
    const { length } = app.read(getSelectedStopOrders)
    if (length > 5) return
    await openNewOrder()
    const method = pick(dice, simulator.data.paymentMethods)
    if (method && dice(2) > 0) app.send(setCurrentPaymentMethodId(method.id))
    typeWater(1)
    app.send(confirmOrder)
    await until(() => app.read(getSelectedStopOrders).length > length && isSettled())
    openGoods()
  },
  'the sale is deleted': async () => {
    if (findSold() && app.read(getSelectedStopOrders).filter(({ newOrder }) => newOrder).length === 1) {
      await deleteSale()
    }
  },
  'the app dies': async () => {
    await app.services.saved()
    await startApp()
    await until(() => app.read(getPendingStops).length > 0)
    app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
    openGoods()
  },
}

/** What the office has of the customer, and of each check. */
function readPaid({ location }: Stop) {
  const visits = route().stops.filter(stop => stop.location?.id === location?.id)
  const payments = visits.flatMap(({ orders }) => orders.flatMap(({ orderPayments }) => orderPayments))
  const sumBy = (nameOf: (payment: (typeof payments)[number]) => string | undefined) => {
    const sums = new Map<string, number>()
    for (const payment of payments) {
      const name = nameOf(payment)
      if (name) sums.set(name, toCents((sums.get(name) ?? 0) + (payment.amount ?? 0)))
    }
    return Object.fromEntries(sums)
  }
  return {
    byMethod: sumBy(({ paymentMethod }) => paymentMethod?.description),
    byCheck: sumBy(({ documentKey }) => documentKey),
  }
}

it.each(chooseSeeds(9, process.env.VISITS))(
  'the office gets what the driver has said: visit %s',
  async seed => {
    const dice = createDice(seed)
    checks.clear()
    simulator.control.configure({ allowMultiplePaymentMethods: dice(4) > 0 })
    agreeOnPayments(dice)
    const [stop] = await drive(pick(dice, ['Duende', 'Ancla', 'Rodó', 'Puerta', 'Trébol', 'Brasil']) ?? '')
    await arriveAndLook()
    openGoods()
    await until(() => app.read(getSelectedStopOrders).some(order => order.consolidationType) && isSettled())
    await until(() => Object.keys(app.read(getAllSkusPrices)).length > 0)

    const happened = []
    for (let step = 0; step < 8; step++) {
      const [name = '', happen] = pick(dice, Object.entries(step % 2 === 0 ? changes : payments)) ?? []
      happened.push(name)
      await happen?.(dice)
      await until(isSettled)
      for (const { amount, documentKey } of app.read(getRegisteredPaymentsByStop)) {
        const written = documentKey ? checks.get(documentKey) : amount
        expect([amount && amount > 0, toCents(amount)], happened.join(', ')).toEqual([true, toCents(written)])
      }
    }
    followApp()
    const toPay = toCents(Math.max(0, app.read(getAmountToPayOfSelectedStop)))
    leave()
    await until(() => app.page() === 'StopListPage' && isSettled())

    const { byMethod, byCheck } = readPaid(stop)
    const paid = Object.values(byMethod)
    // Where nothing was registered, each order is paid as planned.
    if (paid.length > 0) {
      const evening = app
        .read(getActivePaymentMethods)
        .map(each => [each.description, toCents(each.totalPrice)])
      expect(toCents(paid.reduce((sum, amount) => sum + amount, 0)), happened.join(', ')).toBe(toPay)
      expect(Object.fromEntries(evening), happened.join(', ')).toEqual(byMethod)
      for (const [number, amount] of Object.entries(byCheck)) expect(amount).toBe(checks.get(number))
    }
    const day = app.read(getTotalAmount)
    await changePhone()
    await logInToRoute()
    await until(isSettled)
    expect(app.read(getTotalAmount), happened.join(', ')).toBeCloseTo(day)
  },
)
