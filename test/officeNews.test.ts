import { beforeEach, describe, expect, it } from 'vitest'
import type { LineItem, Stop } from '../simulator/records'
import { sumUpStop } from '../simulator/sizes'
import { serverOff, serverOn } from '../src/calls/connectivity/actions'
import { confirmOrder } from '../src/orders/confirmOrder'
import { getLastSequence, getPushKey } from '../src/plugins/pushNotification/selectors'
import { deliveryDetailActions, selectBulkStop, selectStop, syncRoute } from '../src/route/actions'
import type { ItemRow } from '../src/route/itemChecking/rows'
import { getEntitySizes } from '../src/route/rules/sizes'
import {
  getAllLocationPendingPayments,
  getPendingStops,
  getRawLineItems,
  getRawManifests,
  getRawOrders,
  getRawStops,
  getSelectedStop,
  getSelectedStopKeys,
  getSelectedStopOrders,
  getSelectedStopSignatureById,
  getTotalAmount,
  getTotalAmountOfSelectedStop,
} from '../src/route/selectors'
import { checkRow } from '../src/stopService/items/checkRow'
import { getWithQuantities } from '../src/stopService/pages/items/reportedQuantities'
import { confirmSignature } from '../src/stopService/pages/signature/sign'
import type { RootState } from '../src/store/state'
import { consigneeStoppedSigning, pushNavigation, showPage } from '../src/ui/actions'
import { getNotification } from '../src/ui/notification/selectors'
import { arriveWithGroup, prepareGroup } from '../src/workflow/bulkArrival'
import { moveStop, saveOrder } from '../src/workflow/pages/stopList/stopOrder'
import {
  app,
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
  deliver,
  drive,
  edit,
  isSent,
  isSettled,
  leave,
  linesOf,
  logInToRoute,
  openNewOrder,
  reasonId,
  received,
  rowOf,
  say,
  typeWater,
} from './visit'

// What the office changes on the route while the driver serves a customer.

startEachTestAnew()

/** What a case costs, with the tax. */
const LAGER = 1342

const told = () => simulator.data.notifications
const isAllHandled = () => told().length > 0 && told().every(({ acknowledged }) => acknowledged)
const planned = () =>
  route()
    .stops.toSorted((a, b) => a.plannedSequenceNum - b.plannedSequenceNum)
    .map(({ id }) => id)
const countIn = (table: (state: RootState) => object) => Object.keys(app.read(table)).length
const listed = () => app.read(getPendingStops).map(({ id }) => id)

beforeEach(async () => {
  await drive('Duende', 'La Puerta', 'Ancla')
  await until(() => app.read(getPushKey))
})

