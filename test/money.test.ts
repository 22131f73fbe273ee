import { describe, expect, it } from 'vitest'
import { FAILURES } from '../simulator/failures'
import type { LineItem, Order } from '../simulator/records'
import { sumUpStop } from '../simulator/sizes'
import { hasPendingRequests } from '../src/calls/connectivity/selectors'
import { orderNotDeliveredReasonsActions } from '../src/configuration/actions'
import { confirmOrder } from '../src/orders/confirmOrder'
import {
  addMethod,
  changeAmount,
  changeMethod,
  registerPayments,
  savePayment,
} from '../src/payments/changePayments'
import {
  changeOrderDetailsWithMultipleUnits,
  deliveryDetailActions,
  finishSelectingSkuToPickup,
  selectStop,
  setCurrentOrderClassId,
  setCurrentPaymentMethodId,
  syncRoute,
} from '../src/route/actions'
import {
  getActivePaymentMethods,
  getAllSkusForBilling,
  getAllSkusPrices,
  getOrderPayments,
  getPendingStops,
  getRawLineItems,
  getRegisteredPaymentsByStop,
  getSelectedStopOrders,
  getTotalAmount,
  getTotalAmountOfSelectedStop,
  isPickupOrder,
} from '../src/route/selectors'
import { getReportBillingAppliedRules } from '../src/route/selectors/orders/appliedBillingRules'
import { askForItemReason } from '../src/stopService/items/itemReasons'
import { openPayments } from '../src/stopService/items/registeredPayments'
import { pushNavigation } from '../src/ui/actions'
import {
  app,
  changePhone,
  logIn,
  logOut,
  route,
  simulator,
  startApp,
  startEachTestAnew,
  until,
} from './driverApp'
import {
  arriveAndLook,
  classNamed,
  deleteSale,
  deliver,
  drive,
  edit,
  findSold,
  followApp,
  groupOf,
  isSettled,
  leave,
  linesOf,
  logInToRoute,
  openGoods,
  openNewOrder,
  reasonId,
  rowOf,
  sendOut,
  skuNamed,
  typeWater,
} from './visit'

// However a customer pays, and whatever happens then: the page, the day's money, the office and another phone agree to
// the cent, and the driver gets on by what the app asks for.

startEachTestAnew()

const idOf = (key: string) => simulator.data.paymentMethods.find(method => method.key === key)?.id ?? 0
const first = () => app.read(getOrderPayments)[0] ?? {}
const lager = (): LineItem => {
  const [item] = route().stops.flatMap(linesOf)
  if (!item) throw new Error('No lager')
  return item
}
const openStop = () => app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))

async function sell(method?: string) {
  const { length } = app.read(getSelectedStopOrders)
  await openNewOrder()
  if (method) app.send(setCurrentPaymentMethodId(idOf(method)))
  typeWater(2)
  app.send(confirmOrder)
  await until(() => app.read(getSelectedStopOrders).length > length && isSettled())
  openGoods()
  await until(findSold)
}
async function collectBottle() {
  const { length } = app.read(getSelectedStopOrders)
  const { id, key, baseUnit } = skuNamed('Empty beer')
  app.send(pushNavigation('AddOrderPage'), setCurrentOrderClassId(classNamed('RETURN')))
  await until(() => app.read(isPickupOrder))
  app.send(
    finishSelectingSkuToPickup({ [id]: { ...app.read(getAllSkusForBilling)[id], id, key, selected: true } }),
  )
  if (baseUnit) app.send(changeOrderDetailsWithMultipleUnits(id, 'firstQuantity', 1, baseUnit), confirmOrder)
  await until(() => app.read(getSelectedStopOrders).length > length && isSettled())
}
const getSoldLine = () => {
  const [id = 0] = app.read(getSelectedStopOrders).find(({ newOrder }) => newOrder)?.lineItems ?? []
  return { id }
}

interface Way {
  readonly customer: 'Duende' | 'Ancla'
  readonly hasOneMethod?: boolean
  readonly pay: () => void
}
/** El Duende owes 24,252 by card, El Ancla 21,669.25 by check. */
const ways: Readonly<Record<string, Way>> = {
  'nothing is registered': { customer: 'Duende', pay: () => {} },
  'all is paid as the office has planned': {
    customer: 'Duende',
    pay: () => app.send(openPayments(), registerPayments),
  },
  'it is paid by card and in cash': {
    customer: 'Duende',
    pay: () => {
      app.send(openPayments())
      app.send(changeAmount(first(), 9000), addMethod(idOf('CASH')), registerPayments)
    },
  },
  'all is paid in cash, where each order has one method': {
    customer: 'Duende',
    hasOneMethod: true,
    pay: () => {
      app.send(openPayments())
      app.send(changeMethod(first(), idOf('CASH')), registerPayments)
    },
  },
  'it is paid by a check that has no number yet': {
    customer: 'Ancla',
    pay: () => app.send(openPayments(), registerPayments),
  },
  'one order is paid by check': {
    customer: 'Ancla',
    hasOneMethod: true,
    pay: () => app.send(openPayments(route().stops[0]?.orders[0]?.id), registerPayments),
  },
}

