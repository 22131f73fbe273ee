import { describe, expect, it, test } from 'vitest'
import type { OrderRecord, RouteRecord } from '../server/records'
import { normalizeOrder, normalizeStop } from '../server/schemas'
import type { Action } from '../store/action'
import {
  ADD_ORDER,
  ADD_STOP,
  ADD_STOP_OFFLINE,
  ARRIVE_STOP,
  arriveAllStops,
  CANCEL_STOP,
  CLONE_STOP,
  changeFeedbackCommentById,
  deliveryDetailActions,
  FETCH_LOCATIONS_OFFLINE,
  FETCH_MOBILE_DOCUMENT_TEMPLATE,
  FETCH_ROUTE_DETAILS,
  FETCH_ROUTE_PATH,
  FETCH_SIZE_ALIAS,
  FETCH_SKU_PRICES_LIST,
  removeStops,
  resetRouteReducerState,
  SYNC_ROUTE_BY_NOTIFICATION,
  saveLastCompletedRouteId,
  selectBulkStop,
  setBulkArriveKey,
  setPrePrintedNumber,
  setStartTimeBulkArrive,
  UPDATE_ENTITY_ACTUALS,
  updateEntities,
} from './actions'
import type { RouteState } from './reducer'
import {
  act,
  answerWith,
  load,
  makeLineItem,
  makeOrder,
  makeRoute,
  makeStop,
  reduceAll,
  reload,
} from './testRecords'

const args = { routeId: 1 }
const arrive = (key: string) =>
  act(ARRIVE_STOP.QUEUED, { args: { ...args, stopKeys: [key], actualArrival: '09:00' } })
const tablesOf = ({ entities }: RouteState) => entities.entities
const sync = (route: RouteRecord) =>
  act(SYNC_ROUTE_BY_NOTIFICATION.SUCCEEDED, { args, data: answerWith(route) })

/** With something in every kind of field. */
const fullRoute = () =>
  makeRoute(
    [
      makeStop(1, { actualArrival: '08:00', actualDeparture: '08:10', actualSequenceNum: 1 }),
      makeStop(2, {
        actualArrival: '08:30',
        orders: [
          makeOrder(20, {
            orderClass: { id: 1, key: 'A' },
            orderInvoices: [{ id: 9, totalValue: 20 }],
            orderPayments: [{ id: 1, sequence: 1, amount: 20, paymentMethod: { id: 4 } }],
            lineItems: [makeLineItem(200, { udfs: [{ id: 1, key: 'lot', value: '7' }] })],
          }),
        ],
      }),
    ],
    { origin: { id: 800, key: 'DC' }, manifests: [{ id: 1, size1: 3 }], actualStart: '07:00' },
  )

/** What the server leaves out when the phone has the route already. */
const withoutFirstLoadFields = ({ origin: _, manifests: _m, actualStart: _s, ...route }: RouteRecord) => route

describe('equal values change no object', () => {
  it.each([
    ['a reload', reload(withoutFirstLoadFields(fullRoute()))],
    ['a reload while writes wait', reload(withoutFirstLoadFields(fullRoute()), { ignoreClientSide: false })],
    ['a notice', sync(fullRoute())],
  ])('in %s', (_, again) => {
    const counted = updateEntities({
      stops: { 2: { actualSize1: 4 } },
      lineItems: { 200: { actualSize1: 4 } },
    })
    const before = reduceAll(undefined, load(fullRoute()), counted)
    expect(tablesOf(reduceAll(before, again))).toBe(tablesOf(before))
  })

  // Or the loads that wait would be out of date each time, and asked for again.
  it('in quantities that are computed anew, where whole orders are checked', () => {
    const payload = { args: { detailLevel: 'ORDER' }, data: { orders: { 20: { id: 20, actualSize1: 4 } } } }
    const computed = { type: UPDATE_ENTITY_ACTUALS.SUCCEEDED, payload }
    const before = reduceAll(undefined, load(fullRoute()), computed)
    expect(tablesOf(reduceAll(before, computed))).toBe(tablesOf(before))
  })
})

