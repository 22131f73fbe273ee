import { beforeEach, expect, it } from 'vitest'
import { networkOff, networkOn, requestApiCall } from '../src/calls/connectivity/actions'
import { getDutyStartTime } from '../src/driver/selectors'
import { addHelper } from '../src/helpers/assignment'
import { endRunningEvent, startDuty } from '../src/hours/hosEvents'
import { syncRoute } from '../src/route/actions'
import { getActiveRouteId, getActiveRouteStatus, getAllHelpers } from '../src/route/selectors'
import type { HosEventType } from '../src/server/operations/hoursOfService'
import { LOGIN } from '../src/session/security/actions'
import { isLoggedIn } from '../src/session/security/selectors'
import { setSettings } from '../src/session/settings/actions'
import { countdownPopupActions, updateHosTimer } from '../src/ui/actions'
import { getStartDutyPopupVisible, startHOSPopUpSelectors } from '../src/ui/selectors'
import {
  app,
  changeDriver,
  changePhone,
  clock,
  device,
  logIn,
  logOut,
  simulator,
  startApp,
  until,
} from './driverApp'
import {
  beginDay,
  beginHelpersDuty,
  givePasswords,
  HOUR,
  isRouteOpen,
  loadRoute,
  PASSWORD,
  person,
  planHelpers,
  record,
  startEachDutyAnew,
} from './duty'
import { isSent, received } from './visit'

// Whatever happens on the way: the office has each event once, with the time of the tap, and nobody stays on duty.

startEachDutyAnew()

let start: number
const setHour = (hour: number) => {
  clock.ahead = hour * HOUR
}
const toHour = (time = '') => Math.round((Date.parse(time) - start) / HOUR)
const hoursOf = (login: string) =>
  simulator.data.hosEvents
    .filter(({ driver }) => driver.id === person(login).id)
    .map(({ eventType, eventTime }) => `${toHour(eventTime)} ${eventType}`)

const logInAgain = (username = 'lucia') =>
  app.send(requestApiCall('login', { username, password: PASSWORD }, LOGIN))

/** Both are at work since hour 0. */
beforeEach(async () => {
  start = Date.now()
  planHelpers('bruno')
  await beginDay()
  await beginHelpersDuty('bruno')
  await until(() => isRouteOpen() && isSent())
})
async function leaveWarehouse() {
  for (const status of ['STARTED', 'DEPARTED_ORIGIN']) {
    app.send(countdownPopupActions.resetReducerState())
    await until(() => app.read(getActiveRouteStatus) === status)
  }
}

type Tap = (event: HosEventType) => unknown
const tapAndSend: Tap = async event => {
  record(event)
  await until(isSent)
}
const ways: readonly (readonly [way: string, tap: Tap, goOn: () => unknown])[] = [
  [
    'there is no network, and the app dies',
    event => {
      simulator.control.stop()
      record(event)
    },
    async () => {
      await app.services.saved()
      setHour(2)
      await startApp()
      simulator.control.start()
      app.send(networkOff(), networkOn())
    },
  ],
  [
    'the server is ill',
    event => {
      simulator.control.refuse('sendHosEvent', { status: 503 }, 2)
      record(event)
    },
    () => {},
  ],
  [
    'the driver logs in again',
    record,
    async () => {
      await logOut()
      logInAgain()
    },
  ],
  [
    'another driver has the phone for a while',
    tapAndSend,
    async () => {
      await changeDriver()
      await logOut()
      logInAgain()
    },
  ],
  [
    'another phone goes on',
    tapAndSend,
    async () => {
      await changePhone()
      await logIn(app, simulator)
    },
  ],
  [
    'another phone goes on where duty begins with the route',
    tapAndSend,
    async () => {
      simulator.control.configure({ startHosOnStartRoute: true })
      await changePhone()
      await logIn(app, simulator)
    },
  ],
]

it.each(
  ways.flatMap(([way, ...steps]) =>
    [['everybody has lunch', 'LUNCH', true] as const, ['the driver drives', 'DRIVING', false] as const].map(
      ([title, ...event]) => [title, way, ...event, ...steps] as const,
    ),
  ),
)('%s, and %s', async (_1, _2, what, isForAll, tap, goOn) => {
  await leaveWarehouse()
  setHour(1)
  await tap(`${what}_START`)
  await goOn()
  const isHelperKnown = () => app.read(getAllHelpers).some(({ hosStatus }) => hosStatus !== 'OFF_DUTY')
  await until(() => app.read(startHOSPopUpSelectors.isVisible) && isHelperKnown() && isSent())
  await until(() => toHour(app.read(getDutyStartTime)) === 0)

  setHour(3)
  app.send(updateHosTimer(), endRunningEvent)
  await until(isSent)
  simulator.control.completeRoute()
  app.send(syncRoute())
  await until(() => app.read(getActiveRouteId) === undefined)
  setHour(5)
  record('OFF_DUTY')
  await givePasswords('bruno')
  await until(() => !app.read(isLoggedIn))
  const pause = [`1 ${what}_START`, `3 ${what}_END`]
  expect(hoursOf('lucia')).toEqual(['0 ON_DUTY', ...pause, '5 OFF_DUTY'])
  expect(hoursOf('bruno')).toEqual(['0 ON_DUTY', ...(isForAll ? pause : []), '5 OFF_DUTY'])
})

