import { beforeEach, describe, expect, it } from 'vitest'
import { fulfillApiCall, requestApiCall } from '../src/calls/connectivity/actions'
import { hasPendingRequests } from '../src/calls/connectivity/selectors'
import { resumeApp } from '../src/calls/phone/actions'
import { pushItem, resetQueueReducerState } from '../src/calls/queue/actions'
import { hasItemInQueue, queueSize } from '../src/calls/queue/selectors'
import { routeDelayReasonsActions } from '../src/configuration/actions'
import { getRouteDelayTypeReasons } from '../src/configuration/selectors'
import { ASSIGN_DRIVER } from '../src/driver/actions'
import { getId } from '../src/driver/selectors'
import { FETCH_EQUIPMENT } from '../src/equipment/actions'
import * as equipment from '../src/equipment/selectors'
import { tryToContinueLoading } from '../src/login/qrcode/actions'
import { GPS, GPS_GET_LAST_KNOWN_POSITION_FUNCTION } from '../src/platform/phone/calls'
import { REGISTER } from '../src/plugins/pushNotification/actions'
import { getPushKey } from '../src/plugins/pushNotification/selectors'
import {
  ADD_ORDER,
  ARRIVE_STOP,
  arriveDestinationIfPossible,
  changeReturnedValue,
  changeTransportSelection,
  completeRouteIfPossible,
  DEPART_STOP,
  syncRoute,
} from '../src/route/actions'
import { changePaymentMethodToOrders } from '../src/route/paymentMethod/actions'
import { getPaymentMethodsChangedToOrder } from '../src/route/paymentMethod/selectors'
import {
  getActiveRouteId,
  getActiveRouteStatus,
  getAllHelpers,
  getAllSkusPrices,
  getDataToChangePaymentMethods,
  getLastSyncDate,
  getPendingStops,
  getPendingStopsToPendingStopsTab,
  getRawManifests,
  getRawOrders,
  getRawStops,
  getReturnedValue,
  hasPendingStops,
  isArrivingDestinationOrCompletingRoute,
  isReturnedValueSent,
  isRouteDoubtful,
  shouldShowReorderPendingStopsByList,
} from '../src/route/selectors'
import {
  announceTrailview,
  changeRouteSelection,
  FETCH_ROUTE_VIEW_STOPS,
  FETCH_ROUTE_VIEWS,
  fetchRouteViewsByCriteria,
  submitRouteSelection,
} from '../src/routeView/actions'
import { getActiveRouteViewId, getRouteViews, isFetchingRouteViews } from '../src/routeView/selectors'
import { LOGIN, loginOffline } from '../src/session/security/actions'
import { isLoggedIn } from '../src/session/security/selectors'
import { openPayments } from '../src/stopService/items/registeredPayments'
import { changeAnswerValue } from '../src/survey/actions'
import { submitSurvey } from '../src/survey/submitSurvey'
import {
  countdownPopupActions,
  enableReorderPendingStopsByList,
  finishHosPopupActions,
  popNavigation,
  pushNavigation,
  showPage,
  submitRouteLoad,
} from '../src/ui/actions'
import { getNotification } from '../src/ui/notification/selectors'
import {
  assignmentPopUpSelectors,
  finishHosPopupSelectors,
  isReorderingPendingStopsByList,
} from '../src/ui/selectors'
import { timings } from '../src/util/timings'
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

startEachTestAnew()
beforeEach(() => {
  // Two stops of one load are enough of a day.
  const { stops, manifests } = route()
  const load = stops[0]?.transport
  Object.assign(route(), {
    stops: stops.slice(0, 2),
    manifests: manifests.filter(({ transport }) => transport === load),
  })
})
/** The open pages before a route is loaded, and while it's under way. */
const BEFORE = 'SettingsPage > LoginPage > RouteLoadPage'
const WORK = `${BEFORE} > RouteAtAGlancePage > StopListPage`
const NOON = '2026-01-01T12:00:00.000Z'

const status = () => app.read(getActiveRouteStatus)

async function submitTruck(equipmentKey = 'TRUCK-1', routeKey?: string) {
  app.send(requestApiCall('fetchEquipment', { equipmentKey }, FETCH_EQUIPMENT))
  await until(() => !app.read(equipment.isFetching))
  app.send(submitRouteLoad(routeKey))
}