describe('when the server knows all that the driver did', () => {
  it("takes the office's word, but keeps what only a first load brings", () => {
    const office = makeRoute(
      [
        makeStop(2, {
          orders: [makeOrder(20, { lineItems: [makeLineItem(201)] })],
          location: { id: 502, key: 'C2', consignees: [] },
        }),
        makeStop(4),
      ],
      { status: 'ARRIVED_ORIGIN' },
    )
    const { routes, stops, orders, locations, lineItems, skus } = tablesOf(
      reduceAll(undefined, load(fullRoute()), reload(office)),
    )
    expect(routes[1]).toMatchObject({
      status: 'ARRIVED_ORIGIN',
      stops: [2, 4],
      origin: 800,
      manifests: [1],
      actualStart: '07:00',
    })
    expect(Object.keys(stops)).toEqual(['2', '4'])
    expect(orders[20]?.lineItems).toEqual([201])
    expect(locations[502]?.consignees).toEqual([])
    expect([lineItems[201]?.sku, skus[7]?.description]).toEqual([7, 'Water'])
  })

  it('gives back a stop whose unsent work was discarded as it was planned', () => {
    const counted = updateEntities({ lineItems: { 200: { actualSize1: 4, shortReasonCode: { id: 1 } } } })
    const { stops, lineItems } = tablesOf(
      reduceAll(undefined, load(makeRoute()), arrive('S2'), counted, reload(makeRoute())),
    )
    expect(stops[2]?.actualArrival).toBeUndefined()
    expect([lineItems[200]?.actualSize1, lineItems[200]?.shortReasonCode]).toEqual([undefined, undefined])
  })

  it.each([
    ['the phone, when the route comes again', true, 4],
    ['the office after a login, as another phone may have served there', false, 8],
  ])('of a visit under way asks %s', (_, hasLoadedRouteBefore, expected) => {
    const [count, told] = [{ actualSize1: 4 }, { actualSize1: 8 }]
    const visit = (fields: object) =>
      makeRoute([
        makeStop(1, {
          actualArrival: '08:00',
          orders: [makeOrder(10, { lineItems: [makeLineItem(100, fields)] })],
        }),
      ])
    const counted = updateEntities({ lineItems: { 100: count }, orders: { 10: count }, stops: { 1: count } })
    const { stops, orders, lineItems } = tablesOf(
      reduceAll(undefined, load(visit({})), counted, reload(visit(told), { hasLoadedRouteBefore })),
    )
    expect([stops[1], orders[10], lineItems[100]].map(each => each?.actualSize1)).toEqual([
      expected,
      expected,
      expected,
    ])
  })

  it.each([
    ['as they were, when it comes without numbers', undefined, undefined, [1, undefined]],
    ['anew, when it comes with them', 8, 9, [8, 9]],
  ])('numbers the stops %s', (_, one, other, expected) => {
    const office = makeRoute([
      makeStop(1, { plannedSequenceNum: one }),
      makeStop(2, { plannedSequenceNum: other }),
    ])
    const { stops } = tablesOf(reduceAll(undefined, load(makeRoute([makeStop(1)])), reload(office)))
    expect([stops[1]?.plannedSequenceNum, stops[2]?.plannedSequenceNum]).toEqual(expected)
  })

  it('plans nothing any more at a stop whose orders the office has taken away', () => {
    const office = (orders: readonly OrderRecord[]) =>
      makeRoute([makeStop(1, { plannedSize1: undefined, orders })])
    const { stops } = tablesOf(reduceAll(undefined, load(office([makeOrder(10)])), reload(office([]))))
    expect(stops[1]?.plannedSize1).toBeUndefined()
  })

  it('asks no more for old bills that the office has taken off the route before a login', () => {
    const [first, again] = [[{ id: 1 }, { id: 2 }], [{ id: 2 }]].map(locationPendingPayments =>
      load(makeRoute(undefined, { locationPendingPayments })),
    ) as [Action, Action]
    const { locationPendingPayments } = tablesOf(reduceAll(undefined, first, again))
    expect(Object.keys(locationPendingPayments)).toEqual(['2'])
  })
})