describe('the list follows', () => {
  it.each<[string, () => void]>([
    ['', () => {}],
    [', though the push got lost and another comes', () => app.phone.controls.losePushes(true)],
  ])('a stop that is added, moved and removed%s', async (_, hinder) => {
    arrive()
    await until(isSent)
    const open = app.read(getSelectedStop)?.id
    hinder()
    const { id: added } = simulator.control.addStop()
    const last = route().stops.at(-2)?.id ?? 0
    simulator.control.moveStop(last, 1)
    app.phone.controls.losePushes(false)
    simulator.control.notify('ROUTE', 'ROUTE_PROJECTED_UPDATE', route().id)
    await until(() => listed().includes(added))
    await until(isAllHandled)
    expect(listed()).toEqual(planned())
    expect(app.read(getSelectedStop)?.id).toBe(open)
    expect(app.read(getRawStops)[open ?? 0]?.actualArrival).toBeTruthy()

    simulator.control.removeStop(added)
    await until(() => !listed().includes(added))
    await until(isAllHandled)
    expect(app.read(getLastSequence)).toBe(Math.max(...told().map(({ sequence }) => sequence)))
  })

  it.each([
    ['', () => {}],
    [
      ', though work still waits to be sent',
      async () => {
        simulator.control.delay('arriveStop', 1000)
        arrive()
        await logOut()
        await logInToRoute()
      },
    ],
  ])('all that changes while nobody is logged in%s', async (_, work) => {
    await work()
    await logOut()
    simulator.control.addStop()
    simulator.control.moveStop(route().stops.at(-1)?.id ?? 0, 1)
    route().manifests.pop()
    route().locationPendingPayments.pop()
    simulator.control.delay('ackNotificationMessages', 100)
    const countPriceLists = () =>
      simulator.requests.filter(({ call }) => call === 'fetchSkuPricesList').length
    const before = countPriceLists()
    await logInToRoute()
    await until(() => countIn(getAllLocationPendingPayments) === route().locationPendingPayments.length)
    expect(countIn(getRawManifests)).toBe(route().manifests.length)
    expect(listed()).toEqual(planned())
    await until(isSettled)
    expect(countPriceLists()).toBe(before + 1)
  })

  it('a stop that is removed while the route is on its way to the phone', async () => {
    await logOut()
    await app.services.saved()
    const { fetch } = device
    const fetchLate: typeof fetch = async (url, init) => {
      const answer = await fetch(url, init)
      if (String(url).includes('/ApplicationLoadDriver') && told().length === 0) {
        simulator.control.removeStop(route().stops.at(-1)?.id ?? 0)
        // The push is faster.
        await new Promise(resolve => setTimeout(resolve, 300))
      }
      return answer
    }
    await changePhone({ ...device, fetch: fetchLate })
    await logInToRoute()
    await until(isAllHandled)
    expect(listed()).toEqual(planned())
  })
})

it('the office hears of a new push key during the work, though the server fails at first, without a word', async () => {
  await app.services.saved()
  app.kill()
  await device.storage.write(new Map([['phoneId', 'another']]))
  simulator.control.refuse('updatePushKey', { status: 503 })
  await startApp()
  const tellings = () =>
    simulator.requests
      .filter(({ body }) => JSON.stringify(body) === '{"pushKey":"push-another"}')
      .map(({ status }) => status)
  await until(() => tellings().includes(503), 3000)
  arrive()
  await until(() => tellings().includes(200), 3000)
  expect(app.read(getNotification)).toBeUndefined()
})

it.each<[string, () => void]>([
  ['', () => {}],
  [' and adds a stop', () => simulator.control.addStop()],
])('when the office plans more for the customer%s, that is what is delivered and paid', async (_, change) => {
  await arriveAndLook()
  await until(() => isSent() && app.read(getSelectedStop).actualSize1)
  const [stop] = route().stops
  const lines = stop ? linesOf(stop) : []
  const [first] = lines
  const added = {
    ...first,
    id: simulator.data.nextId('lineItem'),
    key: 'new',
    lineItemID: 'new',
  } as (typeof lines)[number]
  stop?.orders[0]?.lineItems.push(added)
  Object.assign(first ?? {}, { plannedSize1: 20 })
  simulator.control.notify('STOP', 'UPDATE_STOP', stop?.id ?? 0)
  change()
  await until(isAllHandled)
  const delivered = () => [first, added].map(line => app.read(getRawLineItems)[line?.id ?? 0]?.actualSize1)
  expect(delivered()).toEqual([20, added.plannedSize1])
  leave()
  await until(() => stop?.actualDeparture && isSent())
  expect(delivered()).toEqual([first, added].map(line => line?.actualSize1))
  expect(app.read(getRawStops)[stop?.id ?? 0]?.actualSize1).toBe(stop?.actualSize1)
})

it('a stop is summed up in its own units, whichever order comes first', async () => {
  const [stop] = route().stops
  const sums = () => getEntitySizes(app.read(getRawStops)[stop?.id ?? 0] ?? {})
  const before = sums()
  // The next one has loose units only.
  stop?.orders.push(...stop.orders.splice(0, 1))
  simulator.control.notify('STOP', 'UPDATE_STOP', stop?.id ?? 0)
  await until(isAllHandled)
  expect(sums()).toEqual(before)
})