async function loadRoute() {
  await logIn(app, simulator)
  await submitTruck()
  await until(() => app.page() === 'RouteAtAGlancePage')
}

/** The countdown is over, or the driver didn't wait for it. */
const goOn = () => app.send(countdownPopupActions.resetReducerState())

async function leaveDepot() {
  await loadRoute()
  goOn()
  await until(() => status() === 'STARTED')
  goOn()
  await until(() => status() === 'DEPARTED_ORIGIN')
}

const visitAll = () =>
  app.send(
    route().stops.flatMap(({ key }) => {
      const at = { routeId: route().id, stopKeys: [key] }
      const time = new Date(clock.now()).toISOString()
      return [
        pushItem('arriveStop', { ...at, actualArrival: time }, ARRIVE_STOP),
        pushItem('departStop', { ...at, actualDeparture: time }, DEPART_STOP),
      ]
    }),
  )

function explainDelay() {
  const [reason] = app.read(getRouteDelayTypeReasons)
  app.send(
    routeDelayReasonsActions.toggleReasonSelection(reason?.id ?? 0),
    routeDelayReasonsActions.finishItemSelecting(),
  )
  return reason
}

const EVENTS = [
  'startRoute',
  'departOrigin',
  'arriveStop',
  'departStop',
  'arriveDestination',
  'completeRoute',
] as const
const events = () =>
  simulator.received.filter(({ call, status }) => status === 200 && EVENTS.some(event => event === call))
const wholeDay = [
  'startRoute',
  'departOrigin',
  'arriveStop',
  'departStop',
  'arriveStop',
  'departStop',
  'arriveDestination',
  'completeRoute',
]