describe('what was made on the phone meets its twin from the server once', () => {
  const onPhone = reduceAll(
    undefined,
    act(FETCH_LOCATIONS_OFFLINE.SUCCEEDED, { args: {}, data: { 900: { id: 900, key: 'C900' } } }),
    load(makeRoute()),
    act(ADD_STOP_OFFLINE.QUEUED, { args: { ...args, stopKey: 'added', locationId: 900, stopTypeId: 5 } }),
    act(ADD_ORDER.QUEUED, {
      args: {
        ...args,
        stopKey: 'added',
        orderWithKeyEnabled: true,
        order: { number: 'new', key: 'new', lineItems: [{ key: 'line', sku: { id: 7 }, plannedSize1: 2 }] },
      },
    }),
    changeFeedbackCommentById('Friendly', 4),
    deliveryDetailActions.validateItem({
      entity: { id: 301 },
      type: 'LINE_ITEM',
      rowId: 'LINE_ITEM_301',
      groupRowId: 'ORDER_31',
    }),
  )
  const order = { ...makeOrder(70), key: 'new', lineItems: [makeLineItem(700, { key: 'line' })] }
  /** The phone gave the ids 4 and 31 to the added stop and its order, and the server to others. */
  const office = makeRoute([
    ...[1, 2, 3].map(id => makeStop(id)),
    makeStop(4, { orders: [makeOrder(31)] }),
    makeStop(88, { key: 'added', location: { id: 900, key: 'C900' }, orders: [order] }),
  ])
  const summarise = (state: RouteState) => {
    const { stops, orders, routes } = tablesOf(state)
    const added = Object.values(stops).filter(({ key }) => key === 'added')
    return {
      added: added.map(stop => [stop.id, stop.serverId, stop.orders]),
      orders: Object.values(orders)
        .filter(({ key }) => key === 'new')
        .map(({ id, serverId, stopId, lineItems }) => [id, serverId, stopId, lineItems]),
      stopOfOffice: Object.values(stops).filter(({ key }) => key === 'S4').length,
      listed: routes[1]?.stops?.length,
    }
  }

  it.each([
    ['a reload', reload(office)],
    ['a reload while writes wait', reload(office, { ignoreClientSide: false })],
    ['a notice', sync(office)],
  ])("under the phone's ids in %s", (_, news) => {
    const once = reduceAll(onPhone, news)
    expect(summarise(once)).toEqual({
      added: [[4, 88, [31]]],
      orders: [[31, 70, 4, [301]]],
      stopOfOffice: 1,
      listed: 5,
    })
    expect(summarise(reduceAll(once, news))).toEqual(summarise(once))
    // The office names stops by the server's ids.
    expect(summarise(reduceAll(once, removeStops([88])))).toMatchObject({ added: [], stopOfOffice: 1 })
    expect(summarise(reduceAll(once, removeStops([4])))).toMatchObject({
      added: [[4, 88, [31]]],
      stopOfOffice: 0,
    })
    // What the server makes next may get an id that the phone has given since.
    const next = { ...args, locationId: 900, stopTypeId: 5, stopKey: 'next', originalStopKey: 'S1' }
    const highest = Math.max(...Object.keys(tablesOf(once).stops).map(Number))
    const data = normalizeStop(makeStop(highest, { key: 'next', orders: [] }))
    for (const made of [
      act(ADD_STOP.SUCCEEDED, { args: next, data }),
      act(CLONE_STOP.SUCCEEDED, { args: next, data }),
    ]) {
      const { stops } = tablesOf(reduceAll(once, made))
      expect(Object.values(stops).map(({ key }) => key)).toEqual(expect.arrayContaining(['S4', 'next']))
    }
    const orderOfOtherApp = act(ADD_ORDER.SUCCEEDED, {
      args: { ...next, stopKey: 'S1', order: { number: 'next', lineItems: [] } },
      data: normalizeOrder({ ...makeOrder(31), key: 'next' }),
    })
    expect(summarise(reduceAll(once, orderOfOtherApp)).orders).toEqual(summarise(once).orders)
  })

  it.each([
    ['a reload', [reload(makeRoute())]],
    ['a notice', [sync(makeRoute([makeStop(88, { key: 'added', orders: [] })])), removeStops([88])]],
  ])(
    'and its id goes to no other stop when it is taken away by %s: the comment is kept by id',
    (_, taken) => {
      const next = { ...args, stopKey: 'next', locationId: 900, stopTypeId: 5 }
      const state = reduceAll(onPhone, ...taken, act(ADD_STOP_OFFLINE.QUEUED, { args: next }))
      const stop = Object.values(tablesOf(state).stops).find(({ key }) => key === 'next')
      expect(state.stop.feedbackCommentById).not.toHaveProperty(String(stop?.id))
    },
  )

  it('beside a second visit to which the server gave the same id', () => {
    const again = makeStop(4, { key: 'again', orders: [makeOrder(30)] })
    const news = sync(makeRoute([makeStop(1), makeStop(2), makeStop(3, { orders: [] }), again]))
    const counted = updateEntities({ orders: { 30: { actualSize1: 4 } } })
    const { stops, orders } = tablesOf(reduceAll(onPhone, counted, news))
    expect(stops).toMatchObject({
      4: { key: 'added', orders: [31] },
      5: { key: 'again', orders: [30], serverId: 4 },
    })
    expect(orders).toMatchObject({ 30: { actualSize1: 0, stopId: 5 }, 31: { stopId: 4 } })
  })
})

