import { describe, expect, it } from 'vitest'
import { makeLineItem } from '../simulator/factory'
import type { CallName } from '../simulator/operations'
import type { LineItem } from '../simulator/records'
import { sumUpStop } from '../simulator/sizes'
import { workHere } from '../src/app/threads/workHere'
import { requestApiCall } from '../src/calls/connectivity/actions'
import { requestPluginCall } from '../src/calls/phone/actions'
import { pushItem } from '../src/calls/queue/actions'
import { stopDelayReasonsActions } from '../src/configuration/actions'
import { getStopDelayTypes } from '../src/configuration/selectors'
import { submitHosCountdownEvent } from '../src/driver/actions'
import { getStatus } from '../src/driver/selectors'
import { confirmEndOfDuty, countDownToHosEvent, endRunningEvent, startDuty } from '../src/hours/hosEvents'
import { READ_ITEM_QR_CODE } from '../src/login/qrcode/actions'
import { buildInfo } from '../src/platform/buildInfo'
import {
  GPS,
  GPS_GET_ACCURATE_POSITION_FUNCTION,
  QRCODE,
  QRCODE_SCAN_FUNCTION,
  WAZE,
} from '../src/platform/phone/calls'
import {
  ADD_ORDER,
  ARRIVE_STOP,
  checkPricesAfterToggleItem,
  createNewConsignedSkus,
  deliveryDetailActions,
  payPendingCredit,
  receivedConsignedSKU,
  selectDocumentDelivery,
  selectStop,
  UNDELIVER_STOP,
} from '../src/route/actions'
import {
  getActiveOrders,
  getItemsRemainingOnEquipmentBySku,
  getPendingStops,
  getRawStops,
  getSelectedStop,
  getSelectedStopKeys,
  getSelectedStopLineItems,
  getSelectedStopOrders,
  getStockFromActiveLineItems,
} from '../src/route/selectors'
import { setFeatureToggles } from '../src/session/featureToggle/actions'
import { LOGIN } from '../src/session/security/actions'
import { isLoggedIn } from '../src/session/security/selectors'
import { navigateToSelectedStop } from '../src/stopService/arrival/directions'
import { getSummaryDifferencesForReport } from '../src/stopService/departure/differencesReport'
import { checkRow } from '../src/stopService/items/checkRow'
import { deliveryDetailSelectors } from '../src/stopService/selectors'
import { pushNavigation, updateHosTimer } from '../src/ui/actions'
import {
  getStartDutyPopupVisible,
  hosCountdownPopupSelectors,
  startHOSPopUpSelectors,
} from '../src/ui/selectors'
import {
  app,
  changePhone,
  clock,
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
  groupOf,
  hasRows,
  isSent,
  isSettled,
  leave,
  linesOf,
  reasonId,
  received,
  rowOf,
  skuNamed,
  startService,
} from './visit'

const MINUTE = 60_000

startEachTestAnew()

const totals = () => app.read(getSelectedStopOrders).map(({ totalPrice }) => totalPrice)

/** What a case costs, with the tax. */
const LAGER = 1342
const COLA_GLASS = 854

const VISIT = ['arriveStop', 'startService', 'sendLineItemList', 'sendOrderList', 'departStop'] as const
const callsOfVisit = () => received(...VISIT).map(({ call }) => call)