describe('the route to load', () => {
  it.each([
    ['DRIVER', 'TRUCK-1', undefined, 'RouteAtAGlancePage', false],
    ['EQUIPMENT', 'TRUCK-1', undefined, 'RouteAtAGlancePage', false],
    ['DRIVER_AND_EQUIPMENT', 'TRUCK-1', undefined, 'RouteAtAGlancePage', false],
    ['ROUTE', 'TRUCK-1', 'MVD-0412', 'RouteAtAGlancePage', false],
    // Of a colleague, or with another truck than planned.
    ['EQUIPMENT', 'TRUCK-2', undefined, 'RouteLoadPage', true],
    ['ROUTE', 'TRUCK-1', 'MVD-0413', 'RouteLoadPage', true],
    ['DRIVER', 'TRUCK-2', undefined, 'RouteLoadPage', true],
    ['DRIVER_OR_EQUIPMENT', 'TRUCK-2', undefined, 'RouteSelectionPage', false],
  ])('by %s with %s, %s: %s, to take over: %s', async (criterion, truck, key, expected, mustAssign) => {
    simulator.control.configure({ routeListCriteria: criterion })
    await logIn(app, simulator)
    await submitTruck(truck, key)
    await until(() => Object.keys(app.read(getRouteViews)).length > 0)
    await until(() => app.page() === expected)
    expect(app.read(assignmentPopUpSelectors.isVisible)).toBe(mustAssign)
    expect(app.read(getActiveRouteId)).toBe(expected === 'RouteAtAGlancePage' ? route().id : undefined)
  })

  it('is taken over from a colleague before it is loaded', async () => {
    simulator.control.configure({ routeListCriteria: 'ROUTE' })
    await logIn(app, simulator)
    await submitTruck('TRUCK-1', 'MVD-0413')
    await until(() => app.read(assignmentPopUpSelectors.isVisible))
    // The driver may have thought about it for long.
    simulator.control.expireSessions()
    const driver = { id: app.read(getId) ?? 0 }
    app.send(
      requestApiCall('assignDriver', { routeId: app.read(getActiveRouteViewId), driver }, ASSIGN_DRIVER),
    )
    await until(() => app.read(getActiveRouteId))
    const [, taken] = simulator.data.routes
    expect(taken?.driverAssignments.map(each => each.driver.login)).toEqual(['lucia'])
    expect(taken?.equipmentAssignments.map(each => each.equipment.key)).toEqual(['TRUCK-1'])
  })

  it('is one of those under way, also after another look at what there is', async () => {
    const [first, second] = simulator.data.routes
    if (!first || !second) throw new Error('No routes')
    Object.assign(first, { status: 'DEPARTED_ORIGIN' })
    Object.assign(second, { status: 'DEPARTED_ORIGIN', driverAssignments: first.driverAssignments })
    await logIn(app, simulator)
    await until(() => app.page() === 'RouteSelectionPage')
    const offered = () => Object.keys(app.read(getRouteViews))
    expect(offered()).toHaveLength(2)
    app.send(fetchRouteViewsByCriteria())
    await until(() => !app.read(isFetchingRouteViews))
    expect([offered().length, app.page()]).toEqual([2, 'RouteSelectionPage'])
  })

  it.each([1, -1])('is the one that the driver chooses of two under way, ids %i apart', async apart => {
    const [onPhone, other] = simulator.data.routes
    if (!onPhone || !other) throw new Error('No routes')
    await leaveDepot()
    const { id, status, driverAssignments, equipmentAssignments } = onPhone
    Object.assign(other, { id: id + apart, status, driverAssignments, equipmentAssignments })
    simulator.control.delay('arriveStop', 300, 1)
    visitAll()
    await logOut()
    await logIn(app, simulator)
    await until(() => !app.read(hasItemInQueue) && !app.read(hasPendingRequests))
    expect(app.page()).toBe('RouteSelectionPage')
    const chosen = Object.values(app.read(getRouteViews)).find(({ route }) => route.id === other.id)
    if (!chosen) throw new Error('Not offered')
    app.send(changeRouteSelection(chosen, true), submitRouteSelection())
    await until(() => app.read(getActiveRouteId) === other.id)
  })

  it('is the next one after a login that finds the one before given away, though its work still waits', async () => {
    const [onPhone, next] = simulator.data.routes
    if (!onPhone || !next) throw new Error('No routes')
    await leaveDepot()
    simulator.control.delay('arriveStop', 300, 1)
    visitAll()
    app.send(syncRoute(true))
    await logOut()
    next.driverAssignments = onPhone.driverAssignments.splice(0)
    await logIn(app, simulator)
    await until(() => !app.read(hasItemInQueue) && !app.read(hasPendingRequests))
    await submitTruck('TRUCK-2')
    await until(() => app.read(getActiveRouteId) === next.id)
  })

  it('is not offered to somebody who has logged out before the answer', async () => {
    await logIn(app, simulator)
    await logOut()
    const view = (id: number) => [id, { route: { id, status: 'NOT_STARTED' } }]
    app.send(
      fulfillApiCall(FETCH_ROUTE_VIEWS.SUCCEEDED, undefined as never, Object.fromEntries([view(1), view(2)])),
    )
    expect(app.page()).toBe('LoginPage')
  })

  it('can be looked at while another one is loaded, and nothing happens to either', async () => {
    simulator.control.configure({ routeListCriteria: 'DRIVER_OR_EQUIPMENT' })
    await loadRoute()
    await submitTruck('TRUCK-2')
    await until(() => app.page() === 'RouteSelectionPage')
    const [, other] = simulator.data.routes
    if (!other) throw new Error('No other route')
    app.send(requestApiCall('fetchRouteViewStops', { routeId: other.id }, FETCH_ROUTE_VIEW_STOPS))
    await until(() => app.page() === 'StopListPage')
    const shown = app.read(getPendingStopsToPendingStopsTab)
    expect(shown.map(({ id }) => id)).toEqual(other.stops.map(({ id }) => id))
    expect(app.read(shouldShowReorderPendingStopsByList)).toBe(false)
    goOn()
    await until(() => status() === 'STARTED')
    expect([route().status, other.status]).toEqual(['STARTED', 'NOT_STARTED'])
  })

  it('comes with what the warehouse has changed when it is loaded once more before the start', async () => {
    await loadRoute()
    await until(() => !app.read(hasPendingRequests))
    const { stops, manifests, helperAssignments } = route()
    for (const stop of stops) stop.plannedSequenceNum = stops.length - stops.indexOf(stop)
    manifests.pop()
    helperAssignments.pop()
    app.send(showPage('RouteLoadPage'))
    await submitTruck()
    await until(() => app.page() === 'RouteAtAGlancePage')
    const onPhone = {
      stops: app.read(getPendingStops).map(({ id }) => id),
      manifests: Object.keys(app.read(getRawManifests)).length,
      helpers: app.read(getAllHelpers).length,
    }
    expect(onPhone).toEqual({
      stops: stops.map(({ id }) => id).toReversed(),
      manifests: manifests.length,
      helpers: helperAssignments.length,
    })
  })

  it.each(['no route', 'the next one'])(
    'stays the loaded one when a second tap finds %s after the start',
    async found => {
      await leaveDepot()
      const [loaded, next] = simulator.data.routes
      if (!loaded || !next) throw new Error('No routes')
      const { driverAssignments, equipmentAssignments } = loaded
      if (found === 'the next one') Object.assign(next, { driverAssignments, equipmentAssignments })
      app.send(fetchRouteViewsByCriteria())
      await until(() => !app.read(isFetchingRouteViews))
      expect(app.read(getActiveRouteViewId)).not.toBe(loaded.id)
      const before = app.read(getLastSyncDate)
      clock.ahead += 1000
      app.send(syncRoute())
      await until(() => app.read(getLastSyncDate) !== before, 3000)
      expect([app.read(getActiveRouteId), app.pages()]).toEqual([loaded.id, WORK])
    },
  )
})

