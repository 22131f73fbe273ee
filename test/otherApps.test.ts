import { describe, expect, it, vi } from 'vitest'
import { makeLineItem } from '../simulator/factory'
import type { LineItem, Stop } from '../simulator/records'
import { sumUpStop } from '../simulator/sizes'
import { serverOff, serverOn } from '../src/calls/connectivity/actions'
import { checkIntegrationData } from '../src/calls/phone/actions'
import { getHeldMessages } from '../src/calls/phone/selectors'
import { undeliverableReasonsActions } from '../src/configuration/actions'
import { LOAD } from '../src/persistence/actions'
import { VL_INTEGRATION } from '../src/platform/phone/calls'
import type { IntegrationMessage } from '../src/platform/phone/integration'
import {
  getAmountToPayOfSelectedStop,
  getItemsRemainingOnEquipmentBySku,
  getPendingStops,
  getRawLineItems,
  getRawOrders,
  getRawStops,
  getSelectedStop,
  getSelectedStopKeys,
  getSelectedStopOrders,
  getSelectedStopPaymentRows,
  getTotalAmount,
  sumRows,
} from '../src/route/selectors'
import { isLoggedIn } from '../src/session/security/selectors'
import { getServer } from '../src/session/settings/selectors'
import { checkRow } from '../src/stopService/items/checkRow'
import { getWithQuantities } from '../src/stopService/pages/items/reportedQuantities'
import { deliveryDetailSelectors } from '../src/stopService/selectors'
import { showPage } from '../src/ui/actions'
import { getNotification } from '../src/ui/notification/selectors'
import { arriveAtStop } from '../src/workflow/pages/stopList/arriveAtStop'
import {
  app,
  changeDriver,
  changePhone,
  device,
  logIn,
  logOut,
  route,
  simulator,
  startApp,
  startEachTestAnew,
  until,
} from './driverApp'
import {
  arrive,
  arriveAndLook,
  classNamed,
  deliver,
  drive,
  edit,
  hasRows,
  isSent,
  isSettled,
  leave,
  linesOf,
  logInToRoute,
  reasonId,
  received,
  rowOf,
  say,
  sellByWeight,
  skuNamed,
} from './visit'

// The company's other apps on the phone: what they hear, and what they hand in.

startEachTestAnew()

const heard = () =>
  app.phone.controls.calls.flatMap(({ service, functionName, args }) =>
    service === VL_INTEGRATION && functionName !== 'fetchCallsFromThirdParty' ? [[functionName, args]] : [],
  )

async function serve() {
  await drive('Duende', 'La Puerta')
  arrive()
  await until(isSent)
}

it('they hear of each event of the route and its stops', async () => {
  const [stop] = await drive('Duende', 'La Puerta')
  const count = heard().length
  expect(heard().map(([name]) => name)).toContain('postLoadRoute')
  arrive()
  expect(heard().slice(count)).toEqual([['postArriveStop', [stop.key, stop.location?.key, undefined]]])
})

