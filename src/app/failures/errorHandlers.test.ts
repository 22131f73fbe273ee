import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { clock } from '../../../test/driverApp'
import { networkOff, networkOn, requestApiCall, serverOff } from '../../calls/connectivity/actions'
import { pushItem } from '../../calls/queue/actions'
import { hasItemInQueue } from '../../calls/queue/selectors'
import { FETCH_DRIVER, FETCH_MILEAGE_REPORT, START_DUTY } from '../../driver/actions'
import { FETCH_EQUIPMENT } from '../../equipment/actions'
import { createTestApp, refused, type TestApp, unreachable } from '../../login/testApp'
import {
  FETCH_ROUTE_DETAILS,
  FETCH_SIZE_ALIAS,
  SEND_CONSIGNEE,
  SEND_LINE_ITEM_LIST,
  SEND_STOP_GEOLOCATION,
  SEND_STOPS_TO_REORDER,
  UNDELIVER_STOP,
} from '../../route/actions'
import { changeRouteSelection } from '../../routeView/actions'
import type { ApiCallName, ArgsOf } from '../../server/callServer'
import type { CallFlags } from '../../server/callSet'
import type { Answer } from '../../server/http'
import { BIND_MODULE, FETCH_APP_VERSION, LOG_DEVICE } from '../../session/mobileDevice/actions'
import { CHANGE_PASSWORD, LOGIN, LOGOUT } from '../../session/security/actions'
import type { RequestActionSet } from '../../store/requestActionSet'
import type { Sendable } from '../../store/sendable'
import { resetNavigation } from '../../ui/actions'
import type { PageName } from '../../ui/pages'

let app: TestApp
let reported: string[]
let start: number

beforeEach(async () => {
  vi.useFakeTimers()
  app = await createTestApp()
  app.send(resetNavigation(['SettingsPage', 'LoginPage']))
  app.send(requestApiCall('login', { username: 'dana', password: 'secret' }, LOGIN))
  await vi.advanceTimersByTimeAsync(100)
  app.calls.length = 0
  start = Date.now()
  reported = []
  vi.spyOn(app.services.reports, 'reportError').mockImplementation(async ({ error }) => {
    reported.push((error as Error).message)
  })
})
afterEach(() => {
  vi.useRealTimers()
})

// biome-ignore lint/suspicious/noExplicitAny: any set will do
type AnySet = RequestActionSet<any, any>

interface Call {
  readonly name: ApiCallName
  readonly args: object
  readonly set: AnySet
}
const call = <Name extends ApiCallName>(name: Name, args: ArgsOf<Name> & CallFlags, set: AnySet): Call => ({
  name,
  args,
  set,
})

/** What the caller has heard, oldest first. */
function heardOn({ FAILED }: AnySet): string {
  const prefix = FAILED.slice(0, -'FAILED'.length)
  const { actions } = JSON.parse(app.services.reports.getReadableExtraInfo())
  return Object.values(actions as Readonly<Record<string, { type: string; at: number }>>)
    .filter(({ type, at }) => type.startsWith(prefix) && at > start)
    .map(({ type }) => type.slice(prefix.length))
    .filter(member => member !== 'REQUESTED' && member !== 'QUEUED')
    .join(' ')
}

const readNotice = () =>
  app.read(({ notification: { notice } }) => {
    if (!notice) return ''
    if (notice.spec === 'NOTIFICATION_SPEC_MESSAGE_WITH_INTL_CONTENT') return notice.props.id
    return [notice.spec.replace('NOTIFICATION_SPEC_', ''), ...Object.values(notice.props ?? {})].join(' ')
  })

const because = (key: string) => ({ errorMessages: [{ resource: { key } }] })
const unknownDbError = refused(500, because('System.Uknown_DB_Error'))

const duty = { hosType: 'ON_DUTY', eventTime: '2026-12-22T08:00:00.000Z' } as const
const at = { routeId: 5, stopKeys: ['S1'] }
const position = { ...at, accuracy: 5, latitude: 1, longitude: 2 }

type Sent = readonly (ApiCallName | [ApiCallName, args: object])[]

/** The calls of these names that went out, and every login. */
function expectSent(sent: Sent) {
  const expected = sent.map(item =>
    typeof item === 'string' ? { name: item } : { name: item[0], args: item[1] },
  )
  const names = new Set(['login', ...expected.map(({ name }) => name)])
  expect(app.calls.filter(({ name }) => names.has(name))).toMatchObject(expected)
}