it('brings a day to the server once, in order and with the times of the taps', async () => {
  await leaveDepot()
  visitAll()
  simulator.control.delay('any', 20)
  const tapped = Date.now()
  app.send(arriveDestinationIfPossible())
  clock.ahead = 60_000
  await until(() => app.page() === 'LeavingDCPage')
  app.send(completeRouteIfPossible())
  await until(() => !app.read(getActiveRouteId))

  expect(app.pages()).toBe(BEFORE)
  expect(events().map(({ call }) => call)).toEqual(wholeDay)
  expect(Date.parse(route().actualArrival ?? '') - tapped).toBeLessThan(60_000)
  expect(app.read(state => state.route.lastCompletedRouteId)).toBe(route().id)
})

const steps = [
  ['startRoute', 'STARTED', goOn],
  ['departOrigin', 'DEPARTED_ORIGIN', goOn],
  ['arriveDestination', 'ARRIVED_ORIGIN', () => app.send(arriveDestinationIfPossible())],
  ['completeRoute', 'NOT_STARTED', () => app.send(completeRouteIfPossible())],
] as const

const attempts = (call: string) => simulator.received.filter(each => each.call === call && each.status)

describe('at each step', () => {
  it.each<[string, (call: (typeof steps)[number][0], tap: () => void) => Promise<void>]>([
    [
      'the answer is lost',
      async (call, tap) => {
        simulator.control.loseAnswer(call)
        tap()
        await until(() => attempts(call).length === 1)
        await until(() => app.read(getNotification) && !app.read(hasPendingRequests))
        tap()
      },
    ],
    [
      'the app dies before the answer',
      async (call, tap) => {
        simulator.control.delay(call, 50, 1)
        tap()
        await until(() => simulator.received.some(each => each.call === call))
        await app.services.saved()
        app.kill()
        await until(() => attempts(call).length === 1)
        await startApp()
        // The end of the route is reported again by itself.
        if (tap === goOn) tap()
      },
    ],
    [
      'there is no network',
      async (call, tap) => {
        app.phone.controls.setOnline(false)
        tap()
        await until(() => app.read(getNotification))
        expect(attempts(call)).toEqual([])
        app.phone.controls.setOnline(true)
        tap()
      },
    ],
    [
      'the driver taps again before the answer',
      async (call, tap) => {
        simulator.control.delay(call, 100, 1)
        tap()
        await until(() => simulator.received.some(each => each.call === call))
        // When the route starts, the button is disabled by now.
        if (tap !== goOn) tap()
        await until(() => !app.read(hasPendingRequests))
        expect(attempts(call)).toHaveLength(1)
      },
    ],
    [
      'a report gets stuck',
      async (call, tap) => {
        const { longestRouteReport } = timings
        timings.longestRouteReport = 100
        simulator.control.delay(call, 60_000, 1)
        tap()
        await until(() => simulator.received.some(each => each.call === call))
        await until(() => app.read(getNotification) && !app.read(hasPendingRequests))
        Object.assign(timings, { longestRouteReport })
        tap()
      },
    ],
  ])('%s, and the day goes on', async (_, fail) => {
    await loadRoute()
    for (const [call, next, tap] of steps) {
      if (call === 'arriveDestination') visitAll()
      await fail(call, tap)
      await until(() => status() === next)
    }
    expect(events().map(({ call }) => call)).toEqual(wholeDay)
    await until(() => app.pages() === BEFORE)
  })
})