describe('an order that another app hands in', () => {
  it('is at the stop once, however often it comes', async () => {
    await serve()
    const before = app.read(getSelectedStopOrders).length
    const message = simulator.messages['vl.driver.addOrder']
    say(message)
    say(message)
    await until(() => app.read(getSelectedStopOrders).length > before)
    say(message)
    await until(isSent)
    await new Promise(resolve => setTimeout(resolve, 100))
    expect(app.read(getSelectedStopOrders)).toHaveLength(before + 1)
    expect(simulator.diary.filter(({ call }) => call === 'addOrder')).toHaveLength(1)
  })

  it.each<[string, () => void]>([
    ['', () => {}],
    [', though the answer got lost', () => simulator.control.loseAnswer('addOrder')],
    [', though nobody answered at first', () => simulator.control.refuse('addOrder', { status: 502 })],
  ])('is delivered as it says once and for all%s', async (_, hinder) => {
    const [stop] = await drive('Duende', 'La Puerta')
    await arriveAndLook()
    await until(isSent)
    const count = stop.orders.length
    hinder()
    const message = simulator.messages['vl.driver.addOrder']
    say({ ...message, orders: message.orders.replace('"actualSize2":3', '"plannedSize2":5,"actualSize2":3') })
    const quantities = () =>
      stop.orders.slice(count).map(order => [order.actualSize2, order.lineItems[0]?.actualSize2])
    await until(() => simulator.requests.some(({ call }) => call === 'addOrder'))
    app.send(serverOff(), serverOn())
    await until(() => app.read(getSelectedStopOrders).length > count)
    await until(isSent)
    expect(quantities()).toEqual([[3, 3]])
    deliver()
    await until(isSettled)
    expect(quantities()).toEqual([[3, 3]])
  })

  it('is stored at each step of its way', async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    await arriveAndLook()
    await until(isSent)
    simulator.control.stop()
    const message = simulator.messages['vl.driver.addOrder']
    const [{ number }] = JSON.parse(message.orders)
    say(message)
    await until(() => !isSent())
    // The queue stores what's next as soon as it has an answer.
    leave()
    await app.services.saved()

    const { storage } = device
    const { write } = storage
    const isAdded = () => stop.orders.some(order => order.number === number)
    const gaps: unknown[] = []
    storage.write = async changes => {
      await write(changes)
      const queued = JSON.stringify([...(await storage.readAll('state/queue'))])
      if (!isAdded() && !queued.includes(number)) gaps.push(queued)
    }
    simulator.control.start()
    app.send(serverOff(), serverOn())
    await until(() => isAdded() && isSent())
    expect(gaps).toEqual([])
  })

  it('is not delivered where the driver has taken all back before it was added', async () => {
    await serve()
    const [stop] = route().stops
    simulator.control.stop()
    const message = simulator.messages['vl.driver.addOrder']
    const [{ number }] = JSON.parse(message.orders)
    say(message)
    await until(() => !isSent())
    app.send(
      undeliverableReasonsActions.toggleReasonSelection(reasonId('UndeliverableCode', 'NO_MONEY')),
      undeliverableReasonsActions.finishItemSelecting(),
    )
    simulator.control.start()
    app.send(serverOff(), serverOn())
    const added = () => stop?.orders.find(order => order.number === number)
    await until(() => added() && stop?.returned && isSent())
    const { id = 0, actualSize2 = 0 } = added()?.lineItems[0] ?? {}
    expect([actualSize2, app.read(getRawLineItems)[id]?.actualSize2 ?? 0]).toEqual([0, 0])
  })

  it('is left to the driver when the office refuses it', async () => {
    await serve()
    simulator.control.refuse('addOrder', { status: 400 })
    say(simulator.messages['vl.driver.addOrder'])
    await until(() => simulator.received.some(({ call }) => call === 'addOrder') && isSent())
    await until(() => JSON.stringify([app.read(getNotification)]).includes('order.notAdded'))
  })

  const withArticle = (key: string) => ({ lineItems: [{ sku: { key } }] })
  it.each<[string, object]>([
    ['nobody knows its article', withArticle('none')],
    ['the article is called "constructor"', withArticle('constructor')],
    ['the article is called "__proto__"', withArticle('__proto__')],
    ['a quantity is no number', { lineItems: [{ sku: { key: 'COLA' }, actualSize2: 'many' }] }],
    ['its lines are no list', { lineItems: { sku: { key: 'COLA' } } }],
    ['it has no number', { number: undefined, ...withArticle('COLA') }],
  ])('is left to the driver where %s', async (_, order) => {
    await serve()
    const orders = JSON.stringify([{ number: 'N-1', ...order }])
    say({ ...simulator.messages['vl.driver.addOrder'], orders })
    await until(() => JSON.stringify([app.read(getNotification)]).includes('order.notAdded'))
    expect(simulator.received.some(({ call }) => call === 'addOrder')).toBe(false)
    const { key: atStop } = app.read(getSelectedStop)
    await app.services.saved()
    await startApp()
    expect([app.read(getSelectedStop).key, isSent()]).toEqual([atStop, true])
  })

  const hinder = {
    'without a network': () => simulator.control.stop(),
    'and the office had it already': () => simulator.control.loseAnswer('addOrder', 99),
  }
  const canceled = { action: 'vl.driver.cancelOrder' }
  it.each<[string, keyof typeof hinder, object, number]>([
    ['canceled', 'without a network', canceled, 0],
    ['canceled', 'and the office had it already', canceled, 0],
    ['delivered in part', 'without a network', { action: 'vl.driver.deliverOrder' }, 1],
  ])('is %s, though it was still on its way %s', async (_, hindrance, kind, size) => {
    const [stop] = await drive('Duende', 'La Puerta')
    await arriveAndLook()
    await until(isSent)
    hinder[hindrance]()
    const { stopKey: _named, ...message } = simulator.messages['vl.driver.addOrder']
    const [{ number }] = JSON.parse(message.orders)
    say(message)
    await until(() => !isSent())
    const orders = message.orders.replace('"actualSize2":3', '"actualSize2":1')
    say({ ...message, ...kind, orders, orderKey: number })
    await until(() => app.read(getHeldMessages).length > 0)
    leave()
    await app.services.saved()
    await startApp()
    simulator.control.clearFaults()
    simulator.control.start()
    app.send(serverOff(), serverOn())
    await until(() => stop.actualDeparture && isSent())
    const [added] = stop.orders.filter(order => order.number === number)
    expect([added?.actualSize2, added?.lineItems[0]?.actualSize2]).toEqual([size, size])
  })

  it('is delivered as it says', async () => {
    await serve()
    const [order] = app.read(getSelectedStopOrders)
    say(simulator.messages['vl.driver.deliverOrder'])
    await until(() => simulator.diary.some(({ call }) => call === 'sendLineItemList'))
    const after = app.read(getSelectedStopOrders).find(({ id }) => id === order?.id)
    expect(after?.lineItems).toEqual(order?.lineItems)
    expect(after?.totalPrice).toBeLessThan(order?.totalPrice ?? 0)
  })

  it.each([
    ['LINE_ITEM', 'with'],
    ['LINE_ITEM', 'without'],
    ['ORDER', 'with'],
    ['STOP', 'without'],
  ])(
    'costs its total, though it has no plan that the driver could confirm (checked by %s, %s a payment method)',
    async (detailLevel, method) => {
      simulator.control.configure({ detailLevel })
      const [stop] = await drive('Duende')
      arrive()
      await until(isSettled)
      const before = app.read(getTotalAmount)
      const message = simulator.messages['vl.driver.addOrder']
      const [order] = JSON.parse(message.orders)
      const paymentMethod = method === 'with' ? stop.orders[0]?.paymentMethod : null
      Object.assign(order, { totalPrice: 600, paymentMethod })
      Object.assign(order.lineItems[0], { totalPrice: 600 })
      say({ ...message, orders: JSON.stringify([order]) })
      await until(() => stop.orders.some(({ number }) => number === order.number) && isSettled())
      app.send(app.read(deliveryDetailSelectors.getItems).map(checkRow))
      deliver()
      await until(isSettled)
      const outcome = () => {
        const added = Object.values(app.read(getRawOrders)).find(({ number }) => number === order.number)
        const [line] = (added?.lineItems ?? []).map(id => app.read(getRawLineItems)[id])
        return [line?.actualSize2, stop.orders.at(-1)?.lineItems[0]?.actualSize2, app.read(getTotalAmount)]
      }
      expect(outcome()).toEqual([3, 3, before + 600])
      // The customer reads the same amount as the driver does in the evening.
      expect(sumRows(app.read(getSelectedStopPaymentRows))).toBe(before + 600)
      leave()
      await until(() => stop.actualDeparture && isSettled())
      await changePhone()
      await logInToRoute()
      expect(outcome()).toEqual([3, 3, before + 600])
    },
  )

  it('is taken off what the customer pays where it comes back', async () => {
    await serve()
    const before = app.read(getAmountToPayOfSelectedStop)
    const message = simulator.messages['vl.driver.addOrder']
    const [order] = JSON.parse(message.orders)
    Object.assign(order, { totalPrice: 600, orderClass: { id: classNamed('RETURN') } })
    Object.assign(order.lineItems[0], { totalPrice: 600, actualSize2: 0, actualPickupSize2: 3 })
    say({ ...message, orders: JSON.stringify([order]) })
    await until(() => app.read(getSelectedStopOrders).some(({ number }) => number === order.number))
    expect(app.read(getAmountToPayOfSelectedStop)).toBe(before - 600)
  })

  it.each([
    ['LINE_ITEM', 'TOO_MUCH'],
    ['LINE_ITEM', undefined],
    ['STOP', 'TOO_MUCH'],
  ])('is canceled, and costs nothing (checked by %s, reason %s)', async (detailLevel, cancelCodeKey) => {
    simulator.control.configure({ detailLevel })
    await serve()
    const message = simulator.messages['vl.driver.cancelOrder']
    const priceOf = () =>
      app.read(getSelectedStopOrders).find(({ number }) => String(number) === message.orderKey)?.totalPrice
    say({ ...message, cancelCodeKey })
    await until(() => simulator.diary.some(({ call }) => call === 'sendOrderList'))
    expect(priceOf()).toBe(0)
    deliver()
    await until(isSettled)
    expect(priceOf()).toBe(0)
  })
})