type Answers = readonly Answer[] | { readonly [Name in ApiCallName]?: readonly Answer[] }

function answerWith(answers: Answers, name: ApiCallName) {
  const byName = Array.isArray(answers) ? { [name]: answers } : answers
  for (const [name, list] of Object.entries(byName)) app.answers[name as ApiCallName] = [...list]
}

describe('when the server answers', () => {
  it.each<[string, Call, Answers, heard: string, notice: string, sent: Sent]>([
    [
      'an unknown error to the load of a route, it is asked the older way, once',
      call('fetchRouteDetails', { routeId: 5 } as never, FETCH_ROUTE_DETAILS),
      [unknownDbError, unknownDbError],
      'CANCELLED FAILED',
      'SERVER_ERROR 500 FETCH_ROUTE_DETAILS_FAILED',
      ['fetchRouteDetails', ['fetchRouteDetails', { orderWithKeyEnabled: false }], 'fetchI18nKey'],
    ],
    [
      "that it doesn't know the module, it gets the older name, once",
      call('bindModule', { deviceId: 7 } as never, BIND_MODULE),
      [refused(400), refused(400)],
      'CANCELLED FAILED',
      'SERVER_ERROR 400 BIND_MODULE_FAILED',
      ['bindModule', ['bindModule', { module: 'MERCHANDISER' }]],
    ],
    [
      "that it doesn't know where a position comes from, it gets the older name",
      call('sendStopGeolocation', { ...position, provider: 'PASSIVE' } as never, SEND_STOP_GEOLOCATION),
      [refused(400)],
      'CANCELLED SUCCEEDED',
      '',
      ['sendStopGeolocation', ['sendStopGeolocation', { provider: 'NETWORK' }]],
    ],
    [
      'the same to an older name, that is all',
      call('sendStopSignatureGeolocation', { ...position, provider: 'GPS' } as never, SEND_STOP_GEOLOCATION),
      [refused(400)],
      'FAILED',
      '',
      ['sendStopSignatureGeolocation'],
    ],
    [
      'that there is no version for the phone, there is nothing to update',
      call('fetchAppVersion', { mobileDeviceId: 7 } as never, FETCH_APP_VERSION),
      [refused(412, because('MobileVersion.NotFoundException'))],
      'SUCCEEDED',
      '',
      ['fetchAppVersion'],
    ],
    [
      'that the version has no checksum, the driver calls support',
      call('fetchAppVersion', { mobileDeviceId: 7 } as never, FETCH_APP_VERSION),
      [refused(500, because('apk.checksum.not.present'))],
      'FAILED',
      'apk.checksum.not.present',
      ['fetchAppVersion'],
    ],
    [
      'no to what only the office needs, nobody is told',
      call('logDevice', {} as never, LOG_DEVICE),
      [refused(500)],
      'FAILED',
      '',
      ['logDevice'],
    ],
    [
      'no to what is never needed, nobody is told',
      call('fetchSizeAlias', {}, FETCH_SIZE_ALIAS),
      [refused(500)],
      'FAILED',
      '',
      ['fetchSizeAlias'],
    ],
    [
      'no to a caller with words of its own, there is no notice',
      call('fetchEquipment', { equipmentKey: 'T-1' }, FETCH_EQUIPMENT),
      [refused(500)],
      'FAILED',
      '',
      ['fetchEquipment'],
    ],
    [
      'that the user is no driver, the login page says so',
      call('fetchDriver', { username: 'office' }, FETCH_DRIVER),
      [{ error: { notDriver: true } }],
      'FAILED',
      '',
      ['fetchDriver'],
    ],
    [
      'no to a new password, the page says why',
      call('changePassword', { username: 'dana' } as never, CHANGE_PASSWORD),
      [refused(412)],
      'FAILED',
      '',
      ['changePassword'],
    ],
    [
      'that it is too old for a report, the driver is told so',
      call('fetchMileageReport', {} as never, FETCH_MILEAGE_REPORT),
      [refused(404)],
      'FAILED',
      'server.featureNotSupported',
      ['fetchMileageReport'],
    ],
    [
      'no to a report, the driver is told',
      call('fetchMileageReport', {} as never, FETCH_MILEAGE_REPORT),
      [refused(500)],
      'FAILED',
      'SERVER_ERROR 500 FETCH_MILEAGE_REPORT_FAILED',
      ['fetchMileageReport'],
    ],
    [
      'why not, the driver reads its own words',
      call('fetchMileageReport', {} as never, FETCH_MILEAGE_REPORT),
      {
        fetchMileageReport: [refused(412, because('Mileage.closed'))],
        fetchI18nKey: [{ data: { value: 'Closed' } }],
      },
      'FAILED',
      'TRANSLATED_SERVER_ERROR Mileage.closed Closed',
      ['fetchMileageReport', ['fetchI18nKey', { key: 'Mileage.closed' }]],
    ],
    [
      "that the driver's hours have changed, they are read again",
      call('startDuty', { ...duty, driverId: 3 }, START_DUTY),
      [refused(409)],
      'SUCCEEDED',
      'driver.warn.syncing',
      ['startDuty', 'fetchDriverStatus'],
    ],
    [
      "the same, and they can't be read",
      call('startDuty', { ...duty, driverId: 3 }, START_DUTY),
      { startDuty: [refused(412)], fetchDriverStatus: [refused(500)] },
      'FAILED',
      'SERVER_ERROR 500 FETCH_DRIVER_STATUS_FAILED',
      ['startDuty', 'fetchDriverStatus'],
    ],
    [
      "that a helper's hours have changed, it counts as done",
      call('startDuty', { ...duty, driverId: 8 }, START_DUTY),
      [refused(409)],
      'SUCCEEDED',
      '',
      ['startDuty'],
    ],
    [
      'that it has forgotten the session, the driver is logged in again and sees nothing',
      call('fetchSizeAlias', {}, FETCH_SIZE_ALIAS),
      [refused(403)],
      'CANCELLED SUCCEEDED',
      '',
      ['fetchSizeAlias', ['login', { username: 'dana', password: 'secret' }], 'fetchSizeAlias'],
    ],
    [
      'the same after the new login too, it is not asked for ever',
      call('fetchMileageReport', {} as never, FETCH_MILEAGE_REPORT),
      Array.from({ length: 9 }, () => refused(403)),
      'CANCELLED FAILED',
      'SERVER_ERROR 403 FETCH_MILEAGE_REPORT_FAILED',
      ['fetchMileageReport', 'login', 'fetchMileageReport'],
    ],
    [
      'no from another address, that is all',
      call('fetchMileageReport', { server: 'https://other.velmora.example' } as never, FETCH_MILEAGE_REPORT),
      [refused(403)],
      'FAILED',
      'SERVER_ERROR 403 FETCH_MILEAGE_REPORT_FAILED',
      ['fetchMileageReport'],
    ],
  ])('%s', async (_, { name, args, set }, answers, heard, notice, sent) => {
    answerWith(answers, name)
    app.send(requestApiCall(name, args as never, set))
    await vi.advanceTimersByTimeAsync(100)
    expect({ heard: heardOn(set), notice: readNotice() }).toEqual({ heard, notice })
    expectSent(sent)
  })

  it.each([
    ['at once', 2],
    ['one after the other', 50],
  ])('that it has forgotten the session to several calls, %s, one login is enough', async (_, delay) => {
    app.answers.fetchSizeAlias = [refused(403)]
    app.answers.fetchMileageReport = [refused(403)]
    app.delays.fetchMileageReport = delay
    app.delays.login = 20
    app.send(requestApiCall('fetchSizeAlias', {}, FETCH_SIZE_ALIAS))
    app.send(requestApiCall('fetchMileageReport', {} as never, FETCH_MILEAGE_REPORT))
    await vi.advanceTimersByTimeAsync(100)
    expect([heardOn(FETCH_SIZE_ALIAS), heardOn(FETCH_MILEAGE_REPORT)]).toEqual([
      'CANCELLED SUCCEEDED',
      'CANCELLED SUCCEEDED',
    ])
    expectSent(['fetchSizeAlias', 'fetchMileageReport', 'login', 'fetchSizeAlias', 'fetchMileageReport'])
  })

  it('that it has forgotten the session, a clock that was set back changes nothing', async () => {
    app.answers.fetchMileageReport = [refused(403)]
    clock.ahead = -600_000
    app.send(requestApiCall('fetchMileageReport', {} as never, FETCH_MILEAGE_REPORT))
    await vi.advanceTimersByTimeAsync(100)
    clock.ahead = 0
    expectSent(['fetchMileageReport', 'login', 'fetchMileageReport'])
  })

  it('that the session is gone to a logout, the login page has nothing to say about it', async () => {
    app.answers.logout = refused(403)
    app.send(requestApiCall('logout', {}, LOGOUT))
    await vi.advanceTimersByTimeAsync(100)
    expect([app.pages(), app.message()]).toEqual(['SettingsPage > LoginPage', ''])
  })

  it.each<[string, Answer, page: string]>([
    ['no, the driver types the password', refused(403), 'RouteLoadPage > LoginPage'],
    ['nothing, the driver goes on working', unreachable, 'RouteLoadPage'],
    ['that it is busy, the driver goes on working', refused(503), 'RouteLoadPage'],
  ])('to the silent login with %s', async (_, answer, page) => {
    app.send(resetNavigation(['RouteLoadPage']))
    app.answers.login = answer
    for (const name of ['fetchSizeAlias', 'fetchMileageReport'] as const) app.answers[name] = refused(403)
    app.send(requestApiCall('fetchSizeAlias', {}, FETCH_SIZE_ALIAS))
    app.send(requestApiCall('fetchMileageReport', {} as never, FETCH_MILEAGE_REPORT))
    await vi.advanceTimersByTimeAsync(100)
    expect([heardOn(FETCH_SIZE_ALIAS), heardOn(FETCH_MILEAGE_REPORT), app.pages()]).toEqual([
      'FAILED',
      'FAILED',
      page,
    ])
  })
})