it('takes the driver back to the work, on another phone and after a restart', async () => {
  await leaveDepot()
  await changePhone()
  await logIn(app, simulator)
  await until(() => app.pages() === WORK)
  await app.services.saved()
  await startApp()
  expect([app.pages(), status()]).toEqual([WORK, 'DEPARTED_ORIGIN'])
})

it('reports the arrival by itself where the last visit was the destination', async () => {
  await leaveDepot()
  Object.assign(route(), { lastStopIsDestination: true })
  for (const stop of route().stops) Object.assign(stop, { actualArrival: NOON, actualDeparture: NOON })
  await changePhone()
  await logIn(app, simulator)
  await until(() => app.pages() === `${WORK} > LeavingDCPage`)
  expect(route().status).toBe('ARRIVED_ORIGIN')
})

it.each([
  [false, 1],
  [true, 0],
])(
  'loads an old route again for the list of stops: with news by push %s, %s times',
  async (hasPush, times) => {
    simulator.control.configure({ pushNotificationEnabled: true })
    await loadRoute()
    await until(() => app.read(getPushKey))
    // Not every phone can be registered.
    if (!hasPush) app.send(fulfillApiCall(REGISTER.SUCCEEDED, undefined as never, undefined as never))
    const open = () => app.send(pushNavigation('StopListPage'))
    open()
    expect(app.read(queueSize)).toBe(0)
    clock.ahead = 301_000
    open()
    open()
    expect(app.read(queueSize)).toBe(times)
  },
)

it('opens a route that was begun on another phone once the network is back after the login', async () => {
  await logIn(app, simulator)
  await logOut()
  route().status = 'DEPARTED_ORIGIN'
  app.phone.controls.setOnline(false)
  app.send(requestApiCall('login', { username: 'lucia', password: 'Camion-12' }, LOGIN))
  await until(() => app.page() === 'RouteLoadPage')
  app.phone.controls.setOnline(true)
  await until(() => app.pages() === WORK, 5000)
})

it('opens a route that a colleague has begun, also for who was logged in before it was given to them', async () => {
  await logIn(app, simulator)
  route().status = 'DEPARTED_ORIGIN'
  await submitTruck()
  await until(() => app.pages() === WORK)
})

it("takes the office's word for a stop on which the two disagree", async () => {
  await leaveDepot()
  const [stop] = route().stops
  if (!stop) throw new Error('No stop')
  Object.assign(stop, { actualArrival: NOON, actualDeparture: NOON, actualSequenceNum: 1 })
  visitAll()
  await until(() => app.read(getRawStops)[stop.id]?.actualDeparture === NOON)
})

it.each([409, 205])('the office decides after a %i to an arrival, however much more waits', async status => {
  await leaveDepot()
  const [refused, taken] = route().stops
  simulator.control.refuse({ call: 'arriveStop', stop: refused?.key ?? '' }, { status })
  visitAll()
  const isBegun = (stop = refused) => Boolean(app.read(getRawStops)[stop?.id ?? 0]?.actualArrival)
  expect(isBegun()).toBe(true)
  await until(() => !isBegun())
  expect(isBegun(taken)).toBe(true)
})

it.each<[string, () => unknown]>([
  ['the driver opens a page', () => app.send(pushNavigation('StopArrivalDetailsPage'))],
  ['the driver comes back to the app', () => app.send(resumeApp())],
  ['the app is started again', startApp],
])('when the reload after a refusal fails, another one decides as soon as %s', async (_, act) => {
  await leaveDepot()
  const [stop] = route().stops
  simulator.control.refuse('arriveStop', { status: 409 })
  simulator.control.refuse('fetchRouteDetails', { status: 503 })
  visitAll()
  const isBegun = () => Boolean(app.read(getRawStops)[stop?.id ?? 0]?.actualArrival)
  await until(() => app.read(isRouteDoubtful) && !app.read(hasItemInQueue))
  expect(isBegun()).toBe(true)
  await app.services.saved()
  await act()
  await until(() => !isBegun())
  expect(app.read(isRouteDoubtful)).toBe(false)
})