it('what is delivered in two messages adds up', async () => {
  await serve()
  const order = app.read(getSelectedStopOrders).find(({ lineItems = [] }) => lineItems.length > 1)
  const lines = (order?.lineItems ?? []).flatMap(id => app.read(getRawLineItems)[id] ?? [])
  const actual = () => app.read(getRawOrders)[order?.id ?? 0]?.actualSize1
  for (const [index, { lineItemID }] of lines.slice(0, 2).entries()) {
    const delivered = {
      number: order?.number,
      lineItems: [{ lineItemID, actualSize1: 3 + index }, { lineItemID: 'none' }],
    }
    say({ ...simulator.messages['vl.driver.deliverOrder'], orders: JSON.stringify([delivered]) })
    await until(() => simulator.diary.filter(({ call }) => call === 'sendLineItemList').length > index)
  }
  const counted = (order?.lineItems ?? []).flatMap(id => app.read(getRawLineItems)[id]?.actualSize1 ?? 0)
  expect(counted.slice(0, 2)).toEqual([3, 4])
  expect(actual()).toBe(counted.reduce((sum, size) => sum + size, 0))
  expect(app.read(getRawOrders)[order?.id ?? 0]?.lineItems).toEqual(order?.lineItems)
})

it.each<[string, (line?: LineItem) => object, readonly (readonly number[])[]]>([
  [
    'a line, in one of its units',
    line => ({
      actualSize1: null,
      lineItems: [{ lineItemID: line?.lineItemID, actualSize1: '9', plannedSize1: null, sku: { id: 1 } }],
    }),
    [
      [9, 1],
      [3, 0],
    ],
  ],
  [
    'a whole order',
    () => ({ actualSize1: 4 }),
    [
      [4, 1],
      [0, 0],
    ],
  ],
])('what is said of %s stays, for phone and office', async (_, said, expected) => {
  const stop = route().stops.find(({ location }) => location?.description.includes('Duende'))
  const [order] = stop?.orders ?? []
  const [first, second] = order?.lineItems ?? []
  Object.assign(first ?? {}, { plannedSize1: 10, plannedSize2: 1, totalPrice: 20_000 })
  Object.assign(second ?? {}, { plannedSize1: 3 })
  await drive('Duende', 'La Puerta')
  await arriveAndLook()
  await until(() => app.read(getRawLineItems)[first?.id ?? 0]?.actualSize1)
  const priceOf = () => app.read(getSelectedStopOrders).find(({ id }) => id === order?.id)?.totalPrice ?? 0
  const before = priceOf()
  const orders = JSON.stringify([{ number: order?.number, ...said(first) }])
  say({ action: 'vl.driver.deliverOrder', stopKey: stop?.key, orders })
  await until(() => simulator.diary.some(({ call }) => call === 'sendOrderList') && isSent())
  expect([first?.actualSize1, first?.actualSize2]).toEqual(expected[0])
  expect(priceOf()).toBeLessThan(before)
  const price = priceOf()
  deliver()
  await until(isSettled)
  const quantities = (find: (line?: LineItem) => Partial<LineItem> | undefined) =>
    [first, second].map(line => [find(line)?.actualSize1, find(line)?.actualSize2 ?? 0])
  expect(quantities(line => line)).toEqual(expected)
  expect(quantities(line => app.read(getRawLineItems)[line?.id ?? 0] as never)).toEqual(expected)
  expect(priceOf()).toBe(price)
})

