import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { LineItem, Stop } from '../simulator/records'
import { fulfillApiCall, networkOff, networkOn, requestApiCall } from '../src/calls/connectivity/actions'
import { processQueue, pushItem } from '../src/calls/queue/actions'
import { hasFetchRouteDetailsInQueue, isProcessingQueue } from '../src/calls/queue/selectors'
import { getEnableReasonsToCancelAStop } from '../src/configuration/selectors'
import { getPasswordErrorText } from '../src/login/errorTexts'
import { confirmOrder } from '../src/orders/confirmOrder'
import { isAvailable } from '../src/plugins/chat/selectors'
import {
  ARRIVE_DESTINATION,
  ARRIVE_STOP,
  arriveDestinationIfPossible,
  DEPART_ORIGIN,
  DEPART_STOP,
  deliveryDetailActions,
  REDELIVER_STOP,
  selectStop,
  syncRoute,
} from '../src/route/actions'
import {
  getActiveRouteId,
  getPendingStops,
  getRawLineItems,
  getRawStops,
  getSelectedStopOrders,
  getTotalAmountOfSelectedStop,
  isArrivingDestinationOrCompletingRoute,
  isFetchingRouteDetails,
  isLoadingDeliver,
} from '../src/route/selectors'
import { CHANGE_PASSWORD, FORGOT_PASSWORD, LOGIN } from '../src/session/security/actions'
import { hasValidSession, isLoggedIn } from '../src/session/security/selectors'
import { checkRow } from '../src/stopService/items/checkRow'
import { deliveryDetailSelectors } from '../src/stopService/selectors'
import { getSurveyTriggers } from '../src/survey/selectors'
import { popNavigation } from '../src/ui/actions'
import { getNotification } from '../src/ui/notification/selectors'
import {
  app,
  changeDriver,
  changePhone,
  device,
  loadOtherRoute,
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
  deliver,
  edit,
  isSent,
  isSettled,
  leave,
  openNewOrder,
  rowOf,
  say,
  startService,
  typeWater,
} from './visit'

const LOGIN_PAGE = 'SettingsPage > LoginPage'
const DRIVER = { username: 'lucia', password: 'Camion-12' }
const NOON = '2026-01-01T12:00:00.000Z'

startEachTestAnew()

/** The driver is on the list of stops. */
beforeEach(async () => {
  const load = route().stops[0]?.transport
  Object.assign(route(), {
    status: 'DEPARTED_ORIGIN',
    stops: route().stops.slice(0, 2),
    manifests: route().manifests.filter(({ transport }) => transport === load),
  })
  simulator.control.releaseSurveys(true, ['ROUTE_COMPLETE_ROUTE'])
  simulator.control.requireApprovals(true)
  simulator.control.offerChat(true)
  await logIn(app, simulator)
  await until(() => app.page() === 'StopListPage')
})