async function change(what: () => void) {
  what()
  simulator.control.notify('STOP', 'UPDATE_STOP', route().stops[0]?.id ?? 0)
  await until(() => simulator.data.notifications.every(({ acknowledged }) => acknowledged) && isSettled())
}
/** What happens then, and by how much more or less the customer has to pay. */
const events: Readonly<Record<string, readonly [number, () => unknown]>> = {
  'the driver leaves': [0, () => {}],
  'a case is missing after the delivery': [
    -1342,
    async () => {
      deliver()
      await until(isSettled)
      openGoods()
      edit(lager(), { quantity1: (lager().plannedSize1 ?? 0) - 1 })
    },
  ],
  'water is sold': [800, () => sell()],
  'water is sold, and a case of it is given back': [
    400,
    async () => {
      await sell()
      edit(getSoldLine(), { quantity1: 1 })
    },
  ],
  'an empty bottle comes back that nobody has planned': [-25, collectBottle],
  'water is sold, refused, deleted and sold again': [
    800,
    async () => {
      await sell()
      app.send(deliveryDetailActions.removeItem(rowOf(getSoldLine())))
      followApp()
      await deleteSale()
      followApp()
      await sell()
    },
  ],
  'a case is missing, a sale is deleted, and the driver logs in again': [
    -1342,
    async () => {
      await sell()
      deliver()
      await until(isSettled)
      openGoods()
      edit(lager(), { quantity1: (lager().plannedSize1 ?? 0) - 1 })
      followApp()
      await deleteSale()
      await logOut()
      await logInToRoute()
      openStop()
    },
  ],
  'the office plans two cases more': [
    2684,
    () =>
      change(() => {
        const { plannedSize1 = 0, totalPrice = 0 } = lager()
        Object.assign(lager(), { plannedSize1: plannedSize1 + 2, totalPrice: totalPrice + 2684 })
      }),
  ],
  'the app dies': [
    0,
    async () => {
      await app.services.saved()
      await startApp()
      await until(() => app.read(getPendingStops).length > 0)
      openStop()
    },
  ],
}

const priceOf = ({ orderClass, lineItems }: Order) =>
  lineItems.reduce((sum, { totalPrice = 0, sku, ...line }) => {
    const count = (sizes: readonly (number | undefined)[]) =>
      (sizes[0] ?? 0) * (sku.secondaryQty ?? 1) + (sizes[1] ?? 0)
    const { actualSize1, actualSize2, actualPickupSize1, actualPickupSize2 } = line
    return orderClass?.pickup
      ? sum -
          (totalPrice * count([actualPickupSize1, actualPickupSize2])) /
            count([line.plannedPickupSize1, line.plannedPickupSize2])
      : sum + (totalPrice * count([actualSize1, actualSize2])) / count([line.plannedSize1, line.plannedSize2])
  }, 0)

/** By how much more or less the customer pays than planned after what happens at the visit. */
async function expectDifference(
  difference: number,
  { customer, hasOneMethod = false }: Pick<Way, 'customer' | 'hasOneMethod'>,
  visit: () => unknown,
) {
  simulator.control.configure({ allowMultiplePaymentMethods: !hasOneMethod })
  // Where water is planned: its price is known.
  const [stop] = await drive(customer, 'Palermo')
  await arriveAndLook()
  openGoods()
  await until(() => app.read(getSelectedStopOrders).some(order => order.consolidationType) && isSettled())
  await until(() => Object.keys(app.read(getAllSkusPrices)).length > 0)
  const planned = app.read(getTotalAmountOfSelectedStop)
  await visit()
  await until(isSettled)
  followApp()
  const asked = app.read(getTotalAmountOfSelectedStop)
  const registered = app.read(getRegisteredPaymentsByStop)
  leave()
  await until(() => app.page() === 'StopListPage' && isSettled())
  const goods = stop.orders.reduce((sum, order) => sum + priceOf(order), 0)
  const byMethod = () =>
    Object.fromEntries(
      app
        .read(getActivePaymentMethods)
        .flatMap(({ description, totalPrice }) => (totalPrice === 0 ? [] : [[description, totalPrice]])),
    )
  const methods = byMethod()
  const day = app.read(getTotalAmount)
  await changePhone()
  await logInToRoute()
  const total = planned + difference
  expect({ asked, goods, day, onOtherPhone: app.read(getTotalAmount) }).toEqual({
    asked: total,
    goods: total,
    day: total,
    onOtherPhone: total,
  })
  expect(byMethod()).toEqual(methods)
  if (registered.length > 0) {
    expect(Object.keys(methods).sort()).toEqual(
      registered.map(each => each.paymentMethod?.description).sort(),
    )
  }
}