describe('a visit', () => {
  it('reaches the office as it was, though there was no network', async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    const [lager, colaGlass, keg, ice, empties] = linesOf(stop)
    app.phone.controls.setOnline(false)
    await arriveAndLook()
    clock.ahead += 5 * MINUTE
    startService()
    edit(lager, { quantity1: 6, reason1: reasonId('ReasonCode', 'TOO_MUCH') })
    edit(colaGlass, { quantity1: 7, reason1: reasonId('ReasonCode', 'EXTRA') })
    app.send(deliveryDetailActions.removeItem(groupOf(stop.orders[1]?.id), reasonId('ReasonCode', 'BROKEN')))
    app.send(deliveryDetailActions.validateItem(rowOf(empties)))
    expect(app.page()).toBe('StopArrivalItemDetailsPage')
    deliver()
    expect(app.page()).toBe('StopArrivalDetailsPage')
    clock.ahead += 10 * MINUTE
    leave()
    await until(() => app.page() === 'StopListPage')
    expect(app.read(getSelectedStop)).toEqual({})
    expect(received(...VISIT)).toEqual([])

    clock.ahead += 60 * MINUTE
    app.phone.controls.setOnline(true)
    await until(isSent)
    expect(callsOfVisit()).toEqual(['arriveStop', 'startService', 'sendLineItemList', 'departStop'])
    const minutesAgo = (time = '') => Math.round((clock.now() - Date.parse(time)) / MINUTE)
    expect([stop.actualArrival, stop.actualService, stop.actualDeparture].map(minutesAgo)).toEqual([
      75, 70, 60,
    ])
    expect([lager, colaGlass, keg, ice, empties]).toMatchObject([
      { actualSize1: 6, shortReasonCode: { id: reasonId('ReasonCode', 'TOO_MUCH') } },
      { actualSize1: 7, overReasonCode: { id: reasonId('ReasonCode', 'EXTRA') } },
      { actualSize2: 0, shortReasonCode: { id: reasonId('ReasonCode', 'BROKEN') } },
      { actualSize2: 0 },
      { actualPickupSize1: 7 },
    ])
  })

  it.each<[string, (lager?: LineItem) => void, readonly CallName[], number]>([
    ['nothing was checked', () => {}, ['arriveStop', 'departStop'], 8],
    [
      'an edit was never delivered',
      lager => edit(lager, { quantity1: 6 }),
      ['arriveStop', 'sendLineItemList', 'departStop'],
      6,
    ],
    [
      'an edit came after the delivery',
      lager => {
        deliver()
        edit(lager, { quantity1: 5 })
      },
      ['arriveStop', 'sendLineItemList', 'sendLineItemList', 'departStop'],
      5,
    ],
  ])('is complete when %s', async (_, check, calls, quantity) => {
    const [stop] = await drive('Duende', 'La Puerta')
    const [lager] = linesOf(stop)
    await arriveAndLook()
    check(lager)
    leave()
    await until(() => stop.actualDeparture && isSent())
    expect(callsOfVisit()).toEqual(calls)
    expect(lager?.actualSize1).toBe(quantity)
  })

  it('that was begun on another phone counts as delivered as planned', async () => {
    const arrived = route().stops.find(({ location }) => location?.description.includes('Duende'))
    Object.assign(arrived ?? {}, { actualArrival: new Date().toISOString() })
    await drive('Duende', 'La Puerta')
    app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
    await until(() => app.read(getSelectedStop).actualSize1 === 8 + 5)
  })

  it('goes on where it was when the app dies in the middle', async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    const [lager, colaGlass] = linesOf(stop)
    await arriveAndLook()
    edit(lager, { quantity1: 6 })
    app.send(
      deliveryDetailActions.changeItemBeingEdited(rowOf(colaGlass)),
      pushNavigation('EditItemDetailsPage'),
    )
    const pages = app.pages()
    await app.services.saved()
    await startApp()
    await until(hasRows)
    expect(app.pages()).toBe(pages)
    expect(app.read(deliveryDetailSelectors.getItemOrGroupBeingEdited)).toMatchObject({
      entity: { id: colaGlass?.id },
    })
    expect(totals()[0]).toBe(6 * LAGER + 5 * COLA_GLASS)
    leave()
    await until(() => stop.actualDeparture)
    expect([lager?.actualSize1, colaGlass?.actualSize1]).toEqual([6, 5])
  })

  it('goes on with what was counted after a new login', async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    const [lager, colaGlass] = linesOf(stop)
    await arriveAndLook()
    edit(lager, { quantity1: 6 })
    await logOut()
    await logIn(app, simulator)
    await until(() => app.page() === 'StopListPage')
    await until(() => app.read(getPendingStops)[0]?.actualSize1 === 6 + 5)
    app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
    leave()
    await until(() => stop.actualDeparture && isSent())
    expect([lager?.actualSize1, colaGlass?.actualSize1]).toEqual([6, 5])
  })

  it('goes on with what was counted on another phone', async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    const [lager, colaGlass] = linesOf(stop)
    await arriveAndLook()
    edit(lager, { quantity1: 6 })
    deliver()
    await until(() => lager?.actualSize1 === 6 && isSent())
    await changePhone()
    await logIn(app, simulator)
    await until(() => app.read(getPendingStops).length > 0)
    app.send(
      ({ state }) => getPendingStops(state).slice(0, 1).map(selectStop),
      deliveryDetailActions.startItemChecking(),
    )
    await until(hasRows)
    edit(colaGlass, { quantity1: 4 })
    leave()
    await until(() => stop.actualDeparture && isSent())
    expect([lager?.actualSize1, colaGlass?.actualSize1]).toEqual([6, 4])
  })

  it('costs what it did after a new login, where only whole orders are known', async () => {
    simulator.control.configure({ detailLevel: 'ORDER' })
    const [stop] = await drive('Duende', 'La Puerta')
    await arriveAndLook()
    const planned = totals()
    await until(isSent)
    await logOut()
    await logIn(app, simulator)
    await until(() => app.page() === 'StopListPage')
    app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
    await until(() => app.read(getSelectedStopOrders)[0]?.actualSize1 === 8 + 5)
    leave()
    await until(() => stop.actualDeparture && isSent())
    app.send(selectStop(stop))
    expect(totals()).toEqual(planned)
  })

  it('counts as delivered as planned, also when the app dies right after the arrival', async () => {
    await drive('Duende', 'La Puerta')
    await app.services.saved()
    await startApp({ runActionJob: () => new Promise(() => {}) })
    arrive()
    await app.services.saved()
    await startApp()
    await until(() => app.read(getSelectedStop).actualSize1 === 8 + 5)
  })

  it('is told in its order, however long the quantities take', async () => {
    const { runActionJob } = workHere(fetch, clock, buildInfo)
    await drive('Duende', 'La Puerta')
    await app.services.saved()
    await startApp({
      runActionJob: async (...job) => {
        await new Promise(resolve => setTimeout(resolve, 100))
        return runActionJob(...job)
      },
    })
    arrive()
    await new Promise(resolve => setTimeout(resolve, 50))
    deliver()
    leave()
    await until(() => callsOfVisit().length === 3 && isSent())
    expect(callsOfVisit()).toEqual(['arriveStop', 'sendLineItemList', 'departStop'])
  })

  it('is told once, also while the driver is at another customer too', async () => {
    const [first, second] = await drive('Duende', 'La Puerta')
    await arriveAndLook()
    edit(linesOf(first)[0], { quantity1: 6 })
    app.send(({ state, now: actualArrival }) => {
      const stop = getPendingStops(state).find(({ id }) => id === second.id)
      if (!stop) throw new Error('No second stop')
      return [
        selectStop(stop),
        pushItem('arriveStop', { routeId: route().id, stopKeys: stop.stopKeys, actualArrival }, ARRIVE_STOP),
      ]
    })
    await until(() => app.read(getSelectedStop).actualSize1)
    edit(linesOf(second)[0], { quantity1: 1 })
    deliver()
    leave()
    await until(() => second.actualDeparture && isSent())
    expect(callsOfVisit()).toEqual(['arriveStop', 'arriveStop', 'sendLineItemList', 'departStop'])
    app.send(selectStop(first))
    leave()
    await until(() => first.actualDeparture && isSent())
    expect(callsOfVisit().slice(4)).toEqual(['sendLineItemList', 'departStop'])
    expect([first, second].map(stop => linesOf(stop)[0]?.actualSize1)).toEqual([6, 1])
  })

  it('at a customer of two trucks is one', async () => {
    const [first, second] = await drive('Trébol')
    await arriveAndLook()
    edit(linesOf(second).at(0), { quantity1: 1 })
    leave()
    await until(() => first.actualDeparture && second.actualDeparture)
    expect(received('arriveStop')).toHaveLength(2)
    expect(linesOf(second)[0]?.actualSize1).toBe(1)
    expect(Object.values(app.read(getRawStops)).map(({ id, actualSize1 }) => [id, actualSize1])).toEqual(
      [first, second].map(({ id, actualSize1 }) => [id, actualSize1]),
    )
  })
})

