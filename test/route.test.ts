import { beforeEach, describe, expect, it } from 'vitest'
import { requestApiCall } from '../src/calls/connectivity/actions'
import { hasPendingRequests } from '../src/calls/connectivity/selectors'
import { pushItem } from '../src/calls/queue/actions'
import { hasItemInQueue } from '../src/calls/queue/selectors'
import {
  ARRIVE_STOP,
  CANCEL_STOP,
  DEPART_STOP,
  FETCH_BANK_LIST,
  FETCH_ORDER_CLASS_LIST,
  FETCH_ROUTE_DETAILS,
  FETCH_SKU_PRICES_LIST,
  FETCH_SKU_SIZE_CONVERSIONS,
  FETCH_STOP_TYPES,
  SEND_LINE_ITEM_LIST,
  updateEntities,
} from '../src/route/actions'
import { getStopStatusInfo } from '../src/route/rules/stopStatus'
import {
  getActiveRouteId,
  getAllSkusPrices,
  getLastSyncDate,
  getRawBanks,
  getRawOrderClassList,
  isFetchingRouteDetails,
} from '../src/route/selectors'
import type { ApiCallName, ArgsOf } from '../src/server/callServer'
import { sum } from '../src/util/decimal'
import { app, logIn, route, simulator, startEachTestAnew, until } from './driverApp'

startEachTestAnew()
beforeEach(() => logIn(app, simulator))

const keyOf = (index: number) => route().stops[index]?.key ?? ''
/** The first of a stop. */
const lineAt = (index: number) => {
  const line = route().stops[index]?.orders[0]?.lineItems[0]
  if (!line) throw new Error(`No line item at stop ${index}`)
  return line
}
const tables = () => app.read(state => state.route.entities.entities)
const statuses = () => route().stops.map(({ id }) => getStopStatusInfo(tables().stops[id] ?? {}).status)

/** Asks for the route as the app does, whether it has it already or not. */
function requestRoute() {
  const routeId = route().id
  const request = {
    routeId,
    hasLoadedRouteBefore: app.read(getActiveRouteId) === routeId,
    ignoreClientSide: !app.read(hasItemInQueue),
    billingRulesEnabled: true,
    mobileDocumentsEnabled: true,
    orderWithKeyEnabled: true,
    signatureReasonCodeEnabled: true,
  }
  app.send(requestApiCall('fetchRouteDetails', request, FETCH_ROUTE_DETAILS))
}

async function loadRoute() {
  const before = app.read(getLastSyncDate)
  requestRoute()
  await until(() => !app.read(isFetchingRouteDetails) && app.read(getLastSyncDate) !== before)
}

/** What comes beside the route. */
async function loadLists() {
  const routeId = route().id
  const skuIds = Object.keys(tables().skus).map(Number)
  app.send(
    requestApiCall('fetchSkuPricesList', { routeId }, FETCH_SKU_PRICES_LIST),
    requestApiCall('fetchSkuSizeConversions', { skuIds }, FETCH_SKU_SIZE_CONVERSIONS),
    requestApiCall('fetchStopTypes', {}, FETCH_STOP_TYPES),
    requestApiCall('fetchOrderClassList', {}, FETCH_ORDER_CLASS_LIST),
    requestApiCall('fetchBankList', {}, FETCH_BANK_LIST),
  )
  await until(() => !app.read(hasPendingRequests))
}

/** Something happens on the server that this phone has no part in. */
async function elsewhere<Name extends ApiCallName>(name: Name, args: ArgsOf<Name>) {
  const answer = await app.services.callServer(name, args, { address: simulator.url, headers: {} })
  expect(answer).toHaveProperty('data')
}

const NOW = '2026-12-22T08:30:00.000Z'
const LATER = '2026-12-22T08:45:00.000Z'
const at = (...indexes: number[]) => ({ routeId: route().id, stopKeys: indexes.map(keyOf) })

/** Four stops are behind the driver, or nearly so; at the first there was less than planned. */
async function driveToTheFourthStop() {
  const routeId = route().id
  await elsewhere('startRoute', { routeId, actualStart: NOW })
  await elsewhere('departOrigin', { routeId, actualDeparture: NOW })
  await elsewhere('arriveStop', { ...at(0, 3), actualArrival: NOW })
  await elsewhere('sendLineItemList', { lineItemList: [{ id: lineAt(0).id, actualSize1: 1 }] })
  await elsewhere('departStop', { ...at(0), actualDeparture: LATER })
  await elsewhere('cancelStop', {
    routeId,
    stopsKeys: [{ key: keyOf(1) }],
    cancelId: 1,
    actualCancelTime: LATER,
  })
  await elsewhere('undeliverStop', { ...at(2), actualDeparture: LATER, undeliverableCodeId: 1 })
}