describe('after a new login', () => {
  /** The server is ill while the driver serves a customer. */
  async function serveFirstStop() {
    simulator.control.refuse('arriveStop', { status: 503 }, Number.POSITIVE_INFINITY)
    const [stop] = route().stops
    const at = { routeId: route().id, stopKeys: [stop?.key ?? ''] }
    app.send(
      pushItem('arriveStop', { ...at, actualArrival: NOON }, ARRIVE_STOP),
      pushItem('departStop', { ...at, actualDeparture: NOON }, DEPART_STOP),
    )
    await logOut()
    return () => app.read(getRawStops)[stop?.id ?? 0]?.actualDeparture
  }
  /** The server fails in the middle of it: the driver goes on without. */
  async function logInCutShort() {
    simulator.control.refuse('fetchStartedRouteViews', { status: 500 })
    app.send(requestApiCall('login', DRIVER, LOGIN))
    await until(() => app.read(isLoggedIn))
    await until(() => !app.read(isLoggedIn))
    simulator.control.stop()
    app.send(requestApiCall('login', DRIVER, LOGIN))
    await until(() => app.page() === 'StopListPage')
  }
  const recover = () => {
    simulator.control.clearFaults()
    app.send(processQueue())
  }

  it.each([
    ['', async () => {}],
    [
      ', a restart',
      async () => {
        await app.services.saved()
        await startApp()
      },
    ],
  ])('what the server has not heard of%s stays done', async (_, meanwhile) => {
    const doneAt = await serveFirstStop()
    await meanwhile()
    await logIn(app, simulator)
    await until(() => app.page() === 'StopListPage')
    expect(doneAt()).toBe(NOON)
    recover()
    await until(isSent)
    expect(route().stops[0]?.actualDeparture).toBe(NOON)
    expect(doneAt()).toBe(NOON)
  })

  it('what the phone has forgotten is done again once the server has heard of it', async () => {
    const doneAt = await serveFirstStop()
    await app.services.saved()
    app.kill()
    await device.storage.write(new Map([['state/driver', 'broken']]))
    await startApp()
    await logIn(app, simulator)
    await until(() => app.page() === 'StopListPage')
    expect(doneAt()).toBe(undefined)
    recover()
    await until(() => doneAt() === NOON)
  })

  describe('of another driver, what was counted at the open stop', () => {
    const line = () => route().stops[0]?.orders[0]?.lineItems[0]
    const onPhone = () => app.read(getRawLineItems)[line()?.id ?? 0]?.actualSize1 ?? 0
    /** The server is ill: the count waits. */
    async function countFive() {
      await arriveAndLook()
      await until(isSent)
      simulator.control.refuse('sendLineItemList', { status: 503 }, Number.POSITIVE_INFINITY)
      edit(line(), { quantity1: 5 })
      deliver()
      await until(() => !app.read(isLoadingDeliver))
    }
    async function comeBack() {
      await changeDriver()
      await logOut()
      await logIn(app, simulator)
    }

    it('still is, before the server has heard of it too', async () => {
      await countFive()
      const price = app.read(getTotalAmountOfSelectedStop)
      await comeBack()
      app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
      await until(() => app.read(getTotalAmountOfSelectedStop) === price)
      recover()
      await until(isSent)
      leave()
      await until(() => route().stops[0]?.actualDeparture && isSent())
      expect([line()?.actualSize1, onPhone()]).toEqual([5, 5])
    })

    it('says nothing of a second visit', async () => {
      await countFive()
      const stopKeys = [route().stops[0]?.key ?? '']
      const visit = { routeId: route().id, stopKeys, newKeys: ['again'], actualDeparture: NOON }
      app.send(pushItem('redeliverStop', { ...visit, undeliverableCodeId: 1 }, REDELIVER_STOP))
      await comeBack()
      recover()
      await until(() => app.read(getPendingStops).some(({ key }) => key === 'again'))
      expect(onPhone()).toBe(0)
    })
  })

  it('of another driver, his route stays, though a reload of the one before still waited', async () => {
    await serveFirstStop()
    await logInCutShort()
    await until(() => app.read(hasFetchRouteDetailsInQueue))
    simulator.control.start()
    await changeDriver()
    await loadOtherRoute()
    const routeId = app.read(getActiveRouteId)
    recover()
    await until(isSent)
    expect([routeId === route().id, app.read(getActiveRouteId)]).toEqual([false, routeId])
  })

  it('the customer pays for what he takes after all, though the office was told of less', async () => {
    const [lager] = route().stops[0]?.orders[0]?.lineItems ?? []
    await arriveAndLook()
    const price = app.read(getTotalAmountOfSelectedStop)
    edit(lager, { quantity1: 6 })
    deliver()
    await until(isSettled)
    app.send(checkRow(rowOf(lager)))
    await logOut()
    await logIn(app, simulator)
    await until(() => !app.read(isFetchingRouteDetails))
    app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
    await until(() => app.read(getTotalAmountOfSelectedStop) === price)
  })

  it('the logout before it takes nothing away, however late the server answers', async () => {
    simulator.control.delay('logout', 300)
    await logOut()
    await logIn(app, simulator)
    await until(() => simulator.requests.some(({ call, status }) => call === 'logout' && status))
    await new Promise(resolve => setTimeout(resolve, 20))
    const next = simulator.requests.length
    app.send(syncRoute())
    await until(() => simulator.requests[next]?.status)
    expect(simulator.requests[next]?.status).toBe(200)
  })

  it('the route opens also when a write is refused while it is being loaded', async () => {
    await logOut()
    simulator.control.delay('fetchRouteDetails', 100)
    app.send(requestApiCall('login', DRIVER, LOGIN))
    await until(() => app.read(isFetchingRouteDetails))
    // As after a conflict.
    app.send(syncRoute(true, true))
    await until(() => app.page() === 'StopListPage')
  })

  it('that the network cuts short, the route is still there, and follows the office once it can', async () => {
    await logOut()
    await logInCutShort()

    simulator.control.expireSessions()
    const { id } = simulator.control.addStop()
    simulator.control.start()
    app.send(networkOff(), networkOn())
    await until(() => app.read(getRawStops)[id])
    expect(app.read(hasValidSession)).toBe(true)
    expect(app.page()).toBe('StopListPage')
  })

  it.each([
    ['the server is back', () => app.send(networkOff(), networkOn())],
    [
      'the app starts again',
      async () => {
        await app.services.saved()
        await startApp()
      },
    ],
    ['the end of the route needs one', () => app.send(arriveDestinationIfPossible())],
  ])('without a network, there is a session as soon as %s', async (_, comeBack) => {
    simulator.control.stop()
    await logOut()
    app.send(requestApiCall('login', DRIVER, LOGIN))
    await until(() => app.page() === 'StopListPage')
    expect(app.read(hasValidSession)).toBe(false)
    app.send(arriveDestinationIfPossible())
    await until(() => !app.read(isArrivingDestinationOrCompletingRoute))
    // What fails in the background says the same in its own way, and may take the place of this notice.
    expect(JSON.stringify(app.read(getNotification))).toMatch(/loader.server.unreachable|CONNECTIVITY_LOST/)
    expect(app.page()).toBe('StopListPage')
    simulator.control.start()
    await comeBack()
    await until(() => app.read(hasValidSession))
    expect(app.page()).toBe('StopListPage')
  })

  it.each([
    ['', () => {}],
    [', also without a network', () => simulator.control.stop()],
  ])("the company's questions, its managers and the chat are there as before%s", async (_, loseNetwork) => {
    const isAsBefore = () =>
      app.read(getSurveyTriggers).includes('ROUTE_COMPLETE_ROUTE') &&
      app.read(getEnableReasonsToCancelAStop) &&
      app.read(isAvailable)
    await until(isAsBefore)
    loseNetwork()
    await logOut()
    app.send(requestApiCall('login', DRIVER, LOGIN))
    await until(() => app.page() === 'StopListPage')
    simulator.control.start()
    app.send(networkOff(), networkOn())
    await until(isAsBefore)
  })

  it('a route that the office has completed stays until its work is sent', async () => {
    const doneAt = await serveFirstStop()
    simulator.control.completeRoute()
    await logIn(app, simulator)
    await until(() => app.page() === 'RouteLoadPage')
    expect(doneAt()).toBe(NOON)
    recover()
    await until(isSent)
    await until(() => app.read(getActiveRouteId) === undefined)
    expect(app.page()).toBe('RouteLoadPage')
  })
})