test.each([true, undefined])(
  'a second visit keeps what was counted there; mark of the first: %s',
  redelivered => {
    const orders = [makeOrder(10, { lineItems: [makeLineItem(100, { actualSize1: 4 })] })]
    const office = makeRoute([
      makeStop(1, {
        actualArrival: '08:00',
        actualDeparture: '08:10',
        redeliveryStop: { id: 5 },
        redelivered,
        orders,
      }),
      makeStop(2, { actualArrival: '09:00', orders }),
    ])
    const counted = { actualSize1: 4 }
    const tables = tablesOf(
      reduceAll(
        undefined,
        load(office),
        updateEntities({ stops: { 2: counted }, orders: { 10: counted }, lineItems: { 100: counted } }),
        reload(office),
      ),
    )
    expect(tables.stops).toMatchObject({ 1: { plannedSize1: 10, actualSize1: 0 }, 2: counted })
    expect(tables.orders[10]).toMatchObject({ stopId: 2, ...counted })
    expect(tables.lineItems[100]).toMatchObject(counted)
  },
)

test('a notice of a colleague who calls at the same customer leaves the payment limits alone', () => {
  const locationPaymentMethods = [{ id: 3, limit: 5000, paymentMethod: { id: 1 } }]
  const colleague = { id: 5, location: { id: 900, locationPaymentMethods: [] } }
  const state = reduceAll(
    undefined,
    load(makeRoute([makeStop(1, { location: { id: 900, locationPaymentMethods } })])),
    sync(makeRoute([makeStop(1, { location: undefined, stopEtaListeners: [colleague] })])),
  )
  expect(tablesOf(state).locations[900]).toMatchObject({ locationPaymentMethods })
})

test('a notice of a visit that another phone has begun leaves its goods as planned', () => {
  const visit = (begun: object, told: object) =>
    makeRoute([makeStop(1, { ...begun, orders: [makeOrder(10, { lineItems: [makeLineItem(100, told)] })] })])
  const state = reduceAll(
    undefined,
    load(visit({}, {})),
    sync(visit({ actualArrival: '08:00' }, { actualSize1: 3 })),
  )
  expect(tablesOf(state).lineItems[100]?.actualSize1).toBeUndefined()
})

test('a stop that the driver has given up counts for nothing, though another phone has served it', () => {
  const served = { actualArrival: '08:00', actualDeparture: '08:10' }
  const orders = [makeOrder(10, { lineItems: [makeLineItem(100, { actualSize1: 10 })] })]
  const cancel = { ...args, stopsKeys: [{ key: 'S1' }], actualCancelTime: '08:05', cancelId: 8 }
  const { stops, lineItems } = tablesOf(
    reduceAll(
      undefined,
      load(makeRoute()),
      act(CANCEL_STOP.QUEUED, { args: cancel }),
      reload(makeRoute([makeStop(1, { ...served, orders })]), { ignoreClientSide: false }),
    ),
  )
  expect([stops[1], lineItems[100]]).toMatchObject([{ canceled: true, actualSize1: 0 }, { actualSize1: 0 }])
})

test('a notice says when another stop comes next', () => {
  const pending = (first: number) =>
    makeRoute([makeStop(1, { plannedSequenceNum: first }), makeStop(2, { plannedSequenceNum: 5 })])
  const filter = { cameFromNotification: true, payloadFilter: { stopFilters: ['plannedSequenceNum'] } }
  const before = reduceAll(undefined, load(pending(1)))
  const same = reduceAll(before, reload(pending(2), filter)).entities
  const other = reduceAll(before, reload(pending(9), filter)).entities
  expect([same.shouldShowForroPopup, same.nextPlannedStopKey]).toEqual([false, 'S1'])
  expect([other.shouldShowForroPopup, other.nextPlannedStopKey]).toEqual([true, 'S2'])
})