it('opens the stops again whose visits were thrown away, though the app died before the network was back', async () => {
  await leaveDepot()
  const isDone = () => Boolean(app.read(getRawStops)[route().stops[0]?.id ?? 0]?.actualDeparture)
  app.phone.controls.setOnline(false)
  visitAll()
  expect(isDone()).toBe(true)
  app.send(resetQueueReducerState())
  await app.services.saved()
  await startApp()
  await until(() => !isDone(), 3000)
})

it("takes the office's changes also when a slow search after a new login finds no route", async () => {
  await logIn(app, simulator)
  simulator.control.delay('fetchStartedRouteViews', 300)
  app.send(loginOffline('lucia'))
  await submitTruck()
  await until(() => app.page() === 'RouteAtAGlancePage' && !app.read(hasPendingRequests))
  const added = simulator.control.addStop()
  await until(() => app.read(getRawStops)[added.id])
})

it("takes the office's changes also when work was still waiting as the route was loaded", async () => {
  await leaveDepot()
  const [first, second] = route().stops
  simulator.control.delay('arriveStop', 200)
  const at = { routeId: route().id, stopKeys: [first?.key ?? ''] }
  app.send(pushItem('arriveStop', { ...at, actualArrival: NOON }, ARRIVE_STOP))
  simulator.control.removeStop(second?.id ?? 0)
  app.send(syncRoute())
  await until(() => !app.read(getRawStops)[second?.id ?? 0])
  expect(app.read(getRawStops)[first?.id ?? 0]?.actualArrival).toBe(NOON)
})

describe('when the office has completed the route', () => {
  it.each<[string, () => void]>([
    ['a reload', () => app.send(syncRoute())],
    [
      'the report of the arrival',
      () => {
        clock.ahead = 301_000
        app.send(arriveDestinationIfPossible())
      },
    ],
  ])('%s takes it from the phone', async (_, learn) => {
    await leaveDepot()
    app.send(enableReorderPendingStopsByList())
    simulator.control.completeRoute()
    learn()
    await until(() => !app.read(getActiveRouteId))
    await until(() => app.pages() === BEFORE)
    expect(JSON.stringify(app.read(getNotification))).toContain('route.ended')
    expect(app.read(isReorderingPendingStopsByList)).toBe(false)
    expect(events().map(({ call }) => call)).toEqual(['startRoute', 'departOrigin'])
  })

  it.each(['StopArrivalDetailsPage', 'PhotoAlbumPage'] as const)(
    'a reload in the background leaves the driver on the %s',
    async page => {
      await leaveDepot()
      app.send(pushNavigation(page))
      simulator.control.completeRoute()
      app.send(syncRoute())
      await until(() => status() === 'COMPLETED')
      expect(app.page()).toBe(page)
      app.send(popNavigation(), syncRoute())
      await until(() => app.pages() === BEFORE)
    },
  )
})

describe('a report that the office refuses', () => {
  it.each([409, 205])('with %s changes nothing, and can be made again', async refusal => {
    await loadRoute()
    for (const [call, next, tap] of steps) {
      if (call === 'arriveDestination') visitAll()
      const before = status()
      simulator.control.refuse(call, { status: refusal })
      tap()
      await until(() => app.read(getNotification))
      await until(() => !app.read(hasPendingRequests) && !app.read(isArrivingDestinationOrCompletingRoute))
      expect(status()).toBe(before)
      tap()
      await until(() => status() === next)
    }
    expect(events().map(({ call }) => call)).toEqual(wholeDay)
  })

  it('is not made again by itself', async () => {
    Object.assign(route(), { lastStopIsDestination: true })
    await leaveDepot()
    simulator.control.refuse('arriveDestination', { status: 409 }, Number.POSITIVE_INFINITY)
    visitAll()
    app.send(arriveDestinationIfPossible())
    for (let times = 0; times < 3; times++) {
      const before = app.read(getLastSyncDate)
      app.send(syncRoute())
      await until(() => app.read(getLastSyncDate) !== before && !app.read(hasPendingRequests))
    }
    expect(attempts('arriveDestination')).toHaveLength(1)
    simulator.control.clearFaults()
    app.send(arriveDestinationIfPossible())
    await until(() => status() === 'ARRIVED_ORIGIN')
  })
})