it('all go home together, also who joined late, and though an answer is lost', async () => {
  setHour(1)
  // By now the driver may have searched for somebody else.
  app.send(addHelper({ id: person('carla').id, login: 'carla' }))
  await beginHelpersDuty('carla')
  await until(() => app.read(getAllHelpers).length === 2)
  simulator.control.loseAnswer('endDuty')
  setHour(5)
  record('OFF_DUTY')
  await givePasswords('bruno', 'carla')
  await until(() => !app.read(isLoggedIn))
  const day = ['0 ON_DUTY', '5 OFF_DUTY']
  expect(['lucia', 'bruno', 'carla'].map(hoursOf)).toEqual([day, day, day])
})

it('a crew whose route is over goes home with its driver, though another one had the phone meanwhile', async () => {
  simulator.control.completeRoute()
  app.send(syncRoute())
  await until(() => app.read(getActiveRouteId) === undefined)
  await changeDriver()
  await logOut()
  logInAgain()
  await until(() => app.page() === 'RouteLoadPage')
  setHour(5)
  record('OFF_DUTY')
  await givePasswords('bruno')
  await until(() => !app.read(isLoggedIn))
  expect(hoursOf('bruno')).toEqual(['0 ON_DUTY', '5 OFF_DUTY'])
})

const endDay = async () => {
  setHour(9)
  record('OFF_DUTY')
  await givePasswords('bruno')
  await until(() => !app.read(isLoggedIn))
  setHour(24)
}
it.each([
  [
    'the phone was left on duty, another one has ended it, and the server is ill when it is asked',
    async () => {
      await app.services.saved()
      const first = device
      await changePhone()
      await logIn(app, simulator)
      await until(() => app.read(getAllHelpers).length > 0)
      await endDay()
      simulator.control.refuse('fetchDriverStatus', { status: 500 }, 1)
      await changePhone(first)
    },
  ],
  [
    'there is no network',
    async () => {
      await endDay()
      simulator.control.stop()
      logInAgain()
    },
  ],
])('on the second day of a route the driver is asked for the duty, though %s', async (_, sleep) => {
  await leaveWarehouse()
  await sleep()
  await until(() => app.read(getStartDutyPopupVisible))
  app.send(startDuty)
  simulator.control.start()
  app.send(networkOff(), networkOn())
  await beginHelpersDuty('bruno')
  await until(isSent)
  const days = ['0 ON_DUTY', '9 OFF_DUTY', '24 ON_DUTY']
  expect(['lucia', 'bruno'].map(hoursOf)).toEqual([days, days])
})

it('who logs in while the end of a duty is being sent is not logged out by it', async () => {
  setHour(5)
  record('OFF_DUTY')
  await givePasswords('bruno')
  await changeDriver()
  await until(isSent)
  await new Promise(resolve => setTimeout(resolve, 50))
  expect([app.read(isLoggedIn), hoursOf('lucia').at(-1)]).toEqual([true, '5 OFF_DUTY'])
})

it('a phone that takes over before the route starts asks nobody for a duty that has begun', async () => {
  setHour(1)
  await changePhone()
  await logIn(app, simulator)
  await loadRoute()
  await until(isRouteOpen)
  expect(hoursOf('bruno')).toEqual(['0 ON_DUTY'])
})

it('who logs in over the work of another driver is asked for the own duty', async () => {
  simulator.control.refuse('fetchDriverStatus', { status: 500 }, 1)
  await logOut()
  logInAgain()
  await until(() => app.page() === 'RouteLoadPage')
  for (const user of simulator.data.users) user.isExpired = false
  const mateo = { username: 'mateo', password: PASSWORD, ignoreCallsAfterLogin: true }
  app.send(requestApiCall('login', mateo, LOGIN))
  await until(() => app.read(getStartDutyPopupVisible))
})

it('a helper who takes the route over on another phone goes home as its driver', async () => {
  await leaveWarehouse()
  setHour(3)
  record('LUNCH_START')
  await until(isSent)
  await changePhone()
  app.send(setSettings({ server: simulator.url, language: 'English' }))
  logInAgain('bruno')
  await until(() => app.read(startHOSPopUpSelectors.isVisible) && app.read(getActiveRouteId) !== undefined)
  expect(app.read(getAllHelpers)).toEqual([])
  setHour(4)
  app.send(endRunningEvent)
  setHour(5)
  record('OFF_DUTY')
  await until(() => !app.read(isLoggedIn))
  // Nobody has missed the lunch.
  expect(app.phone.controls.notices).toEqual([])
  // The driver's lunch began with the helper's.
  const events = ['LUNCH_START', 'LUNCH_START', 'LUNCH_END', 'OFF_DUTY']
  expect(received('sendHosEvent', 'endDuty').map(({ body }) => body)).toMatchObject(
    events.map(eventType => ({ eventType })),
  )
})