it.each<[string, (stop?: Stop) => void]>([
  ['a notice', stop => simulator.control.notify('STOP', 'UPDATE_STOP', stop?.id ?? 0)],
  ['a reload', () => app.send(syncRoute())],
])('cases of which the office has made bottles are no cases any more, after %s', async (_, tell) => {
  const [stop] = route().stops
  const [order] = stop?.orders ?? []
  for (const line of order?.lineItems ?? [])
    Object.assign(line, { plannedSize1: undefined, plannedSize2: 12 })
  if (stop) sumUpStop(stop)
  tell(stop)
  const lines = () => (order?.lineItems ?? []).map(({ id }) => app.read(getRawLineItems)[id])
  await until(() => lines().every(line => line?.plannedSize2 === 12))
  const records = [...lines(), app.read(getRawOrders)[order?.id ?? 0]]
  expect(records.map(record => record?.plannedSize1)).toEqual(records.map(() => 0))
})

it('what the office takes away from a stop is neither delivered nor paid', async () => {
  const [stop] = route().stops
  await arriveAndLook()
  await until(() => isSent() && app.read(getSelectedStop).actualSize1)
  const [gone] = stop?.orders.splice(1, 1) ?? []
  const price = app.read(getTotalAmountOfSelectedStop)
  simulator.control.notify('STOP', 'UPDATE_STOP', stop?.id ?? 0)
  await until(() => app.read(getSelectedStopOrders).every(({ id }) => id !== gone?.id))
  expect(app.read(getTotalAmountOfSelectedStop)).toBeLessThan(price)
  deliver()
  await until(isSettled)
  expect(simulator.received.every(({ status }) => status === 200)).toBe(true)
})

it('the office hears of the arrival also at a stop of another transport that it adds to a visit under way', async () => {
  const [stop, added] = route().stops
  if (!stop?.transport || !added) throw new Error('No stops')
  await arriveAndLook()
  await until(isSent)
  const trailer = { ...stop.transport, id: simulator.data.nextId('transport'), key: 'TRAILER' }
  Object.assign(added, { location: stop.location, transport: trailer })
  app.send(syncRoute())
  await until(() => app.read(getSelectedStopKeys).length === 2 && isSettled())
  deliver()
  leave()
  await until(() => app.page() === 'StopListPage' && isSettled())
  expect([added.actualArrival, added.actualDeparture]).toEqual([stop.actualArrival, stop.actualDeparture])
  expect(received('arriveStop')).toHaveLength(2)
})

describe('the customer signs', () => {
  it.each<[string, (stop: Stop) => void, cases: number]>([
    ['again when more is planned', stop => Object.assign(linesOf(stop)[0] ?? {}, { plannedSize1: 20 }), 25],
    ['again when goods are taken off', stop => stop.orders[0]?.lineItems.shift(), 5],
    ['once when nothing changes for him', () => simulator.control.addStop(), 13],
  ])('%s', async (_, change, cases) => {
    const [stop] = route().stops
    await arriveAndLook()
    await until(() => isSent() && app.read(getSelectedStop).actualSize1 === 13)
    app.send(consigneeStoppedSigning('data:image/png;base64,AAAA'), confirmSignature)
    if (stop) change(stop)
    simulator.control.notify('STOP', 'UPDATE_STOP', stop?.id ?? 0)
    await until(() => isAllHandled() && isSent() && app.read(getSelectedStop).actualSize1 === cases)
    expect(Boolean(app.read(getSelectedStopSignatureById))).toBe(cases === 13)
  })
})