describe('when the server answers a queued write with', () => {
  const undeliver = call('undeliverStop', { ...at } as never, UNDELIVER_STOP)
  const goods = call('sendLineItemList', { lineItemList: [] }, SEND_LINE_ITEM_LIST)
  const order = call('sendStopsToReorder', { ...at, stops: { 3: { key: 'A' } } }, SEND_STOPS_TO_REORDER)
  const place = call('sendStopGeolocation', { ...position, provider: 'GPS' } as never, SEND_STOP_GEOLOCATION)
  const loadedRoute = { route: { id: 5 } } as never

  it.each<[string, Call, Answer | Answer[], heard: string, notice: string, reportedStatus?: number]>([
    ['a conflict, it leaves', undeliver, refused(409), 'DEQUEUED', '', 409],
    ['a conflict over goods, it leaves', goods, refused(409), 'DEQUEUED', '', 409],
    [
      'a no for good, it leaves, and the driver hears of it',
      undeliver,
      refused(412),
      'DEQUEUED',
      'driver.queue.write.failed',
      412,
    ],
    [
      'the same over an order of stops that an older app kept as a table, it leaves too',
      order,
      refused(412),
      'DEQUEUED',
      'driver.queue.write.failed',
      412,
    ],
    ['the same over a position, it leaves', place, refused(412), 'DEQUEUED', '', 412],
    [
      'news from the office, it leaves, and the route is loaded again',
      goods,
      refused(205),
      'DEQUEUED',
      'driver.warn.syncing',
      205,
    ],
    [
      'a failure, it waits, and the driver sees nothing',
      undeliver,
      [refused(500)],
      'FAILED SUCCEEDED',
      '',
      500,
    ],
    ['a failure over a position, it leaves', place, refused(500), 'DEQUEUED', '', 500],
    ['a lost session, it goes again after a login', undeliver, [refused(403)], 'SUCCEEDED', ''],
    [
      'the same although the session works, it leaves, and the driver hears of it',
      undeliver,
      refused(403),
      'DEQUEUED',
      'driver.queue.write.failed',
      403,
    ],
    [
      'the same, and then a failure, it waits like any other',
      undeliver,
      [refused(403), refused(403), refused(500)],
      'FAILED SUCCEEDED',
      '',
      500,
    ],
    ['nothing, it waits', undeliver, unreachable, 'FAILED', 'CONNECTIVITY_LOST'],
    ['a word of a proxy, it waits, and the driver sees nothing', undeliver, refused(503), 'FAILED', '', 503],
    [
      "the same, and it isn't worth a second try, it leaves",
      call('sendConsignee', {} as never, SEND_CONSIGNEE),
      refused(503),
      'DEQUEUED',
      '',
      503,
    ],
  ])('%s', async (_, { name, args, set }, answer, heard, notice, status) => {
    app.answers[name] = answer
    app.send(pushItem(name, args as never, set, name === 'sendConsignee'))
    await vi.advanceTimersByTimeAsync(100)
    expect({ heard: heardOn(set), notice: readNotice() }).toEqual({ heard, notice })
    expect(app.read(hasItemInQueue)).toBe(heard === 'FAILED')
    expect(reported).toEqual(status ? [`[${status}] ${set.FAILED}`] : [])
  })

  describe('a failure every time', () => {
    const write = () => app.send(pushItem('undeliverStop', undeliver.args as never, UNDELIVER_STOP))
    const tries = () => app.calls.filter(({ name }) => name === 'undeliverStop').length
    beforeEach(() => {
      app.answers.undeliverStop = refused(500)
      write()
    })

    it('it leaves after some tries, and the next one at once, until one succeeds', async () => {
      await vi.advanceTimersByTimeAsync(2_000)
      expect(app.read(hasItemInQueue)).toBe(false)
      expect([tries(), readNotice()]).toEqual([5, 'driver.queue.write.failed'])
      write()
      await vi.advanceTimersByTimeAsync(20)
      expect([tries(), app.read(hasItemInQueue)]).toEqual([7, false])

      delete app.answers.undeliverStop
      write()
      await vi.advanceTimersByTimeAsync(20)
      app.answers.undeliverStop = refused(500)
      write()
      await vi.advanceTimersByTimeAsync(20)
      expect(app.read(hasItemInQueue)).toBe(true)
    })

    it('it stays as long as the server fails over everything', async () => {
      app.answers.fetchUserConfiguration = refused(500)
      await vi.advanceTimersByTimeAsync(6_000)
      expect([tries() > 8, app.read(hasItemInQueue)]).toEqual([true, true])
      delete app.answers.undeliverStop
      delete app.answers.fetchUserConfiguration
      await vi.advanceTimersByTimeAsync(1_000)
      expect(heardOn(UNDELIVER_STOP)).toMatch(/FAILED SUCCEEDED$/)
    })
  })

  it.each([
    ['a conflict', 409, []],
    ['news from the office', 205, ['[205] stop/UNDELIVER_STOP_FAILED']],
  ])('%s while the route is loaded, the route is loaded again', async (_, status, reports) => {
    app.send(changeRouteSelection(loadedRoute, true))
    app.answers.undeliverStop = refused(status)
    app.send(pushItem('undeliverStop', undeliver.args as never, UNDELIVER_STOP))
    await vi.advanceTimersByTimeAsync(100)
    expect({ heard: heardOn(UNDELIVER_STOP), notice: readNotice() }).toEqual({
      heard: 'SUCCEEDED',
      notice: 'driver.warn.syncing',
    })
    expect(reported).toEqual(reports)
  })

  it('a lost session every time, it waits, and the login is not tried without end', async () => {
    for (const name of ['undeliverStop', 'fetchUserConfiguration'] as const) app.answers[name] = refused(403)
    app.send(pushItem('undeliverStop', undeliver.args as never, UNDELIVER_STOP))
    await vi.advanceTimersByTimeAsync(100)
    expect(heardOn(UNDELIVER_STOP)).toBe('FAILED')
    expectSent(['undeliverStop', 'login', 'undeliverStop'])
  })
})

describe('the driver hears that the connection', () => {
  const work = ['RouteLoadPage'] as const
  it.each<[string, readonly PageName[], Sendable, notice: string]>([
    ['to the server is lost', work, serverOff(), 'CONNECTIVITY_LOST'],
    ['to the server is lost, but not while typing its address', ['SettingsPage'], serverOff(), ''],
    ['to the network is lost, everywhere', ['SettingsPage'], networkOff(), 'CONNECTIVITY_LOST'],
    ['is back', work, [networkOff(), networkOn()], 'CONNECTIVITY_RESTORED'],
    ['is back, once the server answers', work, [serverOff(), networkOn()], 'CONNECTIVITY_RESTORED'],
    ['is back, only if it was gone', work, networkOn(), ''],
  ])('%s', async (_, pages, events, notice) => {
    app.send(resetNavigation(pages), events)
    await vi.advanceTimersByTimeAsync(100)
    expect(readNotice()).toBe(notice)
  })
})
