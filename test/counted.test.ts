import { describe, expect, it } from 'vitest'
import type { LineItem, Stop } from '../simulator/records'
import { sumUpStop } from '../simulator/sizes'
import { isConnected } from '../src/calls/connectivity/selectors'
import { redeliveryReasonsActions } from '../src/configuration/actions'
import { registerPayments } from '../src/payments/changePayments'
import {
  announceCloneStop,
  deliveryDetailActions,
  prepareFinishBulkArrive,
  selectBulkStop,
  selectStop,
  syncRoute,
} from '../src/route/actions'
import {
  getPendingStops,
  getRawLineItems,
  getRawStops,
  getSelectedStopOrders,
  getTotalAmount,
  getTotalAmountOfSelectedStop,
  hasSplitPayments,
  isRouteDoubtful,
} from '../src/route/selectors'
import { shouldEnableDeliverButton } from '../src/stopService/beforeLeaving/goods'
import { checkRow } from '../src/stopService/items/checkRow'
import { openPayments } from '../src/stopService/items/registeredPayments'
import { deliveryDetailSelectors } from '../src/stopService/selectors'
import { pushNavigation, showPage } from '../src/ui/actions'
import { arriveWithGroup, prepareGroup } from '../src/workflow/bulkArrival'
import {
  app,
  changePhone,
  device,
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
  hasRows,
  isSettled,
  leave,
  linesOf,
  logInToRoute,
  reasonId,
  received,
  rowOf,
  say,
} from './visit'

// Whoever says how much it was, and whatever happens then: phone and office have the same, and the customer pays that.

startEachTestAnew()

const PLANNED = 8
const RAISED = 20
/** What a case of lager costs, and all that the customer has ordered. */
const CASE = 1342
const ALL = 24_252

const lager = (): LineItem => {
  const [item] = route().stops.flatMap(linesOf)
  if (!item) throw new Error('No lager')
  return item
}
const onPhone = () => app.read(getRawLineItems)[lager().id]

async function tell() {
  deliver()
  await until(isSettled)
  app.send(deliveryDetailActions.startItemChecking())
}

async function otherAppDelivers(actualSize1: number, isWhole = false) {
  const [{ key, orders } = { orders: [] }] = route().stops
  const count = isWhole ? { actualSize1 } : { lineItems: [{ lineItemID: lager().lineItemID, actualSize1 }] }
  say({
    action: 'vl.driver.deliverOrder',
    stopKey: key,
    orders: JSON.stringify([{ number: orders[0]?.number, ...count }]),
  })
  await until(() => received('sendLineItemList', 'sendOrderList').length > 0)
}

const check = () => app.send(checkRow(rowOf(lager())))
const countFewer = () => edit(lager(), { quantity1: 5 })
const refuse = () =>
  app.send(deliveryDetailActions.removeItem(rowOf(lager()), reasonId('ReasonCode', 'BROKEN')))

interface Word {
  readonly say: () => unknown
  /** How much it is by that. Without it, it goes by the plan. */
  readonly count?: number
  /** How much it is by what the office has heard. */
  readonly told?: number
}
const words: Readonly<Record<string, Word>> = {
  'nobody has said anything': { say: () => {} },
  'the driver ticks it': { say: check },
  'the driver counts fewer': { say: countFewer, count: 5 },
  'the driver refuses it': { say: refuse, count: 0 },
  'it is delivered': { say: tell, count: PLANNED, told: PLANNED },
  'it is ticked and delivered': { say: () => [check(), tell()].at(-1), count: PLANNED, told: PLANNED },
  'fewer are delivered': { say: () => [countFewer(), tell()].at(-1), count: 5, told: 5 },
  'none is delivered': { say: () => [refuse(), tell()].at(-1), count: 0, told: 0 },
  'none is delivered, and all after all': {
    say: async () => {
      refuse()
      await tell()
      check()
    },
    told: 0,
  },
  'another app delivers all': { say: () => otherAppDelivers(PLANNED), count: PLANNED, told: PLANNED },
  'another app delivers fewer': { say: () => otherAppDelivers(5), count: 5, told: 5 },
  'another app delivers fewer, and the driver has taken his own count back': {
    say: () => [edit(lager(), { quantity1: PLANNED }), check(), otherAppDelivers(5)].at(-1),
    count: 5,
    told: 5,
  },
}