test('no load takes a running bulk arrival back, unless it brings another route', () => {
  const groups = (...numbers: number[]) =>
    makeRoute(numbers.map((bulkArriveGroup, index) => makeStop(index + 1, { bulkArriveGroup })))
  const running = reduceAll(
    undefined,
    load(groups(1, 0, 0)),
    setBulkArriveKey(2),
    setStartTimeBulkArrive('09:00'),
  )
  const see = ({ stop }: RouteState) => [stop.bulkArriveKey, stop.bulkArrivalStops]
  expect(see(reduceAll(running, reload(groups(1, 0, 0))))).toEqual([2, []])
  expect(see(reduceAll(running, reload(groups(1, 2, 2))))).toEqual([2, ['S2', 'S3']])
  expect(see(reduceAll(running, reload(groups(0, 0, 0))))).toEqual([2, []])
  // After a login, while work waits.
  expect(see(reduceAll(running, load(groups(0, 0, 0))))).toEqual([2, []])
  expect(see(reduceAll(running, load({ ...groups(1, 0, 0), id: 2 })))).toEqual([1, ['S1']])
  // The last one was in another driver's group when the office moved it here.
  const chosen = reduceAll(running, selectBulkStop({ stopKeys: ['S2'] }))
  expect(see(reduceAll(chosen, reload(groups(1, 2, 5))))).toEqual([2, ['S2']])
})

test('a reload leaves alone what was counted at stops that are served together', () => {
  const size = { actualSize1: 6 }
  const route = makeRoute([
    makeStop(1, {
      bulkArriveGroup: 1,
      orders: [
        makeOrder(10, { lineItems: [makeLineItem(100, { actualSize1: 0, shortReasonCode: { id: 4 } })] }),
      ],
    }),
  ])
  const { entities } = reduceAll(
    undefined,
    load(route),
    setStartTimeBulkArrive('09:00'),
    selectBulkStop({ stopKeys: ['S1'] }),
    arriveAllStops('09:05', ['S1']),
    updateEntities({ stops: { 1: size }, orders: { 10: size }, lineItems: { 100: size } }),
    reload(route),
  )
  const { stops, orders, lineItems } = entities.entities
  expect([stops[1], orders[10], lineItems[100]]).toMatchObject([
    { ...size, actualArrival: '09:05' },
    size,
    size,
  ])
  // That's of an earlier visit.
  expect(lineItems[100]?.shortReasonCode).toBeUndefined()
})

const ask = (routeId: number, loadId: string, hasLoadedRouteBefore = false) =>
  act(FETCH_ROUTE_DETAILS.REQUESTED, {
    args: { routeId, loadId, hasLoadedRouteBefore, ignoreClientSide: true },
  })