it.each<[string, () => unknown]>([
  ['before', () => {}],
  ['after', deliver],
])('an order that the office adds %s the delivery is delivered and paid as any other', async (_, begin) => {
  const [stop] = route().stops
  const [order] = structuredClone(stop?.orders ?? [])
  const [line] = order?.lineItems ?? []
  if (!order || !line) throw new Error('No order')
  await arriveAndLook()
  begin()
  await until(isSettled)
  Object.assign(line, { id: simulator.data.nextId('lineItem'), key: 'newLine', lineItemID: 'newLine' })
  stop?.orders.push({ ...order, id: simulator.data.nextId('order'), key: 'new', lineItems: [line] })
  simulator.control.notify('STOP', 'UPDATE_STOP', stop?.id ?? 0)
  await until(() => app.read(getRawLineItems)[line.id]?.sku === line.sku.id && isSent())
  const price = app.read(getTotalAmountOfSelectedStop)
  leave()
  await until(() => stop?.actualDeparture && isSent())
  expect([line.actualSize1, app.read(getTotalAmount)]).toEqual([line.plannedSize1, price])
})

it('an order that was sold a moment ago stays one', async () => {
  await arriveAndLook()
  await openNewOrder()
  typeWater(2)
  app.send(confirmOrder)
  await until(() => isSent() && app.page() !== 'AddOrderPage')
  const sold = () => app.read(getSelectedStopOrders).filter(({ newOrder }) => newOrder)
  const [order] = sold()
  simulator.control.moveStop(route().stops.at(-1)?.id ?? 0, 1)
  await until(isAllHandled)
  expect(sold()).toMatchObject([{ id: order?.id, totalPrice: 800 }])
  expect(app.read(getSelectedStopOrders)).toHaveLength(route().stops[0]?.orders.length ?? 0)
})

it.each([
  ['before anybody has counted', () => {}, 20],
  [
    'after a count was taken back',
    (lager: LineItem) => {
      edit(lager, { quantity1: 6 })
      edit(lager, { quantity1: 8 })
    },
    20,
  ],
  ['after the delivery', deliver, 8],
  [
    'after another app has delivered it',
    async ({ lineItemID }: LineItem) => {
      const [
        {
          key,
          orders: [order],
        } = { orders: [] },
      ] = route().stops
      say({
        action: 'vl.driver.deliverOrder',
        stopKey: key,
        orders: JSON.stringify([{ number: order?.number, lineItems: [{ lineItemID, actualSize1: 8 }] }]),
      })
      await until(() => received('sendLineItemList').length > 0)
    },
    8,
  ],
  [
    'once the customer takes after all what was refused',
    async (lager: LineItem) => {
      app.send(deliveryDetailActions.removeItem(rowOf(lager)))
      deliver()
      await until(isSettled)
      app.send(deliveryDetailActions.startItemChecking())
      await until(() => getEntitySizes(rowOf(lager).entity).actualSize1 === 0)
      app.send(checkRow(rowOf(lager)))
    },
    20,
  ],
  [
    'after the delivery of what was checked',
    (lager: LineItem) => {
      app.send(checkRow(rowOf(lager)))
      deliver()
    },
    8,
  ],
])('a plan that the office raises %s means the same for both', async (_, check, quantity) => {
  const [stop] = route().stops
  const [lager] = stop?.orders[0]?.lineItems ?? []
  if (!stop || !lager) throw new Error('No lager')
  const onPhone = () => app.read(getRawLineItems)[lager.id]
  await arriveAndLook()
  await until(() => onPhone()?.actualSize1 === 8)
  await check(lager)
  await until(isSettled)
  const price = app.read(getTotalAmountOfSelectedStop)
  Object.assign(lager, { plannedSize1: 20, totalPrice: 20 * LAGER })
  simulator.control.notify('STOP', 'UPDATE_STOP', stop.id)
  await until(() => onPhone()?.plannedSize1 === 20)
  expect(app.read(getTotalAmountOfSelectedStop)).toBe(price + (quantity - 8) * LAGER)
  app.send(deliveryDetailActions.startItemChecking())
  await until(() => getEntitySizes(rowOf(lager).entity).plannedSize1 === 20)
  expect(app.read(getWithQuantities)(rowOf(lager) as ItemRow).actualSize1).toBe(quantity)
  leave()
  await until(() => stop.actualDeparture && isSent())
  expect([onPhone()?.actualSize1, lager.actualSize1]).toEqual([quantity, quantity])
})