describe.each(Object.entries(ways))('%s', (_, way) => {
  it.each(Object.entries(events))('%s', (_, [difference, happen]) =>
    expectDifference(difference, way, () => {
      way.pay()
      return happen()
    }),
  )
})

it.each<[string, number, Pick<Way, 'customer' | 'hasOneMethod'>, () => void]>([
  [
    'a sale with a method of its own is paid in cash like all the rest',
    800,
    { customer: 'Duende', hasOneMethod: true },
    () => {
      app.send(openPayments())
      app.send(changeMethod(first(), idOf('CASH')), registerPayments)
    },
  ],
  [
    'a sale is not paid with another order that costs more than all',
    800 - 4636,
    { customer: 'Ancla' },
    () => {
      const [beer, wine] = route().stops[0]?.orders ?? []
      app.send(deliveryDetailActions.removeItem(groupOf(wine?.id)))
      app.send(openPayments(beer?.id))
      app.send(savePayment({ ...first(), documentKey: '4711' }), registerPayments)
    },
  ],
])('%s', (_, difference, way, pay) =>
  expectDifference(difference, way, async () => {
    await sell(way.hasOneMethod ? 'CARD' : undefined)
    pay()
  }),
)

it('a sale that the office corrects costs the same everywhere', async () => {
  const [stop] = await drive('Duende', 'Palermo')
  await arriveAndLook()
  await until(() => Object.keys(app.read(getAllSkusPrices)).length > 0 && isSettled())
  await sell()
  leave()
  await until(() => app.page() === 'StopListPage' && isSettled())
  const [water = lager()] = linesOf(stop).slice(-1)
  water.actualSize1 = 1
  sumUpStop(stop)
  app.send(syncRoute())
  await until(() =>
    Object.values(app.read(getRawLineItems)).some(
      ({ key, actualSize1 }) => key === water.key && actualSize1 === 1,
    ),
  )
  const day = app.read(getTotalAmount)
  await changePhone()
  await logInToRoute()
  expect([day, app.read(getTotalAmount)]).toEqual([24_652, 24_652])
})

it('what comes back is taken off by the arrival, though the server has failed over the classes of orders', async () => {
  simulator.control.refuse('fetchOrderClassList', FAILURES['server error'])
  sendOut('Duende')
  await logIn(app, simulator)
  await until(() => app.read(getPendingStops).length > 0 && !app.read(hasPendingRequests))
  await arriveAndLook()
  await until(() => app.read(getTotalAmountOfSelectedStop) === 24252, 3000)
})

it('whatever the credit limit of a customer, what he gives back is taken', async () => {
  Object.assign(route().stops[1]?.location ?? {}, { creditLimit: 1 })
  await drive('Duende')
  await arriveAndLook()
  await until(() => app.read(getReportBillingAppliedRules).length > 0 && isSettled())
  await collectBottle()
  expect(app.read(getTotalAmountOfSelectedStop)).toBe(24_252 - 25)
})

it('who refuses a product is still paid for what goes back of it', async () => {
  await drive('Almacén Brasil', 'Blanqueada')
  await arriveAndLook()
  app.send(deliveryDetailActions.changeGroupBy('SKU'))
  const planned = app.read(getTotalAmountOfSelectedStop)
  const cola = groupOf(skuNamed('Cola 2.25').id)
  app.send(
    askForItemReason('refused', cola),
    orderNotDeliveredReasonsActions.toggleReasonSelection(reasonId('ReasonCode', 'TOO_MUCH')),
    orderNotDeliveredReasonsActions.finishItemSelecting(),
  )
  // Five cases at 793.
  await until(() => app.read(getTotalAmountOfSelectedStop) !== planned)
  expect(app.read(getTotalAmountOfSelectedStop)).toBe(planned - 3965)
})