async function raisePlan() {
  Object.assign(lager(), { plannedSize1: RAISED, totalPrice: RAISED * CASE })
  simulator.control.notify('STOP', 'UPDATE_STOP', route().stops[0]?.id ?? 0)
  await until(() => onPhone()?.plannedSize1 === RAISED)
}
async function openStop() {
  await until(() => onPhone())
  const [stop] = app.read(getPendingStops)
  app.send(pushNavigation('StopArrivalDetailsPage'), stop ? selectStop(stop) : [])
  await until(isSettled)
}
async function restart() {
  await app.services.saved()
  await startApp()
  await until(() => onPhone())
}
async function logInAgain() {
  await logOut()
  await logInToRoute()
}
async function goOnWithAnotherPhone() {
  await changePhone()
  await logInToRoute()
}

interface Event {
  readonly happen: readonly (() => Promise<void>)[]
  readonly isRaised?: boolean
  /** What the office hasn't heard is lost. */
  readonly isElsewhere?: boolean
}
const events: Readonly<Record<string, Event>> = {
  'the driver leaves': { happen: [] },
  'the office plans more': { happen: [raisePlan], isRaised: true },
  'the office plans more, and the app dies': { happen: [raisePlan, restart], isRaised: true },
  'the driver logs in again': { happen: [logInAgain, openStop] },
  'the driver logs in again, and the office plans more': {
    happen: [logInAgain, openStop, raisePlan],
    isRaised: true,
  },
  'another phone goes on': { happen: [goOnWithAnotherPhone, openStop], isElsewhere: true },
}

const isWorkedOut = () => onPhone()?.actualSize1 === PLANNED
async function serve({ say }: Word) {
  const [stop] = await drive('Duende')
  await arriveAndLook()
  await until(isWorkedOut)
  await say()
  await until(isSettled)
  return stop
}
async function goOn() {
  leave()
  await until(() => app.page() === 'StopListPage' && isSettled())
}
const serveAgain = (stop: Stop) => app.send(selectStop(stop), announceCloneStop([stop.key]))
const bringLater = () =>
  app.send(
    redeliveryReasonsActions.toggleReasonSelection(reasonId('UndeliverableCode', 'LATER')),
    redeliveryReasonsActions.finishItemSelecting(),
  )
const outcome = () => ({ phone: onPhone()?.actualSize1, office: lager().actualSize1 })

describe.each(Object.entries(words))('%s', (_, word) => {
  it.each(Object.entries(events))('%s', async (_, { happen, isRaised, isElsewhere }) => {
    await serve(word)
    for (const step of happen) await step()
    await until(isSettled)
    const counted = isElsewhere ? word.told : word.count
    const expected = counted ?? (isRaised ? RAISED : PLANNED)
    const price = app.read(getTotalAmountOfSelectedStop)
    await goOn()
    expect({ ...outcome(), price }).toEqual({
      phone: expected,
      office: expected,
      price: ALL + (expected - PLANNED) * CASE,
    })
  })

  it.each<[string, (stop: Stop) => unknown]>([
    [
      'the customer is served again',
      async stop => {
        await goOn()
        serveAgain(stop)
      },
    ],
    ['the goods are brought again later', bringLater],
  ])('%s', async (_, begin) => {
    const stop = await serve(word)
    await begin(stop)
    await until(() => app.read(getPendingStops).some(({ key }) => key !== stop.key) && isSettled())
    await arriveAndLook()
    await until(isSettled)
    await goOnWithAnotherPhone()
    await openStop()
    expect(app.read(hasSplitPayments)).toBe(false)
    const price = app.read(getTotalAmountOfSelectedStop)
    await goOn()
    expect({ ...outcome(), price }).toEqual({ phone: PLANNED, office: PLANNED, price: ALL })
  })

  it.each<[string, readonly (() => Promise<void>)[]]>([
    ['a group is left', []],
    ['the office plans more, and a group is left', [raisePlan]],
  ])('%s', async (_, happen) => {
    await drive('Duende', 'La Puerta')
    app.send(({ state }) => getPendingStops(state).map(selectBulkStop), prepareGroup, arriveWithGroup)
    await openStop()
    app.send(pushNavigation('StopArrivalItemDetailsPage'), deliveryDetailActions.startItemChecking())
    await until(() => hasRows() && isWorkedOut())
    await word.say()
    await until(isSettled)
    for (const step of happen) await step()
    app.send(showPage('BulkArrivalPage'), prepareFinishBulkArrive())
    await until(() => app.page() === 'StopListPage' && isSettled())
    const expected = word.count ?? (happen.length > 0 ? RAISED : PLANNED)
    expect(outcome()).toEqual({ phone: expected, office: expected })
  })
})