it('ends no route while another load has open stops', async () => {
  const [first, second] = route().stops
  if (!first?.transport || !second) throw new Error('No stops')
  await leaveDepot()
  Object.assign(second, { transport: { id: 77, key: 'SECOND-LOAD' } })
  app.send(syncRoute())
  await until(() => app.read(getRawStops)[second.id]?.transport === 77)
  app.send(changeTransportSelection(route().id, first.transport.id, true))
  const at = { routeId: route().id, stopKeys: [first.key] }
  app.send(
    pushItem('arriveStop', { ...at, actualArrival: NOON }, ARRIVE_STOP),
    pushItem('departStop', { ...at, actualDeparture: NOON }, DEPART_STOP),
  )
  await until(() => app.read(queueSize) === 0)
  expect(app.read(hasPendingStops)).toBe(false)
  app.send(arriveDestinationIfPossible())
  await until(() => app.read(getNotification))
  expect(app.read(getNotification)).toMatchObject({ props: { id: 'driver.cant.arrive.dc' } })
  expect(status()).toBe('DEPARTED_ORIGIN')
})

it('goes on after the question for a late start, also when the app was ended meanwhile', async () => {
  simulator.control.configure({ routeStartAskDelayGreaterThan: 10, simplifiedVlDriverWorkflow: true })
  await loadRoute()
  clock.ahead = 24 * 60 * 60_000
  goOn()
  await until(() => app.page() === 'RouteDelayReasonSelectionPage')
  await app.services.saved()
  await startApp()
  expect(status()).toBe('STARTED')
  explainDelay()
  await until(() => status() === 'DEPARTED_ORIGIN')
})

it('asks again for prices that failed to come', async () => {
  simulator.control.refuse('fetchSkuPricesList', { status: 500 })
  await loadRoute()
  expect(app.read(getAllSkusPrices)).toEqual({})
  app.send(syncRoute())
  await until(() => Object.keys(app.read(getAllSkusPrices)).length > 0)
})

it('completes the route by itself with the money that the office has heard of, when the app dies meanwhile', async () => {
  await leaveDepot()
  visitAll()
  app.send(arriveDestinationIfPossible())
  await until(() => status() === 'ARRIVED_ORIGIN' && !app.read(hasItemInQueue))
  await app.services.saved()
  simulator.control.delay('completeRoute', 50, 1)
  app.send(changeReturnedValue(500), completeRouteIfPossible())
  await until(() => simulator.received.some(({ call }) => call === 'completeRoute'))
  app.kill()
  await until(() => attempts('completeRoute').length === 1)
  await startApp()
  await until(() => app.pages() === BEFORE)
  expect(route().amountReceived).toBe(500)
})

it('keeps the money as it was told as long as the office may have heard of it', async () => {
  await leaveDepot()
  visitAll()
  app.send(arriveDestinationIfPossible())
  await until(() => status() === 'ARRIVED_ORIGIN' && !app.read(hasItemInQueue))
  const tryToComplete = async (amount: number) => {
    const { length } = simulator.requests
    app.send(changeReturnedValue(amount), completeRouteIfPossible())
    await until(() => simulator.requests.slice(length).some(({ call }) => call === 'completeRoute'))
    await until(() => !app.read(state => state.route.isArrivingDestinationOrCompletingRoute))
  }
  simulator.control.refuse('completeRoute', { status: 503 })
  await tryToComplete(500)
  // The office hasn't completed the route, and the driver counts again.
  app.send(syncRoute())
  await until(() => !app.read(isReturnedValueSent))
  simulator.control.loseAnswer('completeRoute')
  await tryToComplete(400)
  app.send(changeReturnedValue(300))
  expect([app.read(getReturnedValue), route().amountReceived]).toEqual([400, 400])
})

it('completes no route with work left', async () => {
  await leaveDepot()
  app.send(completeRouteIfPossible())
  await until(() => app.read(getNotification))
  expect(app.read(getNotification)).toMatchObject({ props: { id: 'driver.cant.complete.route' } })
  expect(app.read(state => state.route.isArrivingDestinationOrCompletingRoute)).toBe(false)
})