it.each([
  ['told', deliver],
  ['only checked', () => {}],
])('who takes more pays what the office agrees on meanwhile, though it was %s', async (_, tell) => {
  const [stop] = route().stops
  const [lager] = stop?.orders[0]?.lineItems ?? []
  if (!stop || !lager) throw new Error('No lager')
  await arriveAndLook()
  edit(lager, { quantity1: 10 })
  tell()
  await until(isSettled)
  const price = app.read(getTotalAmountOfSelectedStop)
  Object.assign(lager, { plannedSize1: 10, totalPrice: 9 * LAGER })
  simulator.control.notify('STOP', 'UPDATE_STOP', stop.id)
  await until(() => app.read(getRawLineItems)[lager.id]?.plannedSize1 === 10)
  expect(app.read(getTotalAmountOfSelectedStop)).toBe(price - LAGER)
})

it('a tap on what was delivered by an old plan means the new one, in money too', async () => {
  const [stop] = route().stops
  const [lager] = stop?.orders[0]?.lineItems ?? []
  if (!stop || !lager) throw new Error('No lager')
  await arriveAndLook()
  deliver()
  await until(isSettled)
  Object.assign(lager, { plannedSize1: 20, totalPrice: 20 * LAGER })
  simulator.control.notify('STOP', 'UPDATE_STOP', stop.id)
  await until(() => app.read(getRawLineItems)[lager.id]?.plannedSize1 === 20)
  app.send(deliveryDetailActions.startItemChecking())
  await until(() => getEntitySizes(rowOf(lager).entity).plannedSize1 === 20)
  app.send(checkRow(rowOf(lager)))
  const price = app.read(getTotalAmountOfSelectedStop)
  leave()
  await until(() => stop.actualDeparture && isSent())
  expect([lager.actualSize1, app.read(getTotalAmount)]).toEqual([20, price])
})

it('what was counted reaches the office, though it completes the route while the list is on screen', async () => {
  const [lager] = route().stops.slice(0, 1).flatMap(linesOf)
  await arriveAndLook()
  edit(lager, { quantity1: 6 })
  await until(isSent)
  // Meanwhile the driver looks who comes next.
  const [customer, next] = app.read(getPendingStops)
  app.send(showPage('StopListPage'), selectStop(next))
  simulator.control.completeRoute()
  await until(isAllHandled)
  app.send(selectStop(customer))
  leave()
  await until(() => app.page() === 'RouteLoadPage' && isSent())
  expect(lager?.actualSize1).toBe(6)
})

it('a change of the route opens the list, but not while a customer is signing', async () => {
  const change = async () => {
    const { id } = simulator.control.addStop()
    simulator.control.notify('ROUTE', 'UPDATE', route().id)
    await until(() => listed().includes(id) && isAllHandled())
  }
  arrive()
  app.send(pushNavigation('FeedbackPage'))
  await change()
  expect(app.page()).toBe('FeedbackPage')

  leave()
  await until(() => app.page() === 'StopListPage' && isSent())
  expect(listed()).toHaveLength(3)
  app.send(pushNavigation('StopArrivalDetailsPage'))
  await change()
  expect(app.page()).toBe('StopListPage')
})

it("the phone's own parts hear of new arrival times too", async () => {
  const mirrored = () =>
    app.phone.controls.calls.filter(({ functionName }) => functionName === 'cleanAndTransferETAStops').length
  const before = mirrored()
  simulator.control.notify('ROUTE', 'ROUTE_PROJECTED_UPDATE', route().id)
  await until(isAllHandled)
  expect(mirrored()).toBeGreaterThan(before)
})