it.each(['LINE_ITEM', 'ORDER'])(
  'of a whole order cases are taken for cases, and kilos for kilos (checked by %s)',
  async detailLevel => {
    simulator.control.configure({ detailLevel })
    sellByWeight()
    const stop = route().stops.find(({ location }) => location?.description.includes('La Puerta'))
    const [order] = stop?.orders ?? []
    if (!stop || !order) throw new Error('No order')
    order.lineItems = [
      makeLineItem(simulator.data, { sku: skuNamed('still water'), plannedSize1: 6 }),
      makeLineItem(simulator.data, { sku: skuNamed('Ice'), plannedSize1: 10.5 }),
    ]
    sumUpStop(stop)
    route().additionalMaterials = []
    await drive('La Puerta')
    await arriveAndLook()
    await until(isSettled)
    const orders = JSON.stringify([{ number: order.number, actualSize1: 4, actualSize3: 9.25 }])
    say({ action: 'vl.driver.deliverOrder', stopKey: stop.key, orders })
    await until(() => order.actualSize1 && isSettled())
    expect(order.lineItems).toMatchObject([{ actualSize1: 4 }, { actualSize1: 9.25 }])
    expect(app.read(getSelectedStopOrders)[0]?.totalPrice).toBeCloseTo((4 * 400 + 9.25 * 11.3) * 1.22, 1)
    deliver()
    await until(isSettled)
    expect(app.read(getItemsRemainingOnEquipmentBySku)).toMatchObject([
      { plannedSize1: 2, size1AliasConfig: { key: 'CS' } },
      { plannedSize1: 1.25, size1AliasConfig: { key: 'KG' } },
    ])
  },
)

