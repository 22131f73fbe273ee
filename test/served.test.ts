import { describe, expect, it } from 'vitest'
import type { Stop } from '../simulator/records'
import { isConnected } from '../src/calls/connectivity/selectors'
import { redeliveryReasonsActions } from '../src/configuration/actions'
import { confirmOrder } from '../src/orders/confirmOrder'
import { getPushKey } from '../src/plugins/pushNotification/selectors'
import {
  announceAddStop,
  announceCloneStop,
  deliveryDetailActions,
  prepareFinishBulkArrive,
  selectBulkStop,
  selectStop,
  toggleStopTypeSelection,
} from '../src/route/actions'
import {
  getAllStops,
  getAllStopTypes,
  getBulkArriveStops,
  getPendingStops,
  getRawLineItems,
  getRawOrders,
  getStockFromActiveLineItems,
  getTotalAmount,
} from '../src/route/selectors'
import { pushNavigation } from '../src/ui/actions'
import { arriveWithGroup, prepareGroup } from '../src/workflow/bulkArrival'
import { addStopAt } from '../src/workflow/newStop/addStop'
import { arriveAtStop } from '../src/workflow/pages/stopList/arriveAtStop'
import { app, changePhone, route, simulator, startEachTestAnew, until } from './driverApp'
import {
  drive,
  edit,
  hasRows,
  isSent,
  isSettled,
  leave,
  logInToRoute,
  openNewOrder,
  reasonId,
  say,
  typeWater,
} from './visit'

// However a customer is served, and whatever happens meanwhile: the phone has what the office has.

startEachTestAnew()

const findOpen = (key?: string) =>
  app.read(getPendingStops).find(({ stopKeys }) => stopKeys.some(each => each === key))

async function arriveAt({ key }: Stop) {
  await until(() => findOpen(key) && isSettled())
  app.send(({ state }) =>
    getPendingStops(state)
      .filter(stop => stop.stopKeys.includes(key))
      .map(arriveAtStop),
  )
  await until(isSettled)
}
const latest = () => route().stops.at(-1) as Stop
const bringLater = () =>
  app.send(
    redeliveryReasonsActions.toggleReasonSelection(reasonId('UndeliverableCode', 'LATER')),
    redeliveryReasonsActions.finishItemSelecting(),
  )

/** At a customer's. Gives the stop at which the driver is then. */
const ways: Readonly<Record<string, () => Promise<Stop>>> = {
  alone: async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    await arriveAt(stop)
    return stop
  },
  'together with others': async () => {
    const [stop] = await drive('Duende', 'La Puerta', 'Palermo')
    app.send(
      ({ state }) => getPendingStops(state).slice(0, 2).map(selectBulkStop),
      prepareGroup,
      arriveWithGroup,
    )
    app.send(({ state }) => [
      pushNavigation('StopArrivalDetailsPage'),
      getBulkArriveStops(state).slice(0, 1).map(selectStop),
    ])
    await until(isSettled)
    return stop
  },
  'for two trucks': async () => {
    const [stop] = await drive('Trébol', 'La Puerta')
    await arriveAt(stop)
    return stop
  },
  'once more': async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    await arriveAt(stop)
    leave()
    await until(() => stop.actualDeparture && isSettled())
    app.send(selectStop(stop), announceCloneStop([stop.key]))
    await until(() => latest().key.startsWith('clone-'))
    await arriveAt(latest())
    return latest()
  },
  'later after all': async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    await arriveAt(stop)
    bringLater()
    await until(() => stop.redelivered)
    await arriveAt(latest())
    return latest()
  },
  'at a new stop': async () => {
    const { length } = await drive('Duende', 'La Puerta')
    app.send(addStopAt(simulator.data.locations.at(-1)?.id ?? 0))
    await until(() => app.page() === 'StopTypeSelectionPage')
    app.send(
      ({ state }) => toggleStopTypeSelection(Object.values(getAllStopTypes(state))[0]?.id ?? 0),
      announceAddStop(),
    )
    await until(() => route().stops.length > length)
    await arriveAt(latest())
    return latest()
  },
}