it('what could not be applied is asked for again, also after the app has died', async () => {
  simulator.control.refuse('fetchRouteDetails', { status: 500 }, Number.POSITIVE_INFINITY)
  const { id: added } = simulator.control.addStop()
  await until(() =>
    simulator.requests.some(({ call, status }) => call === 'fetchRouteDetails' && status === 500),
  )
  expect(told().some(({ acknowledged }) => acknowledged)).toBe(false)
  await app.services.saved()
  simulator.control.clearFaults()
  await startApp()
  await until(() => listed().includes(added))
  await until(isAllHandled)
})

it.each<[string, hinder: () => void, comeBack: () => void]>([
  [
    'a connection',
    () =>
      simulator.control.refuse('retrieveNotificationFromSequence', { status: 500 }, Number.POSITIVE_INFINITY),
    () => {
      simulator.control.clearFaults()
      app.send(serverOff(), serverOn())
    },
  ],
  // The next thing that the driver does opens it.
  ['a session', () => simulator.control.expireSessions(), arrive],
])('what could not be asked for is asked for again once there is %s', async (_, hinder, comeBack) => {
  hinder()
  const { id: added } = simulator.control.addStop()
  await until(() =>
    simulator.requests.some(
      ({ call, status = 0 }) => call === 'retrieveNotificationFromSequence' && status >= 400,
    ),
  )
  comeBack()
  await until(() => listed().includes(added))
})

it.each([
  ['the list', 'StopListPage', () => {}],
  [
    'the other stops of the group',
    'BulkArrivalPage',
    () => app.send(({ state }) => getPendingStops(state).map(selectBulkStop), prepareGroup, arriveWithGroup),
  ],
] as const)(
  'when the office removes the stop that is open, the driver is back at %s',
  async (_, page, begin) => {
    begin()
    arrive()
    const stop = app.read(getSelectedStop)
    await until(isSent)
    simulator.control.removeStop(stop?.id ?? 0)
    await until(isAllHandled)
    expect(listed()).not.toContain(stop?.id)
    expect([app.page(), app.read(getSelectedStop).id]).toEqual([page, undefined])
    expect(JSON.stringify(app.read(getNotification))).toContain('route.stop.removed')
  },
)

it('who serves a customer without a network hears that the office had called the visit off', async () => {
  const [stop] = route().stops
  app.phone.controls.setOnline(false)
  await arriveAndLook()
  deliver()
  leave()
  await until(() => !listed().includes(stop?.id ?? 0))
  const cancelCode = { id: reasonId('CancelCode', 'CLOSED') }
  const actualDeparture = new Date().toISOString()
  Object.assign(stop ?? {}, { cancelCode, canceled: true, actualDeparture, actualSequenceNum: 1 })
  app.phone.controls.setOnline(true)
  await until(() => JSON.stringify(app.read(getNotification))?.includes('driver.queue.write.failed'))
  expect(app.read(getRawStops)[stop?.id ?? 0]).toMatchObject({ cancelCode })
})

it("the driver's own order reaches the office, though it has removed one of the stops meanwhile", async () => {
  const [first, second, third] = planned()
  app.phone.controls.setOnline(false)
  app.send(moveStop(0, 2), saveOrder)
  simulator.control.removeStop(second ?? 0)
  app.phone.controls.setOnline(true)
  await until(isSettled)
  expect(planned()).toEqual([third, first])
})

it('what came under an old push key is no news under a new one', async () => {
  for (let count = 0; count < 3; count++) simulator.control.addStop()
  await until(isAllHandled)
  const oldKey = app.read(getPushKey)
  await logOut()
  await device.storage.write(new Map([['phoneId', 'another']]))
  await logIn(app, simulator)
  await until(() => app.read(getPushKey) !== oldKey && app.page() === 'StopListPage')
  app.phone.controls.resume()
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(app.read(getLastSequence)).toBe(0)
})