it('what was ticked and delivered stands against another app', async () => {
  const [stop] = await drive('Duende', 'La Puerta')
  const [line] = linesOf(stop)
  await arriveAndLook()
  app.send(checkRow(rowOf(line)))
  deliver()
  await until(isSettled)
  const lineItems = [{ lineItemID: line?.lineItemID, actualSize1: 5 }]
  const orders = JSON.stringify([{ number: stop.orders[0]?.number, lineItems }])
  say({ action: 'vl.driver.deliverOrder', stopKey: stop.key, orders })
  await until(() => simulator.diary.some(({ call }) => call === 'sendOrderList') && isSent())
  leave()
  await until(() => stop.actualDeparture && isSent())
  expect(line?.actualSize1).toBe(line?.plannedSize1)
})

it('of two loads for one customer each stop has what was delivered of its own orders', async () => {
  const stops = ['Duende', 'La Puerta'].map(name =>
    route().stops.find(({ location }) => location?.description.includes(name)),
  )
  const [first, second] = stops as [Stop, Stop]
  Object.assign(second, { location: first.location, transport: { id: 77, key: 'SECOND-LOAD' } })
  await drive('Duende')
  await arriveAndLook()
  expect(app.read(getSelectedStopKeys)).toEqual([first.key, second.key])
  await until(() => app.read(getRawStops)[first.id]?.actualSize1)
  const delivered = () => [first, second].map(({ id }) => app.read(getRawStops)[id]?.actualSize1)
  const [ofFirst, ofSecond = 0] = delivered()

  const [order] = second.orders
  const [line] = order?.lineItems ?? []
  const counted = { number: order?.number, lineItems: [{ lineItemID: line?.lineItemID, actualSize1: 1 }] }
  say({ action: 'vl.driver.deliverOrder', stopKey: second.key, orders: JSON.stringify([counted]) })
  await until(() => simulator.diary.some(({ call }) => call === 'sendOrderList'))
  expect(delivered()).toEqual([ofFirst, ofSecond - (line?.plannedSize1 ?? 0) + 1])
})