it.each([
  400,
  // Although the session works.
  403,
])('shows a stop as the office has it, once that refused the departure for good with a %i', async status => {
  const [stop] = await drive('Duende', 'La Puerta')
  simulator.control.refuse('departStop', { status }, Number.POSITIVE_INFINITY)
  await arriveAndLook()
  leave()
  await until(() => app.read(getRawStops)[stop.id]?.actualDeparture)
  await until(() => isSent() && !app.read(getRawStops)[stop.id]?.actualDeparture)
  expect(app.read(getRawStops)[stop.id]?.actualArrival).toBeTruthy()
})

describe('at a stop', () => {
  it('the price follows each check, and starts from what was planned', async () => {
    // By the piece, as where the office has no rules for bills.
    simulator.data.lookups.BillingAppliedRule = []
    for (const item of route().stops.flatMap(linesOf)) item.unitPrice = undefined
    const [stop] = await drive('Duende', 'La Puerta')
    const [lager] = linesOf(stop)
    await arriveAndLook()
    const planned = 8 * LAGER + 5 * COLA_GLASS
    const { removeItem, validateItem } = deliveryDetailActions
    const prices = [
      () => edit(lager, { quantity1: 6 }),
      () => edit(lager, { quantity1: 4 }),
      () => app.send(checkPricesAfterToggleItem(rowOf(lager)), validateItem(rowOf(lager))),
      () => app.send(removeItem(rowOf(lager))),
      () => app.send(removeItem(groupOf(stop.orders[0]?.id))),
    ].map(check => {
      check()
      return totals()[0]
    })
    expect(prices).toEqual([planned - 2 * LAGER, planned - 4 * LAGER, planned, planned - 8 * LAGER, 0])
  })

  it.each([false, true])(
    'what was refused and is taken after all costs its price at once (%s)',
    async mustConfirm => {
      simulator.control.configure({ confirmDeliveriesBeforeDepart: mustConfirm })
      const [stop] = await drive('Duende', 'La Puerta')
      const [lager, colaGlass] = linesOf(stop)
      await arriveAndLook()
      const planned = 8 * LAGER + 5 * COLA_GLASS
      edit(colaGlass, { quantity1: 4 })
      app.send(deliveryDetailActions.removeItem(rowOf(lager), reasonId('ReasonCode', 'BROKEN')))
      deliver()
      await until(() => lager?.actualSize1 === 0 && isSent())
      expect(totals()[0]).toBe(4 * COLA_GLASS)
      await until(hasRows)
      app.send(checkRow(rowOf(lager)))
      expect(totals()[0]).toBe(8 * LAGER + 4 * COLA_GLASS)
      app.send(checkRow(rowOf(colaGlass)))
      expect(totals()[0]).toBe(planned)
      leave()
      await until(() => stop.actualDeparture && isSent())
      expect(lager?.actualSize1).toBe(mustConfirm ? 0 : 8)
      expect(app.read(getActiveOrders).find(({ id }) => id === stop.orders[0]?.id)?.totalPrice).toBe(
        mustConfirm ? 0 : planned,
      )
    },
  )

  it('an order that is counted as a whole costs its share, as does each line, though the rules price only products', async () => {
    simulator.control.configure({ detailLevel: 'ORDER' })
    const [stop] = await drive('Duende', 'La Puerta')
    await arriveAndLook()
    edit(stop.orders[0], { quantity1: 12 })
    expect(totals()[0]).toBeCloseTo(((8 * LAGER + 5 * COLA_GLASS) * 12) / 13, 2)
    deliver()
    await until(isSettled)
    const [lager] = app.read(getSelectedStopLineItems)
    expect(lager?.totalPrice).toBeCloseTo((8 * LAGER * 12) / 13)
  })

  it('an order that is refused as a whole costs nothing, though the office adds goods to it', async () => {
    simulator.control.configure({ detailLevel: 'ORDER' })
    const [stop] = await drive('Duende')
    await arriveAndLook()
    const [order] = stop.orders
    app.send(deliveryDetailActions.removeItem(rowOf(order)))
    order?.lineItems.push(makeLineItem(simulator.data, { sku: skuNamed('Ice'), plannedSize1: 5 }))
    sumUpStop(stop)
    simulator.control.notify('STOP', 'UPDATE_STOP', stop.id)
    await until(() => app.read(getSelectedStopOrders)[0]?.lineItems?.length === order?.lineItems.length)
    expect(totals()[0]).toBe(0)
  })

  it('each unit of an order that is counted as a whole has its own price, and its product if it has but one', async () => {
    simulator.control.configure({ detailLevel: 'ORDER' })
    const [stop] = await drive('La Puerta')
    await arriveAndLook()
    // Four cases and three bottles of cola, three cases of grapefruit and six of water.
    edit(stop.orders[0], { quantity1: 12, quantity2: 1 })
    expect(totals()[0]).toBeCloseTo(((4 * 793 + 3 * 671 + 6 * 488) * 12) / 13 + 793 / 6, 2)
    edit(stop.orders[0], { quantity1: 13, quantity2: 1 })
    deliver()
    await until(isSettled)
    expect(app.read(getSelectedStopLineItems).map(line => [line.actualSize1, line.actualSize2])).toEqual([
      [4, 1],
      [3, 0],
      [6, 0],
    ])
  })

  it.each(['ORDER', 'STOP'])(
    'what is delivered is no longer on the truck at the level %s',
    async detailLevel => {
      simulator.control.configure({ detailLevel })
      const [stop] = await drive('Duende', 'La Puerta')
      const [lager] = linesOf(stop)
      const getLeft = () =>
        app.read(getStockFromActiveLineItems).find(({ id }) => id === lager?.sku.id)?.stockSize1 ?? 0
      const before = getLeft()
      arrive()
      await until(() => getLeft() === before - 8)
      // A stop as a whole is delivered, or given up.
      if (detailLevel === 'STOP') return
      await until(hasRows)
      app.send(deliveryDetailActions.removeItem(rowOf(stop.orders[0])))
      deliver()
      await until(() => getLeft() === before)
    },
  )

  it('the driver finds a product, and sees what changed hands', async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    const [lager] = linesOf(stop)
    await arriveAndLook()
    app.send(deliveryDetailActions.changeFilter(lager?.sku.description?.toLowerCase() ?? ''))
    const found = app.read(deliveryDetailSelectors.getGroups).flatMap(({ visibleItems }) => visibleItems)
    expect(found.map(({ entity }) => entity.id)).toEqual([lager?.id])

    edit(lager, { quantity1: 6, quantity2: 1 })
    deliver()
    await until(() => app.read(getSummaryDifferencesForReport)[0]?.totalCollectedSize2)
    expect(app.read(getSummaryDifferencesForReport)).toMatchObject([
      {
        differences: [
          { plannedConverted: 8 * 12, collectedSize1: 6, collectedSize2: 1 },
          { collectedSize1: 5 },
        ],
        totalPlannedSize1: 13,
        totalCollectedConverted: 6 * 12 + 1 + 5 * 12,
      },
      {},
    ])
    // A bottle for each full one, by the case, beside the 7 cases that were collected.
    const getEmpties = () =>
      app.read(getItemsRemainingOnEquipmentBySku).filter(({ description }) => description?.includes('Empty'))
    await until(() => getEmpties().length > 0)
    expect(getEmpties()).toMatchObject([{ plannedSize1: 7, plannedSize2: 6 * 12 }, { plannedSize1: 5 * 12 }])
  })

  it('a scanned code checks the one item that it names', async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    const [lager] = linesOf(stop)
    await arriveAndLook()
    app.phone.controls.setNextScan(lager?.sku.key ?? '')
    app.send(requestPluginCall(QRCODE, QRCODE_SCAN_FUNCTION, { prompt: 'Scan' }, READ_ITEM_QR_CODE))
    const getChecks = () => app.read(deliveryDetailSelectors.getCurrentValidations)
    await until(() => Object.keys(getChecks()).length > 0)
    expect(getChecks()).toEqual({ [`LINE_ITEM_${lager?.id}`]: true })
  })

  it('a new order counts as delivered as soon as it is made', async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    await arriveAndLook()
    const sku = linesOf(stop)[0]?.sku.id ?? 0
    const order = {
      id: 1,
      key: 'new-order',
      number: 'N1',
      newOrder: true,
      lineItems: [{ id: 1, key: 'new-item', sku: { id: sku }, plannedSize1: 2 }],
      plannedSize1: 2,
    }
    const at = { routeId: route().id, stopId: stop.id, stopKey: stop.key, orderWithKeyEnabled: true }
    app.send(pushItem('addOrder', { ...at, order, keepInPage: true }, ADD_ORDER))
    await until(() => stop.orders.at(-1)?.actualSize1 && isSent())
    expect(stop.orders.at(-1)).toMatchObject({
      key: 'new-order',
      actualSize1: 2,
      lineItems: [{ actualSize1: 2 }],
    })
  })

  const SETTLED = [
    'departStop',
    'undeliverStop',
    'resolvePendingPayment',
    'sendDocument',
    'addConsignedSku',
    'resolveConsignedSku',
  ] as const
  const settled = () => received(...SETTLED).map(({ call }) => call)

  /** The customer pays an old bill and takes a document. */
  async function settleAtFirstStop() {
    const documents = [{ id: 7, documentDescription: 'Contract', documentNumber: '7' }]
    for (const stop of route().stops) stop.stopDocuments = documents
    const [stop] = await drive('Duende', 'Ancla')
    await arriveAndLook()
    const payment = route().locationPendingPayments.find(({ location }) => location.id === stop.location?.id)
    app.send(payPendingCredit(payment?.id ?? 0, 500), selectDocumentDelivery('stopDocument', 7))
    return stop
  }

  it('what was recorded there goes out with it, and once', async () => {
    await settleAtFirstStop()
    leave()
    await until(() => settled().length === 3)
    expect(settled()).toEqual(['departStop', 'resolvePendingPayment', 'sendDocument'])

    await until(() => app.page() === 'StopListPage')
    arrive()
    const [loan] = route().consignedSkus
    const crate = { id: loan?.sku.id ?? 0 }
    app.send(receivedConsignedSKU({ id: loan?.id ?? 0, actualSize1: 4 }), ({ state }) =>
      createNewConsignedSkus(getSelectedStop(state).id ?? 0, {
        [crate.id]: { id: crate.id, sku: crate, actualSize1: 3, dateConsigned: new Date().toISOString() },
      }),
    )
    leave()
    await until(() => isSent() && settled().length > 5)
    expect(settled().slice(3)).toEqual([
      'departStop',
      'addConsignedSku',
      'resolveConsignedSku',
      'sendDocument',
    ])
    expect(route().consignedSkus.at(-1)).toMatchObject({ sku: crate, actualSize1: 3 })
    expect(loan).toMatchObject({ actualSize1: 4, amountReceived: 1000 })
  })

  it('debts are settled even if nothing was delivered', async () => {
    const stop = await settleAtFirstStop()
    app.send(({ state, now: actualDeparture }) =>
      pushItem(
        'undeliverStop',
        {
          routeId: route().id,
          stopKeys: getSelectedStopKeys(state),
          actualDeparture,
          undeliverableCodeId: 1,
        },
        UNDELIVER_STOP,
      ),
    )
    await until(() => app.page() === 'StopListPage' && isSent())
    expect(settled()).toEqual(['undeliverStop', 'resolvePendingPayment'])
    expect(stop.returned).toBe(true)
  })

  it.each([
    [15, false],
    [16, true],
  ])('an arrival %i minutes late has to be explained: %s', async (minutes, isAsked) => {
    simulator.control.configure({ stopAskDelayGreaterThan: 15 })
    const [stop] = await drive('Duende', 'La Puerta')
    await until(() => app.read(getStopDelayTypes).length > 0)
    clock.ahead = Date.parse(stop.plannedArrival ?? '') - Date.now() + minutes * MINUTE
    arrive()
    expect(app.page()).toBe(isAsked ? 'StopDelayReasonSelectionPage' : 'StopArrivalItemDetailsPage')
    if (!isAsked) return
    const [reason] = app.read(getStopDelayTypes)
    app.send(
      stopDelayReasonsActions.toggleReasonSelection(reason?.id ?? 0),
      stopDelayReasonsActions.finishItemSelecting(),
    )
    expect(app.page()).toBe('StopArrivalItemDetailsPage')
    await until(() => received('sendRouteDelay').length > 0)
    expect(received('sendRouteDelay')[0]?.body).toMatchObject({
      stop: { id: stop.id },
      delayMinutes: minutes,
      delayType: 'STOP',
    })
  })

  it('the position of each event is sent as far as it can be used', async () => {
    await drive('Duende', 'La Puerta')
    arrive()
    await until(() => received('sendStopGeolocation').length > 0)
    const fix = { latitude: -34.9, longitude: -56.1, provider: 'fused', timestamp: Date.now() }
    const read = (data: object) => {
      app.phone.controls.answerNext(GPS, GPS_GET_ACCURATE_POSITION_FUNCTION, {
        status: 'succeeded',
        data: { ...fix, ...data },
      })
      startService()
    }
    read({ latitude: 0 })
    read({ timestamp: Date.now() + 6 * MINUTE })
    read({ timestamp: Date.now() + 4 * MINUTE })
    const sent = () => received('sendStopServiceGeolocation').map(({ body }) => body)
    await until(() => sent().length > 0)
    app.send(setFeatureToggles({ gpsProviders: false }))
    for (const provider of ['fused', 'PASSIVE', 'GPS', 'SATELLITE', undefined]) read({ provider })
    await until(() => isSent() && sent().length > 5)
    expect(sent()).toMatchObject(
      ['FUSED', 'GPS', 'NETWORK', 'GPS', 'NETWORK', 'NETWORK'].map(serviceMobileGPSProvider => ({
        serviceMobileGPSProvider,
        serviceLatitude: -34.9,
        serviceAccuracyMeters: 0,
      })),
    )
  })

  it('the way there is left to the navigation app', async () => {
    const [stop] = await drive('Duende', 'La Puerta')
    const { latitude, longitude } = stop.location ?? {}
    app.send(selectStop(stop), navigateToSelectedStop)
    const getCall = () => app.phone.controls.calls.find(({ service }) => service === WAZE)
    await until(getCall)
    expect(getCall()?.args).toMatchObject({ destinationLocation: { lat: latitude, lng: longitude } })
  })

  it('the last one may be the destination', async () => {
    route().lastStopIsDestination = true
    await drive('La Puerta')
    await arriveAndLook()
    leave()
    await until(() => received('arriveDestination').length > 0)
    expect(received('departStop', 'arriveDestination').map(({ call }) => call)).toEqual([
      'departStop',
      'arriveDestination',
    ])
  })
})