it.each([
  ['their lines', 'LINE_ITEM'],
  ['whole orders', 'ORDER'],
  ['whole stops', 'STOP'],
])(
  'what another app says of one order says nothing of the others, where %s are checked',
  async (_, detailLevel) => {
    simulator.control.configure({ detailLevel })
    await drive('Duende')
    arrive()
    await until(isSettled)
    await otherAppDelivers(5, detailLevel !== 'LINE_ITEM')
    await until(isSettled)
    const counts = () =>
      app
        .read(getSelectedStopOrders)
        .map(({ actualSize1, actualSize2, actualPickupSize1 }) => [
          actualSize1,
          actualSize2,
          actualPickupSize1,
        ])
    const before = counts()
    const price = app.read(getTotalAmountOfSelectedStop)
    await goOnWithAnotherPhone()
    await openStop()
    expect([counts(), app.read(getTotalAmountOfSelectedStop)]).toEqual([before, price])
  },
)

it('where deliveries are confirmed a tick is void when the office then plans more', async () => {
  simulator.control.configure({ confirmDeliveriesBeforeDepart: true })
  await drive('Duende')
  await arriveAndLook()
  app.send(Object.values(app.read(deliveryDetailSelectors.getGroups)).map(checkRow))
  expect(app.read(shouldEnableDeliverButton)).toBe(true)
  await raisePlan()
  expect(app.read(shouldEnableDeliverButton)).toBe(false)
  check()
  expect(app.read(shouldEnableDeliverButton)).toBe(true)
})

it('a tick takes back at once what another app has counted', async () => {
  await serve({ say: () => otherAppDelivers(5) })
  check()
  expect(app.read(getTotalAmountOfSelectedStop)).toBe(ALL)
})

it('a new plan counts also where whole orders are checked', async () => {
  simulator.control.configure({ detailLevel: 'ORDER' })
  await drive('Duende')
  await arriveAndLook()
  await raisePlan()
  expect(app.read(getTotalAmountOfSelectedStop)).toBe(ALL + (RAISED - PLANNED) * CASE)
  await goOn()
  expect(outcome().office).toBe(RAISED)
})

it.each(['LINE_ITEM', 'ORDER'])(
  'a count that the office corrects costs the same everywhere: %s',
  async detailLevel => {
    simulator.control.configure({ detailLevel })
    const [stop] = await drive('Duende')
    await arriveAndLook()
    await until(isSettled)
    edit(app.read(deliveryDetailSelectors.getItems)[0]?.entity as LineItem, { quantity1: 5 })
    await tell()
    await goOn()
    lager().actualSize1 = 7
    sumUpStop(stop)
    app.send(syncRoute())
    await until(() => onPhone()?.actualSize1 === 7)
    const total = app.read(getTotalAmount)
    await goOnWithAnotherPhone()
    expect(app.read(getTotalAmount)).toBe(total)
  },
)