describe('the open list shows what the driver will report', () => {
  /** By line. */
  const shown = () => {
    const withQuantities = app.read(getWithQuantities)
    return app
      .read(deliveryDetailSelectors.getItems)
      .map(item => [item.entity.id, withQuantities(item).actualSize1])
  }
  const isKnownToOffice =
    (...calls: readonly string[]) =>
    () =>
      calls.every(name => simulator.diary.some(({ call }) => call === name)) && isSent()

  it.each<[string, (stop: Stop) => void, () => boolean]>([
    [
      'another app has delivered',
      () => say(simulator.messages['vl.driver.deliverOrder']),
      isKnownToOffice('sendLineItemList', 'sendOrderList'),
    ],
    [
      'another app has canceled an order',
      () => say(simulator.messages['vl.driver.cancelOrder']),
      isKnownToOffice('sendOrderList'),
    ],
    [
      'the office plans more',
      stop => {
        for (const line of linesOf(stop)) line.plannedSize1 = 20
        simulator.control.notify('STOP', 'UPDATE_STOP', stop.id)
      },
      () => simulator.data.notifications.every(({ acknowledged }) => acknowledged),
    ],
  ])('after %s, but for what was counted by hand', async (_, change, isOver) => {
    const [stop] = await drive('Duende', 'La Puerta')
    await arriveAndLook()
    const [counted] = linesOf(stop)
    const before = shown()
    edit(counted, { quantity1: 5 })
    await until(() => JSON.stringify(shown()) !== JSON.stringify(before))
    await until(isSent)
    const once = shown()
    change(stop)
    await until(isOver)
    await until(() => JSON.stringify(shown()) !== JSON.stringify(once))
    expect(shown()).toContainEqual([counted?.id, 5])

    const expected = shown()
    await app.services.saved()
    await startApp()
    await until(hasRows)
    expect(shown()).toEqual(expected)
    deliver()
    await until(isSettled)
    expect(linesOf(stop).map(({ id, actualSize1 }) => [id, actualSize1])).toEqual(expected)
  })
})

it('a stop is cloned for another app as for the driver: once it is done', async () => {
  await serve()
  const { key, location } = app.read(getSelectedStop)
  const clone = () => say({ action: 'vl.driver.cloneStop', stopKey: key, locationKey: location?.key })
  const dump = vi.spyOn(app.services.reports, 'dumpMessage')
  clone()
  await until(() => dump.mock.calls.length > 0)
  leave()
  await until(isSent)
  simulator.control.refuse('cloneStop', { status: 502 })
  clone()
  clone()
  await until(() => app.read(getPendingStops).some(stop => stop.key.startsWith('clone-')) && isSent())
  expect(route().stops.filter(stop => stop.key === key || stop.key.startsWith('clone-'))).toHaveLength(2)
})

it('stops and goods of another app wait for the network, and come once', async () => {
  await serve()
  simulator.control.stop()
  app.send(serverOff())
  const calls = ['addStop', 'addHolderMaterial', 'addExtraLineItem'] as const
  for (const call of calls) {
    say(simulator.messages[`vl.driver.${call}`])
    await new Promise(resolve => setTimeout(resolve, 20))
  }
  await app.services.saved()
  await startApp()
  simulator.control.start()
  simulator.control.refuse('addStop', { status: 502 })
  app.send(serverOff(), serverOn())
  const countOf = (name: string) => simulator.diary.filter(({ call }) => call === name).length
  await until(() => calls.every(countOf) && isSent())
  await app.services.saved()
  await startApp()
  await until(() => app.read(getPendingStops).some(({ key }) => key.startsWith('APP-')))
  expect(calls.map(countOf)).toEqual([1, 1, 1])
})

it('goods of another app come also when the session was lost', async () => {
  await serve()
  simulator.control.expireSessions()
  say(simulator.messages['vl.driver.addHolderMaterial'])
  await until(() => received('addHolderMaterial').length > 0)
})

const losePassword = async () => {
  simulator.control.expireSessions()
  await device.credentials.remove()
}
it.each<[string, () => unknown, () => unknown]>([
  [
    'with the next login, where nobody knows the password any more',
    losePassword,
    () => logIn(app, simulator),
  ],
  ['after a logout', logOut, logInToRoute],
  ['after a logout, though another driver has the phone then', logOut, changeDriver],
])('goods of another app come once, and to the route that was meant, %s', async (_, leaveSession, goOn) => {
  await serve()
  const goodsOf = () =>
    simulator.data.routes.map(each => each.holderMaterials.length + each.extraLineItems.length)
  const [before = 0, ...others] = goodsOf()
  await leaveSession()
  for (const [index, call] of (['addHolderMaterial', 'addExtraLineItem'] as const).entries()) {
    say(simulator.messages[`vl.driver.${call}`])
    await until(() => app.read(getHeldMessages).length > index)
  }
  // They are stored at once.
  await new Promise(resolve => setTimeout(resolve, 100))
  await startApp()
  await goOn()
  await until(() => received('addHolderMaterial', 'addExtraLineItem').length > 1 && isSettled())
  expect(goodsOf()).toEqual([before + 2, ...others])
})