describe('the working hours', () => {
  const message = () => {
    const { notice } = app.read(({ notification }) => notification)
    return notice?.props && 'id' in notice.props ? notice.props.id : undefined
  }
  const isCountingDown = () => app.read(hosCountdownPopupSelectors.isVisible)

  it.each([
    ['should', false],
    ['must', true],
  ])('lunch begins after a countdown, and %s last', async (_, forceLunchTime) => {
    for (const type of simulator.data.lookups.HoursOfServiceType ?? [])
      Object.assign(type, { forceLunchTime })
    await drive('Duende')
    app.send(countDownToHosEvent('LUNCH_START'))
    expect(isCountingDown()).toBe(true)
    await until(() => app.read(getStatus) === 'LUNCH_START')
    expect(isCountingDown()).toBe(false)
    expect(app.read(startHOSPopUpSelectors.getData)).toMatchObject({ isVisible: true, status: 'LUNCH_START' })
    await until(() => received('sendGeolocation').length === 2)

    app.send(countDownToHosEvent('BREAK_START'))
    expect([message(), isCountingDown()]).toEqual(['driver.hosEvent.elapsedTime.lessThanOneMinute', false])
    app.send(endRunningEvent)
    expect(message()).toBe('driver.hos.minTimeAlert')

    clock.ahead += 20 * MINUTE
    app.send(updateHosTimer(), endRunningEvent)
    expect(message()).toBe('hours.remaining.force.lunch.limit.error')
    expect(app.read(startHOSPopUpSelectors.isVisible)).toBe(forceLunchTime)
    clock.ahead += 10 * MINUTE
    if (forceLunchTime) app.send(updateHosTimer(), endRunningEvent)
    await until(() => received('sendGeolocation').length === 4)
    // The helper has lunch too.
    const events = simulator.data.hosEvents.slice(-4)
    expect(new Set(events.map(({ driver }) => driver.id)).size).toBe(2)
    expect(events.map(({ eventType }) => eventType)).toEqual([
      'LUNCH_START',
      'LUNCH_START',
      'LUNCH_END',
      'LUNCH_END',
    ])
    const [start, , end] = events
    const minutes = (Date.parse(end?.eventTime ?? '') - Date.parse(start?.eventTime ?? '')) / MINUTE
    expect(Math.round(minutes)).toBe(forceLunchTime ? 30 : 20)
  })

  it('the day begins when the driver says so, and ends with the session once all is sent', async () => {
    simulator.control.configure({ startHosOnStartRoute: false })
    route().helperAssignments = []
    await drive('Duende')
    expect(app.read(getStartDutyPopupVisible)).toBe(true)
    app.send(startDuty)
    expect(app.read(getStartDutyPopupVisible)).toBe(false)
    await until(() => received('sendGeolocation').length === 1)
    clock.ahead += 8 * 60 * MINUTE
    app.send(countDownToHosEvent('OFF_DUTY'))
    await until(() => !app.read(isLoggedIn))
    expect(received('startDuty', 'endDuty').map(({ call }) => call)).toEqual(['startDuty', 'endDuty'])
    const [start, end] = simulator.data.hosEvents.slice(-2)
    expect(Math.round((Date.parse(end?.eventTime ?? '') - Date.parse(start?.eventTime ?? '')) / MINUTE)).toBe(
      480,
    )
  })
  it('what the driver did last holds after a new login, though the server has not heard of it', async () => {
    await drive('Duende')
    app.send(countDownToHosEvent('LUNCH_START'))
    await until(() => received('sendGeolocation').length === 2)
    app.phone.controls.setOnline(false)
    clock.ahead += 45 * MINUTE
    app.send(updateHosTimer(), endRunningEvent)
    expect(app.read(getStatus)).toBe('LUNCH_END')
    simulator.control.delay('sendHosEvent', 300)
    app.phone.controls.setOnline(true)
    await logIn(app, simulator)
    await until(isSent)
    expect(app.read(getStatus)).toBe('LUNCH_END')
    expect(app.read(startHOSPopUpSelectors.isVisible)).toBe(false)
  })

  it('lunch goes on after a login without a network', async () => {
    await drive('Duende')
    app.send(countDownToHosEvent('LUNCH_START'), submitHosCountdownEvent())
    await until(isSent)
    await logOut()
    app.phone.controls.setOnline(false)
    app.send(requestApiCall('login', { username: 'lucia', password: 'Camion-12' }, LOGIN))
    await until(() => app.read(isLoggedIn))
    expect(app.read(startHOSPopUpSelectors.getData)).toMatchObject({ isVisible: true, status: 'LUNCH_START' })
  })

  it("the day ends when the driver says so, though the phone knows only of yesterday's end", async () => {
    route().helperAssignments = []
    await drive('Duende')
    expect(app.read(getStatus)).toBe('OFF_DUTY')
    app.send(confirmEndOfDuty(), submitHosCountdownEvent(), submitHosCountdownEvent())
    await until(() => !app.read(isLoggedIn))
    expect(received('endDuty')).toHaveLength(1)
  })
})