async function sell() {
  await openNewOrder()
  typeWater(2)
  app.send(confirmOrder)
  await until(() => app.page() !== 'AddOrderPage' && isSettled())
}

/** What happens then, until the stop is over. */
const events: Readonly<Record<string, (stop: Stop) => unknown>> = {
  'the office takes the visit away': async ({ key }) => {
    const keys = findOpen(key)?.stopKeys ?? []
    for (const stop of route().stops) if (keys.includes(stop.key)) simulator.control.removeStop(stop.id)
    await until(() => !findOpen(key))
  },
  'another app gives it up': ({ key }) =>
    say({ ...simulator.messages['vl.driver.onPostArriveStop.succeeded'], stopKey: key }),
  'another app adds an order, and all is brought later': async ({ key }) => {
    simulator.control.delay('fetchSkuId', 50)
    say({ ...simulator.messages['vl.driver.addOrder'], stopKey: key })
    await until(() => !isSent())
    bringLater()
  },
  'goods are counted without a network, of which the office takes some off': async ({ key, orders }) => {
    const [line, gone] = orders[0]?.lineItems ?? []
    app.phone.controls.setOnline(false)
    await until(() => !app.read(isConnected))
    if (line && gone) {
      app.send(pushNavigation('StopArrivalItemDetailsPage'), deliveryDetailActions.startItemChecking())
      await until(hasRows)
      for (const item of [line, gone]) edit(item, { quantity1: 1 })
      orders[0]?.lineItems.splice(1, 1)
    }
    leave()
    await until(() => !findOpen(key))
    app.phone.controls.setOnline(true)
    await until(isSettled)
    if (gone) expect(line?.actualSize1).toBe(1)
  },
}

const finishGroup = () => (app.page() === 'BulkArrivalPage' ? app.send(prepareFinishBulkArrive()) : undefined)

/** All that both phones should know. */
const view = () => ({
  stops: app
    .read(getAllStops)
    .map(({ key, actualArrival, actualDeparture, redeliveryStop, orders = [] }) => [
      key,
      Boolean(actualArrival),
      actualDeparture,
      redeliveryStop
        ? []
        : orders
            .flatMap(id => app.read(getRawOrders)[id]?.lineItems ?? [])
            .map(id => Number(app.read(getRawLineItems)[id]?.actualSize1 ?? 0)),
    ])
    .toSorted(),
  stock: app
    .read(getStockFromActiveLineItems)
    .map(({ id, stockSize1, stockSize2 }) => [id, Number(stockSize1 ?? 0), Number(stockSize2 ?? 0)])
    .toSorted(),
  money: app.read(getTotalAmount),
})

describe.each(Object.entries(ways))('who is served %s', (_, serve) => {
  it.each(Object.entries(events))('%s', async (_, happen) => {
    const stop = await serve()
    await until(() => app.read(getPushKey))
    await sell()
    await happen(stop)
    await until(() => !findOpen(stop.key) && isSettled())
    finishGroup()
    await until(() => app.page() !== 'BulkArrivalPage' && isSettled())
    // An answer may ask for the route.
    await new Promise(resolve => setTimeout(resolve, 20))
    await until(isSettled)
    const known = view()
    await changePhone()
    await logInToRoute()
    expect(known).toEqual(view())
  })

  it('the office completes the route as the driver leaves', async () => {
    await serve()
    simulator.control.delay('any', 15)
    simulator.control.completeRoute()
    leave()
    await until(isSettled)
    finishGroup()
    await until(() => app.page() === 'RouteLoadPage')
  })
})

it('what the office has nobody bring later costs nothing on any phone, also where whole stops are checked', async () => {
  simulator.control.configure({ detailLevel: 'STOP' })
  const [stop] = await drive('Duende', 'La Puerta')
  await arriveAt(stop)
  bringLater()
  await until(() => stop.redelivered && findOpen(latest().key) && isSettled())
  simulator.control.removeStop(latest().id)
  await until(() => app.read(getPendingStops).length === 1 && isSettled())
  const known = view()
  await changePhone()
  await logInToRoute()
  expect(view()).toEqual(known)
})