describe('an answer that comes late', () => {
  const other = { ...makeRoute([makeStop(7, { bulkArriveGroup: 3 })]), id: 2 }

  it.each<[string, Action[], Action]>([
    ['a reload of the route before', [ask(2, 'late', true)], reload(other, { loadId: 'late' })],
    ['a route that was chosen before', [ask(2, 'late')], load(other, { loadId: 'late' })],
    ['the route before, which is gone', [], reload({ ...other, id: undefined as never }, { routeId: 2 })],
  ])('is ignored: %s', (_, asked, late) => {
    const before = reduceAll(undefined, ...asked, ask(1, 'chosen'), load(makeRoute(), { loadId: 'chosen' }))
    const after = reduceAll(before, late)
    expect(after.loadOutcome).toBe('ignored')
    expect([tablesOf(after), after.stop]).toEqual([tablesOf(before), before.stop])
  })

  it('is taken, though a reload of the route before was still in the queue', () => {
    const queued = { routeId: 2, queueId: 'queued', ignoreClientSide: true }
    const state = reduceAll(
      undefined,
      ask(1, 'chosen'),
      act(FETCH_ROUTE_DETAILS.REQUESTED, { args: queued }),
      load(makeRoute(), { loadId: 'chosen' }),
    )
    expect(state.loadOutcome).toBe('first')
  })

  it('is older than what was asked for after it, and has come before it', () => {
    const state = reduceAll(
      undefined,
      load(makeRoute()),
      ask(1, 'older', true),
      ask(1, 'newer', true),
      reload(makeRoute([makeStop(1)]), { loadId: 'newer' }),
      reload(makeRoute(), { loadId: 'older' }),
    )
    expect([state.loadOutcome, Object.keys(tablesOf(state).stops)]).toEqual(['ignored', ['1']])
  })

  it('leaves the prices and the path of the route that was chosen since', () => {
    const path = (routeId: number, data: string) =>
      act(FETCH_ROUTE_PATH.SUCCEEDED, { args: { routeId }, data })
    const prices = (routeId: number, price: number) =>
      act(FETCH_SKU_PRICES_LIST.SUCCEEDED, { args: { routeId }, data: [{ sku: { key: '0007' }, price }] })
    const state = reduceAll(
      undefined,
      ask(2, 'before'),
      ask(1, 'chosen'),
      prices(1, 5),
      path(1, 'chosen'),
      load(makeRoute(), { loadId: 'chosen' }),
      ask(2, 'from the queue', true),
      prices(2, 9),
      path(2, 'before'),
    )
    expect(state.routePath).toBe('chosen')
    expect(state.entities.skuPrices).toMatchObject({ '0007': { price: 5 } })
  })

  it('leaves the work alone that was done since the next login', () => {
    const state = reduceAll(
      undefined,
      ask(1, 'first login'),
      resetRouteReducerState(),
      ask(1, 'second login'),
      load(makeRoute(), { loadId: 'second login' }),
      arrive('S1'),
      load(makeRoute(), { loadId: 'first login' }),
    )
    expect([state.loadOutcome, tablesOf(state).stops[1]?.actualArrival]).toEqual(['ignored', '09:00'])
  })
})

const shrunk = makeRoute([makeStop(1), makeStop(2)])
const moved = makeRoute([
  ...[1, 2].map(id => makeStop(id)),
  makeStop(3, { orders: [] }),
  makeStop(4, { orders: [makeOrder(30)] }),
])
it.each<[string, Action[]]>([
  [
    'a reload that is late',
    [ask(1, 'late', true), removeStops([3]), reload(makeRoute(), { loadId: 'late' })],
  ],
  ['a notice that is late', [removeStops([3]), sync(makeRoute())]],
  ['a reload while writes wait', [reload(shrunk, { ignoreClientSide: false })]],
  ['news that move an order to a new stop', [reload(moved, { ignoreClientSide: false })]],
])('what the office took away stays only until the next load after %s', (_, late) => {
  const state = reduceAll(undefined, load(makeRoute()), ...late)
  expect(state.isDoubtful).toBe(true)
  const after = reduceAll(state, reload(shrunk))
  expect([after.isDoubtful, Object.keys(tablesOf(after).stops)]).toEqual([false, ['1', '2']])
})

describe('what was fetched at login', () => {
  const atLogin = [
    act(FETCH_LOCATIONS_OFFLINE.SUCCEEDED, { args: {}, data: { 900: { id: 900 } } }),
    act(FETCH_SIZE_ALIAS.SUCCEEDED, { args: {}, data: { 44: { id: 44, key: 'PAL' } } }),
    act(FETCH_MOBILE_DOCUMENT_TEMPLATE.SUCCEEDED, { args: {}, data: [{ id: 1 }] }),
  ]
  it.each([
    ['another route', load({ ...makeRoute(), id: 2 })],
    ['the end of a route', resetRouteReducerState()],
  ])('survives %s', (_, next) => {
    const state = reduceAll(
      undefined,
      ...atLogin,
      load(makeRoute()),
      setPrePrintedNumber('00042'),
      saveLastCompletedRouteId(1),
      next,
    )
    expect(tablesOf(state).routes).not.toHaveProperty('1')
    expect(state.entities.locationsOffline).toHaveProperty('900')
    expect(tablesOf(state).sizeAliases).toHaveProperty('44')
    expect(state.documents).toMatchObject({ prePrintedNumber: '00042', mobileDocumentTemplates: [{ id: 1 }] })
  })
})