describe('what the customer did not take costs nothing on another phone either:', () => {
  const refuse = (item?: Pick<LineItem, 'id'>) => {
    app.send(deliveryDetailActions.removeItem(rowOf(item)))
    deliver()
  }
  it.each<[string, number, (stop?: Stop) => unknown]>([
    ['an item, without a reason', 106811, stop => refuse(stop?.orders[0]?.lineItems[0])],
    [
      'a sale',
      140971,
      async () => {
        await openNewOrder()
        typeWater(2)
        app.send(confirmOrder)
        await until(() => isSent() && app.page() !== 'AddOrderPage')
        app.send(deliveryDetailActions.startItemChecking())
        const sold = () => app.read(getSelectedStopOrders).find(({ newOrder }) => newOrder)?.lineItems?.[0]
        await until(() =>
          app.read(deliveryDetailSelectors.getItems).some(({ entity }) => entity.id === sold()),
        )
        refuse({ id: sold() ?? 0 })
      },
    ],
    [
      'an order that another app canceled',
      41175,
      stop => {
        const [order] = stop?.orders ?? []
        const message = { action: 'vl.driver.cancelOrder', stopKey: stop?.key, orderKey: order?.number }
        say(message)
      },
    ],
  ])('%s', async (_, price, change) => {
    const [stop] = route().stops
    await arriveAndLook()
    await until(isSent)
    await change(stop)
    await until(() => simulator.diary.some(({ call }) => /send(LineItem|Order)List/.test(call)))
    await until(isSettled)
    expect(app.read(getTotalAmountOfSelectedStop)).toBe(price)
    await changePhone()
    await logIn(app, simulator)
    await until(() => app.read(getPendingStops).length > 0)
    app.send(({ state }) => getPendingStops(state).slice(0, 1).map(selectStop))
    deliver()
    await until(isSettled)
    expect(app.read(getTotalAmountOfSelectedStop)).toBe(price)
  })
})