it.each<[string, () => unknown]>([
  ['a stop', leave],
  ['a group', () => app.send(prepareFinishBulkArrive())],
])('%s that is left without a network has got what was planned then', async (visit, leave) => {
  await drive('Duende')
  if (visit === 'a stop') arrive()
  else app.send(({ state }) => getPendingStops(state).map(selectBulkStop), prepareGroup, arriveWithGroup)
  await until(isSettled)
  app.phone.controls.setOnline(false)
  await until(() => !app.read(isConnected))
  leave()
  await until(() => app.page() === 'StopListPage')
  const raised = raisePlan()
  app.phone.controls.setOnline(true)
  await raised
  await until(isSettled)
  expect({ ...outcome(), price: app.read(getTotalAmount) }).toEqual({
    phone: PLANNED,
    office: PLANNED,
    price: ALL,
  })
})

it('what a second visit has brought stays when the office removes the first', async () => {
  const first = await serve({ say: () => {} })
  bringLater()
  await until(() => first.redelivered && isSettled())
  await arriveAndLook()
  countFewer()
  await tell()
  simulator.control.removeStop(first.id)
  await until(() => !app.read(getRawStops)[first.id] && isSettled())
  expect(app.read(getTotalAmountOfSelectedStop)).toBe(ALL - 3 * CASE)
})

it.each<[string, (stop: Stop) => unknown, () => unknown]>([
  ['served again, after a reload', serveAgain, () => app.send(syncRoute())],
  [
    'served again, after a push',
    serveAgain,
    () => simulator.control.notify('STOP', 'ADD_STOP', route().stops.at(-1)?.id ?? 0),
  ],
  ['brought later, after a reload', bringLater, () => app.send(syncRoute())],
])(
  'what was counted and paid at a first visit says nothing of the second, made on another phone: %s',
  async (_, begin, learn) => {
    const stop = await serve({ say: () => [countFewer(), tell()].at(-1) })
    app.send(openPayments(), registerPayments)
    expect(app.read(hasSplitPayments)).toBe(true)
    if (begin === serveAgain) await goOn()
    // Else it would tell the office once more when it's back.
    await app.services.saved()
    const first = device
    await goOnWithAnotherPhone()
    if (begin === bringLater) await openStop()
    begin(stop)
    await until(() => app.read(getPendingStops).some(({ key }) => key !== stop.key) && isSettled())
    await app.services.saved()
    await changePhone(first)
    learn()
    await until(() => app.read(getPendingStops).some(({ key }) => key !== stop.key) && isSettled())
    await arriveAndLook()
    await until(isSettled)
    expect(app.read(hasSplitPayments)).toBe(false)
    const price = app.read(getTotalAmountOfSelectedStop)
    await goOn()
    expect({ ...outcome(), price }).toEqual({ phone: PLANNED, office: PLANNED, price: ALL })
  },
)

it('what is left at a stop still goes by the plan when the office moves an order to a new one', async () => {
  const stop = await serve({ say: () => {} })
  const moved = stop.orders.splice(-1)
  simulator.control.addStop()
  route()
    .stops.at(-1)
    ?.orders.push(...moved)
  await until(() => app.read(getPendingStops).length === 2 && isSettled())
  await raisePlan()
  await goOn()
  expect(outcome()).toEqual({ phone: RAISED, office: RAISED })
})

it('what was confirmed on one phone needs no second look on another', async () => {
  simulator.control.configure({ confirmDeliveriesBeforeDepart: true })
  await drive('Duende')
  await arriveAndLook()
  for (const row of app.read(deliveryDetailSelectors.getItems)) app.send(checkRow(row))
  countFewer()
  await tell()
  await goOnWithAnotherPhone()
  await openStop()
  expect(app.read(shouldEnableDeliverButton)).toBe(true)
  await goOn()
  expect(outcome()).toEqual({ phone: 5, office: 5 })
})

it('an order that the office takes off while deliveries are confirmed costs no more than some loads of the route', async () => {
  simulator.control.configure({ confirmDeliveriesBeforeDepart: true })
  const [stop] = await drive('Ancla')
  await arriveAndLook()
  await until(isSettled)
  app.send(checkRow(rowOf(linesOf(stop)[1])))
  stop.orders.splice(1, 1)
  sumUpStop(stop)
  simulator.control.notify('STOP', 'UPDATE_STOP', stop.id)
  await until(() => app.read(getSelectedStopOrders).length === stop.orders.length && isSettled())
  expect(app.read(isRouteDoubtful)).toBe(false)
})