const COMPARED =
  /^(id|key|number|lineItemID|unitPrice|status|totalStops|(planned|projected|actual|damaged).+)$/
/** What a record says in plain values, where no quantity is as good as none. */
const compared = (records: readonly object[]) =>
  records
    .map(record =>
      Object.fromEntries(
        Object.entries(record).filter(([field, value]) => COMPARED.test(field) && Boolean(value)),
      ),
    )
    .sort((a, b) => a.id - b.id)

it('holds the route as the server has it', async () => {
  await driveToTheFourthStop()
  await loadRoute()
  await loadLists()

  const { data } = simulator
  const { stops } = route()
  const orders = stops.flatMap(stop =>
    stop.orders.map(order => ({ ...order, totalPrice: sum(order.lineItems.map(line => line.totalPrice)) })),
  )
  const lineItems = orders.flatMap(order => order.lineItems)
  expect(compared(Object.values(tables().stops))).toEqual(compared(stops))
  expect(compared(Object.values(tables().orders))).toEqual(compared(orders))
  expect(compared(Object.values(tables().lineItems))).toEqual(compared(lineItems))
  // Nobody asks for it, and not every server tells.
  const { actualStart: _, ...asked } = route()
  expect(tables().routes[route().id]).toMatchObject(compared([asked])[0] ?? {})

  expect(statuses().slice(0, 5)).toEqual(['Departed', 'Canceled', 'Undeliverable', 'Arrived', 'Projected'])

  const prices = app.read(getAllSkusPrices)
  for (const { sku } of lineItems) {
    const price = data.skuPrices.find(other => other.sku === sku)
    expect(prices[sku.key]).toMatchObject({ price: price?.price, tax: price?.tax })
  }
  expect(Object.keys(tables().skuSizeConversions)).toHaveLength(data.skuSizeConversions.length)
  expect(Object.keys(tables().stopTypes)).toHaveLength(data.lookups.StopType.length)
  expect(Object.keys(app.read(getRawOrderClassList) ?? {})).toHaveLength(data.lookups.OrderClass.length)
  expect(Object.keys(app.read(getRawBanks) ?? {})).toHaveLength(data.lookups.Bank.length)
})

it('changes nothing when the same comes again', async () => {
  await driveToTheFourthStop()
  await loadRoute()
  await loadLists()
  const lists = () => {
    const { entities, skuPrices, orderClassList, banks } = app.read(({ route }) => route.entities)
    return [entities, skuPrices, orderClassList, banks]
  }
  const before = lists()
  await loadRoute()
  await loadLists()
  lists().forEach((list, index) => {
    expect(list).toBe(before[index])
  })
})

describe('keeps what waits to be sent when a load overtakes it that was asked for', () => {
  /** The driver leaves two stops, cancels one, and has counted some items at another. */
  const work = () => {
    const { id, key } = lineAt(3)
    const counted = { actualSize1: 1 }
    return [
      pushItem('arriveStop', { ...at(0, 1, 3), actualArrival: NOW }, ARRIVE_STOP),
      pushItem('departStop', { ...at(0, 1), actualDeparture: LATER }, DEPART_STOP),
      pushItem(
        'cancelStop',
        { routeId: route().id, stopsKeys: [{ key: keyOf(2) }], cancelId: 1, actualCancelTime: LATER },
        CANCEL_STOP,
      ),
      updateEntities({ stops: { [route().stops[3]?.id ?? '']: counted }, lineItems: { [id]: counted } }),
      pushItem('sendLineItemList', { lineItemList: [{ id, key, ...counted }] }, SEND_LINE_ITEM_LIST),
    ]
  }
  const expectWorkDone = () => {
    expect(statuses().slice(0, 5)).toEqual(['Departed', 'Departed', 'Canceled', 'Arrived', 'Projected'])
    expect(tables().stops[route().stops[3]?.id ?? '']?.actualSize1).toBe(1)
    expect(tables().lineItems[lineAt(3).id]?.actualSize1).toBe(1)
  }

  beforeEach(async () => {
    await loadRoute()
    simulator.control.refuse('arriveStop', { status: 502 }, Number.POSITIVE_INFINITY)
  })

  it.each<[string, () => Promise<void>]>([
    [
      'afterwards',
      () => {
        app.send(work())
        return loadRoute()
      },
    ],
    [
      'before',
      () => {
        simulator.control.delay('fetchRouteDetails', 50, 1)
        const loading = loadRoute()
        app.send(work())
        return loading
      },
    ],
  ])('%s', async (_, workAndLoad) => {
    await workAndLoad()
    expect(route().stops.some(({ actualArrival }) => actualArrival)).toBe(false)
    expectWorkDone()

    simulator.control.clearFaults()
    await until(() => !app.read(hasItemInQueue))
    await loadRoute()
    expectWorkDone()
    expect(compared(Object.values(tables().stops))).toEqual(compared(route().stops))
  })
})