it('what another app has delivered says nothing of a second visit', async () => {
  const [stop] = await drive('Duende', 'La Puerta')
  const [order] = stop.orders
  const [line] = order?.lineItems ?? []
  await arriveAndLook()
  await until(() => app.read(getRawLineItems)[line?.id ?? 0]?.actualSize1)
  const delivered = [{ number: order?.number, lineItems: [{ lineItemID: line?.lineItemID, actualSize1: 2 }] }]
  say({ action: 'vl.driver.deliverOrder', stopKey: stop.key, orders: JSON.stringify(delivered) })
  await until(() => line?.actualSize1 === 2 && isSent())
  leave()
  await until(isSent)
  say({ action: 'vl.driver.cloneStop', stopKey: stop.key, locationKey: stop.location?.key })
  const findClone = () => app.read(getPendingStops).find(({ key }) => key.startsWith('clone-'))
  await until(findClone)
  app.send(showPage('StopListPage'), arriveAtStop(findClone() as never))
  await until(() => app.read(getSelectedStop).actualArrival && hasRows())
  deliver()
  await until(isSettled)
  expect(line?.actualSize1).toBe(line?.plannedSize1)
})

it('who logs out is not logged in again by another app', async () => {
  await serve()
  say(simulator.messages['vl.driver.login'])
  // The app has it while the driver is still in.
  await new Promise(resolve => setTimeout(resolve, 50))
  await logOut()
  const filled: string[] = []
  const form = {
    setValue: (field: string) => filled.push(field),
    setError: () => {},
    submit: () => filled.push('!'),
  }
  app.send(checkIntegrationData(form as never))
  expect(filled).toEqual([])
  say(simulator.messages['vl.driver.login'])
  await until(() => filled.length > 0)
  expect(filled).toEqual(['username', 'password', '!'])
})

it('another app gives the stop up, and the driver is back at the list', async () => {
  await serve()
  const id = app.read(getSelectedStop).id
  say(simulator.messages['vl.driver.onPostArriveStop.succeeded'])
  await until(() => simulator.diary.some(({ call }) => call === 'undeliverStop'))
  expect(app.page()).toBe('StopListPage')
  expect(heard().at(-1)?.[0]).toBe('postReturnDelivery')
  expect(id).toBeTruthy()
})

it('another app gives the stop up after a logout, and the login stays on screen', async () => {
  await serve()
  await logOut()
  say(simulator.messages['vl.driver.onPostArriveStop.succeeded'])
  await until(() => app.read(getSelectedStop).id === undefined)
  expect(app.page()).toBe('LoginPage')
})

it.each<[string, boolean, IntegrationMessage]>([
  ['of an unknown kind', true, { action: 'vl.driver.dance' }],
  [
    'that passes for an action of the app',
    true,
    {
      action: 'constructor',
      type: LOAD,
      payload: { settings: { server: 'http://elsewhere' } },
    } as IntegrationMessage,
  ],
  ['without what it needs', true, { action: 'vl.driver.addStop' }],
  ['about another stop', true, { action: 'vl.driver.cancelOrder', stopKey: 'elsewhere', orderKey: '1' }],
  ['with a delivery elsewhere', false, { action: 'vl.driver.deliverOrder', stopKey: 'elsewhere' }],
  [
    'with no list where one belongs',
    true,
    { action: 'vl.driver.addExtraLineItem', extraLineItems: '{"a":1}' },
  ],
  ['with orders that are none', false, { action: 'vl.driver.addOrder', orders: '[null, 3' }],
  ['with numbers for texts', true, { action: 'vl.driver.deliverOrder', orders: 7 } as never],
])('a message %s changes nothing', async (_, isReported, message) => {
  await serve()
  const dump = vi.spyOn(app.services.reports, 'dumpMessage')
  const { key: stopKey } = app.read(getSelectedStop)
  const orders = app.read(getSelectedStopOrders)
  const server = app.read(getServer)
  const count = simulator.diary.length
  say({ stopKey, ...message })
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(app.read(getSelectedStopOrders)).toBe(orders)
  expect(simulator.diary).toHaveLength(count)
  expect(app.read(isLoggedIn)).toBe(true)
  expect(app.read(getServer)).toBe(server)
  expect(dump).toHaveBeenCalledTimes(isReported ? 1 : 0)
})