describe('a password that was', () => {
  const password = 'Camion-13'
  const passwords = { currentPassword: DRIVER.password, newPassword: password, confirmNewPassword: password }
  const logInAgain = () =>
    app.send(requestApiCall('login', { ...DRIVER, password, ignoreCallsAfterLogin: true }, LOGIN))

  it.each<[string, object, pages: readonly string[], answer: () => void]>([
    ['changed', { password }, ['LoginPage'], logInAgain],
    [
      'forgotten',
      { password },
      ['LoginPage', 'ForgotPasswordPage'],
      () => {
        app.send(popNavigation())
        logInAgain()
      },
    ],
    [
      'expired',
      { isExpired: true },
      ['LoginPage', 'ChangePasswordPage'],
      () => app.send(requestApiCall('changePassword', { ...DRIVER, ...passwords }, CHANGE_PASSWORD)),
    ],
  ])('%s is asked for at the stop, and the work goes on there', async (_, change, asked, answer) => {
    await arriveAndLook()
    await until(isSent)
    const pages = app.pages()
    simulator.control.expireSessions()
    Object.assign(simulator.data.users.find(({ login }) => login === DRIVER.username) ?? {}, change)
    app.send(syncRoute())
    await until(
      () =>
        app.page() !== 'StopArrivalItemDetailsPage' &&
        app.read(getPasswordErrorText) === 'loader.session.expired',
    )
    if (asked.at(-1) === 'ForgotPasswordPage') {
      app.send(requestApiCall('forgotPassword', DRIVER, FORGOT_PASSWORD))
    }
    const typing = [pages, ...asked].join(' > ')
    await until(() => app.pages() === typing)
    expect(app.read(isLoggedIn)).toBe(true)

    // Nothing that is done meanwhile takes the page away.
    const known = simulator.requests.length
    startService()
    await until(() => simulator.requests.slice(known).some(({ status }) => status === 403))
    await until(() => !app.read(isProcessingQueue))
    expect(app.pages()).toBe(typing)

    answer()
    await until(isSent)
    expect(app.pages()).toBe(pages)
    expect(route().stops[0]?.actualService).toBeTruthy()
  })

  it('changed is asked for once, though a call had begun to look for the old one', async () => {
    let isFound = false
    const get = vi.spyOn(device.credentials, 'get').mockImplementation(async () => {
      await until(() => isFound)
      return DRIVER.password
    })
    simulator.control.expireSessions()
    Object.assign(simulator.data.users.find(({ login }) => login === DRIVER.username) ?? {}, { password })
    app.send(syncRoute())
    await until(() => get.mock.calls.length > 0)
    app.send(requestApiCall('login', { ...DRIVER, password, ignoreCallsAfterLogin: true }, LOGIN))
    await until(() => app.read(hasValidSession))
    const isLoaded = ({ call, status }: { readonly call?: string; readonly status?: number }) =>
      call === 'fetchRouteDetails' && status === 200
    const count = simulator.requests.filter(isLoaded).length
    isFound = true
    await until(() => simulator.requests.filter(isLoaded).length > count)
    expect([app.page(), app.read(hasValidSession)]).toEqual(['StopListPage', true])
  })
})

it.each([
  ['departure', DEPART_ORIGIN],
  ['arrival', ARRIVE_DESTINATION],
])('a late answer to the %s opens no page once the driver has logged out', async (_, { SUCCEEDED }) => {
  await logOut()
  app.send(fulfillApiCall<unknown, unknown>(SUCCEEDED as never, { routeId: route().id }, {}))
  expect(app.pages()).toBe(LOGIN_PAGE)
})