it('asks what belongs to a late end, also after the app was ended', async () => {
  simulator.control.configure({ routeEndAskDelayGreaterThan: 10, askEndJourneyInCompleteRoute: true })
  await leaveDepot()
  visitAll()
  app.send(arriveDestinationIfPossible())
  await until(() => status() === 'ARRIVED_ORIGIN')
  clock.ahead = 24 * 60 * 60_000
  app.send(completeRouteIfPossible())
  await until(() => app.page() === 'RouteDelayReasonSelectionPage')
  await app.services.saved()
  await startApp()
  const reason = explainDelay()
  await until(() => app.read(finishHosPopupSelectors.isVisible))
  await app.services.saved()
  await startApp()
  await until(() => app.read(finishHosPopupSelectors.isVisible))
  expect([status(), app.page()]).toEqual(['COMPLETED', 'FinancialSummaryPage'])
  app.send(finishHosPopupActions.closePopUp())
  await until(() => app.pages() === BEFORE)
  await until(() => simulator.data.submissions.delays.length > 0)
  expect(simulator.data.submissions.delays).toMatchObject([
    { delayType: 'ROUTE_END', delayReason: reason && { id: reason.id } },
  ])
})

it('needs no taps but the last where the company wants it simple, and answers to its questions', async () => {
  simulator.control.configure({ simplifiedVlDriverWorkflow: true })
  simulator.control.releaseSurveys(true, ['ROUTE_COMPLETE_ROUTE'])
  Object.assign(route().equipmentAssignments[0]?.equipment ?? {}, { key: 'lucia' })
  await logIn(app, simulator)
  app.send(tryToContinueLoading({ setValue: () => {}, setError: () => {}, submit: () => {} }))
  await until(() => app.page() === 'RouteAtAGlancePage')
  goOn()
  await until(() => status() === 'DEPARTED_ORIGIN')
  visitAll()
  app.send(arriveDestinationIfPossible())
  await until(() => status() === 'ARRIVED_ORIGIN')
  app.send(completeRouteIfPossible())
  await until(() => app.page() === 'SurveyPage')
  await app.services.saved()
  await startApp()
  await until(() => app.page() === 'SurveyPage')
  app.send(changeAnswerValue('A crate'), submitSurvey)
  await until(() => !app.read(isLoggedIn))
  await until(() => app.pages() === 'SettingsPage > LoginPage')
  expect(app.read(getActiveRouteId)).toBeUndefined()
  expect(simulator.data.submissions.surveys).toHaveLength(1)
})

it('keeps what the driver noted of an order when the server gives it another id', async () => {
  await loadRoute()
  const [stop] = route().stops
  const [line] = stop?.orders[0]?.lineItems ?? []
  if (!stop || !line) throw new Error('No line item')
  const order = { key: 'made-here', number: '1', lineItems: [{ key: 'line', sku: { id: line.sku.id } }] }
  app.send(
    pushItem(
      'addOrder',
      { routeId: route().id, stopId: stop.id, stopKey: stop.key, orderWithKeyEnabled: true, order },
      ADD_ORDER,
    ),
  )
  const findId = () => Object.values(app.read(getRawOrders)).find(({ key }) => key === order.key)?.id ?? 0
  const phoneId = findId()
  app.send(changePaymentMethodToOrders(stop.id, { [phoneId]: { id: phoneId, orderPayments: [] } }))
  app.send(openPayments(phoneId))
  await until(() => app.read(queueSize) === 0)
  const loaded = app.read(getLastSyncDate)
  app.send(syncRoute())
  await until(() => app.read(getLastSyncDate) !== loaded)
  expect(Object.keys(app.read(getPaymentMethodsChangedToOrder))).toEqual([String(findId())])
  expect(app.read(getDataToChangePaymentMethods).orderId).toBe(findId())
})

it('begins a route without a plan where the driver is', async () => {
  await logIn(app, simulator)
  app.send(requestApiCall('fetchEquipment', { equipmentKey: 'VAN-1' }, FETCH_EQUIPMENT))
  await until(() => app.read(equipment.getActiveEquipmentId))
  app.phone.controls.failNext(GPS, GPS_GET_LAST_KNOWN_POSITION_FUNCTION)
  app.send(announceTrailview())
  await until(() => app.read(getNotification))
  app.phone.controls.setPosition({ latitude: -34.9, longitude: -56.2 })
  app.send(announceTrailview())
  await until(() => app.pages() === WORK)
  expect(simulator.data.routes.at(-1)).toMatchObject({
    origLatitude: -34.9,
    equipmentAssignments: [{ equipment: { key: 'VAN-1' } }],
  })
})
