import { beforeEach, describe, expect, it } from 'vitest'
import { requestApiCall } from '../src/calls/connectivity/actions'
import { fulfillPluginCall } from '../src/calls/phone/actions'
import { pushItem, resetQueueReducerState } from '../src/calls/queue/actions'
import { announceHosEvent, submitHosCountdownEvent } from '../src/driver/actions'
import { getHelperBeingAssigned, getStatus } from '../src/driver/selectors'
import {
  addHelper,
  changeDuty,
  getDriversDutyTime,
  removeHelper,
  sendHelperHome,
  startHelpersDuty,
} from '../src/helpers/assignment'
import { cancelHelperLogin } from '../src/helpers/login'
import { getFoundHelpers, openSearch } from '../src/helpers/search'
import { confirmEndOfDuty, countDownToHosEvent, endRunningEvent, startDuty } from '../src/hours/hosEvents'
import { READ_HELPER_QR_CODE } from '../src/login/qrcode/actions'
import { QRCODE, QRCODE_SCAN_FUNCTION } from '../src/platform/phone/calls'
import { SEND_ROUTE_DELAY, syncRoute, updateHelperSearch } from '../src/route/actions'
import { getActiveRouteStatus, getAllHelpers } from '../src/route/selectors'
import type { HosEventType } from '../src/server/operations/hoursOfService'
import { HELPER_LOGIN } from '../src/session/security/actions'
import { isLoggedIn } from '../src/session/security/selectors'
import { submitSurvey } from '../src/survey/submitSurvey'
import { countdownPopupActions, helperLoginPopupActions, submitRouteLoad } from '../src/ui/actions'
import { getNotification } from '../src/ui/notification/selectors'
import {
  clearQueuePopupSelectors,
  finishHosPopupSelectors,
  getHosTime,
  getStartDutyPopupVisible,
  helperAssignmentPopUpSelectors,
  helperLoginPopUpSelectors,
} from '../src/ui/selectors'
import { app, clock, logIn, logOut, route, simulator, startApp, until } from './driverApp'
import {
  asked,
  beginDay,
  beginHelpersDuty,
  givePassword,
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

startEachDutyAnew()

const hoursOf = (login: string) =>
  simulator.data.hosEvents
    .filter(({ driver }) => driver.id === person(login).id)
    .map(({ eventType }) => eventType)
const answered = (name: string) =>
  simulator.requests.filter(({ call, status }) => call === name && status === 200).length
const crew = () => app.read(getAllHelpers).map(({ login }) => login)
function onRoute(login: string) {
  const helper = app.read(getAllHelpers).find(each => each.login === login)
  if (!helper) throw new Error(`${login} isn't on the route`)
  return helper
}

it('a crew of three works through a day, and one of them goes home at noon', async () => {
  planHelpers('bruno', 'carla')
  await beginDay()
  await until(() => app.read(helperAssignmentPopUpSelectors.isVisible))
  expect(isRouteOpen()).toBe(false)
  clock.ahead = HOUR
  app.send(startHelpersDuty(getDriversDutyTime))
  await givePasswords('bruno', 'carla')
  await until(isRouteOpen)

  clock.ahead = 4 * HOUR
  record('LUNCH_START')
  clock.ahead += HOUR
  app.send(endRunningEvent)
  await until(isSent)

  const bruno = onRoute('bruno')
  clock.ahead += HOUR
  // Off the route and off duty, or neither.
  simulator.control.refuse('unassignHelper', { status: 503 })
  app.send(removeHelper(bruno), sendHelperHome)
  await until(() => app.read(getNotification))
  expect([crew(), asked()]).toEqual([['bruno', 'carla'], undefined])
  app.send(removeHelper(bruno), sendHelperHome)
  await givePasswords('bruno')
  await until(() => crew().join() === 'carla')
  await until(isSent)
  expect([app.read(isLoggedIn), app.read(getStatus)]).toEqual([true, 'LUNCH_END'])

  clock.ahead += 2 * HOUR
  record('OFF_DUTY')
  await givePasswords('carla')
  await until(() => !app.read(isLoggedIn))

  const whole = ['ON_DUTY', 'LUNCH_START', 'LUNCH_END', 'OFF_DUTY']
  expect(['lucia', 'bruno', 'carla'].map(hoursOf)).toEqual([whole, whole, whole])
  const { hosEvents } = simulator.data
  expect(new Set(hosEvents.slice(0, 3).map(({ eventTime }) => eventTime)).size).toBe(1)
  expect(hosEvents.map(({ driver }) => driver.id)).toEqual(
    [
      'lucia',
      'bruno',
      'carla',
      'lucia',
      'bruno',
      'carla',
      'lucia',
      'bruno',
      'carla',
      'bruno',
      'lucia',
      'carla',
    ].map(login => person(login).id),
  )
  expect(route().helperAssignments.map(({ helper }) => helper.login)).toEqual(['carla'])
})

describe('a helper who joins on the way', () => {
  beforeEach(async () => {
    planHelpers()
    await beginDay()
    await until(isRouteOpen)
  })

  it('is on duty before the office puts the helper on the route, and only with the right password', async () => {
    app.send(openSearch)
    await until(() => app.read(getFoundHelpers).length === 3)
    app.send(updateHelperSearch('c'), updateHelperSearch('ca'), updateHelperSearch('car'))
    await until(() => app.read(getFoundHelpers).length === 1)
    expect(answered('fetchHelpers')).toBe(2)

    const [carla] = app.read(getFoundHelpers)
    if (!carla) throw new Error('Nobody found')
    app.send(
      addHelper(carla),
      startHelpersDuty(({ now }) => now),
    )
    await until(() => asked() === 'carla')
    const getAnswer = () => app.read(helperLoginPopUpSelectors.getData)
    simulator.control.refuse('helperLogin', { status: 503 })
    givePassword()
    await until(() => getAnswer().isUnreachable)
    givePassword('wrong')
    await until(() => getAnswer().loginError && !getAnswer().isUnreachable)
    expect([asked(), hoursOf('carla'), app.read(isLoggedIn)]).toEqual(['carla', [], true])
    givePassword()
    await until(() => crew().includes('carla'))
    expect(received('startDuty', 'assignHelper').map(({ call }) => call)).toEqual([
      'startDuty',
      'startDuty',
      'assignHelper',
    ])
    expect(onRoute('carla')).toMatchObject({ name: 'Carla Núñez', hosStatus: 'ON_DUTY' })

    // Nothing is left to ask once the duty is over.
    app.send(changeDuty(onRoute('carla')))
    await givePasswords('carla')
    app.send(removeHelper(onRoute('carla')))
    await until(() => crew().length === 0)
    await until(isSent)
    expect(hoursOf('carla')).toEqual(['ON_DUTY', 'OFF_DUTY'])
  })

  it.each(['startDuty', 'assignHelper'] as const)('can try again after a failed %s', async call => {
    await until(isSent)
    app.send(openSearch)
    await until(() => app.read(getFoundHelpers).length === 3)
    simulator.control.refuse(call, { status: 500 })
    const carla = { id: person('carla').id, login: 'carla' }
    const join = () => app.send(addHelper(carla), startHelpersDuty(getDriversDutyTime))
    join()
    await givePasswords('carla')
    await until(() => app.read(getNotification))
    expect(crew()).toEqual([])
    join()
    await givePasswords('carla')
    await until(() => crew().join() === 'carla')
    expect(hoursOf('carla')).toEqual(['ON_DUTY'])
  })

  it.each<[string, unknown, () => boolean]>([
    [
      'with all that is needed',
      { login: 'carla', password: PASSWORD, auto: true, dutyTime: 'driver' },
      () => crew().includes('carla'),
    ],
    [
      'with a password',
      { login: 'carla', password: PASSWORD, dutyTime: 'now' },
      () => app.read(helperLoginPopUpSelectors.getData).password === PASSWORD,
    ],
    ['with a login', { login: 'carla' }, () => app.read(helperAssignmentPopUpSelectors.isVisible)],
    [
      'of somebody unknown',
      { login: 'car', password: PASSWORD, auto: true },
      () => app.read(getNotification) !== undefined,
    ],
    [
      'with a part of the name',
      'Núñ',
      () => app.page() === 'AddHelperPage' && app.read(getFoundHelpers).length === 1,
    ],
  ])('shows a code %s', async (_, code, isDone) => {
    app.send(
      fulfillPluginCall(
        READ_HELPER_QR_CODE.SUCCEEDED,
        QRCODE,
        QRCODE_SCAN_FUNCTION,
        { prompt: '' },
        code as never,
      ),
    )
    await until(isDone)
  })
})

it.each([
  ['bruno', 'carla'],
  ['carla', 'bruno'],
])('%s stays away, and the duty of %s begins all the same', async (absent, present) => {
  planHelpers('bruno', 'carla')
  await beginDay()
  await until(() => app.read(helperAssignmentPopUpSelectors.isVisible))
  app.send(startHelpersDuty(getDriversDutyTime))
  for (const login of ['bruno', 'carla']) {
    await until(() => asked() === login)
    if (login === absent) app.send(cancelHelperLogin)
    else givePassword()
  }
  await until(isRouteOpen)
  await until(isSent)
  expect(['lucia', present, absent].map(hoursOf)).toEqual([['ON_DUTY'], ['ON_DUTY'], []])
})

it('asks on where it was after the app has died, and forgets what was called off', async () => {
  planHelpers('bruno', 'carla')
  await beginDay()
  await until(() => app.read(helperAssignmentPopUpSelectors.isVisible))
  app.send(startHelpersDuty(getDriversDutyTime))
  await until(() => asked() === 'bruno')
  givePassword()
  await until(() => asked() === 'carla')
  await app.services.saved()
  await startApp()
  expect(asked()).toBe('carla')
  const late = requestApiCall(
    'helperLogin',
    { username: 'carla', password: PASSWORD, helperId: person('carla').id },
    HELPER_LOGIN,
  )
  simulator.control.delay('helperLogin', 50)
  app.send(late, helperLoginPopupActions.resetReducerState())
  await until(isRouteOpen)
  await until(() => answered('helperLogin') === 2)
  expect([hoursOf('bruno'), hoursOf('carla'), asked()]).toEqual([[], [], undefined])

  // Now each for themselves.
  app.send(changeDuty(onRoute('carla')))
  await givePasswords('carla')
  await until(isSent)
  expect([hoursOf('bruno'), hoursOf('carla')]).toEqual([[], ['ON_DUTY']])
  expect(app.read(getHelperBeingAssigned)).toEqual({})

  clock.ahead = HOUR
  app.send(countDownToHosEvent('OFF_DUTY'), announceHosEvent('OFF_DUTY', false), submitHosCountdownEvent())
  await until(() => !app.read(isLoggedIn))
  expect([hoursOf('lucia'), hoursOf('carla')]).toEqual([['ON_DUTY', 'OFF_DUTY'], ['ON_DUTY']])
})

it('the session lasts as long as the questions for the end of the day', async () => {
  simulator.control.releaseSurveys(true, ['HOS_OFF_DUTY'])
  planHelpers()
  await beginDay()
  await until(isRouteOpen)
  clock.ahead = HOUR
  record('OFF_DUTY')
  await until(() => app.page() === 'SurveyPage')
  // Without questions it would be over long before.
  await new Promise(resolve => setTimeout(resolve, 300))
  expect([app.read(getStatus), app.read(isLoggedIn)]).toEqual(['OFF_DUTY', true])
  await app.services.saved()
  await startApp()
  await until(() => app.page() === 'SurveyPage')
  app.send(submitSurvey)
  await until(() => !app.read(isLoggedIn))
})

it('who has gone home has no break, and the others go with the route', async () => {
  simulator.control.configure({ askEndJourneyInCompleteRoute: true, simplifiedVlDriverWorkflow: true })
  planHelpers('bruno', 'carla')
  await beginDay()
  await beginHelpersDuty('bruno', 'carla')
  await until(isRouteOpen)
  app.send(changeDuty(onRoute('bruno')))
  await givePasswords('bruno')

  clock.ahead += HOUR
  record('BREAK_START')
  clock.ahead += HOUR
  app.send(endRunningEvent)
  clock.ahead += HOUR
  simulator.control.completeRoute()
  app.send(syncRoute())
  await until(() => app.read(finishHosPopupSelectors.isVisible))
  app.send(confirmEndOfDuty())
  await givePasswords('carla')
  await until(() => !app.read(isLoggedIn))
  expect(hoursOf('bruno')).toEqual(['ON_DUTY', 'OFF_DUTY'])
  const whole = ['ON_DUTY', 'BREAK_START', 'BREAK_END', 'OFF_DUTY']
  expect([hoursOf('lucia'), hoursOf('carla')]).toEqual([whole, whole])
})

it('where duty begins with the route all go home with it, and with the next one', async () => {
  simulator.control.configure({ startHosOnStartRoute: true, askEndJourneyInCompleteRoute: true })
  planHelpers('bruno')
  for (const _ of ['the first', 'the next']) {
    // Another phone may have started it.
    route().status = 'DEPARTED_ORIGIN'
    await logIn(app, simulator)
    clock.ahead += HOUR
    simulator.control.completeRoute()
    app.send(syncRoute())
    await until(() => app.read(finishHosPopupSelectors.isVisible))
    app.send(confirmEndOfDuty())
    await givePasswords('bruno')
    await until(() => !app.read(isLoggedIn))
  }
  const ends = ['OFF_DUTY', 'OFF_DUTY']
  expect([hoursOf('lucia'), hoursOf('bruno')]).toEqual([ends, ends])
})

it('goes home alone when a helper has left without a password', async () => {
  simulator.control.configure({ startHosOnStartRoute: true, askEndJourneyInCompleteRoute: true })
  planHelpers('bruno')
  route().status = 'DEPARTED_ORIGIN'
  await logIn(app, simulator)
  clock.ahead += HOUR
  simulator.control.completeRoute()
  app.send(syncRoute())
  await until(() => app.read(finishHosPopupSelectors.isVisible))
  app.send(confirmEndOfDuty(false))
  await until(() => !app.read(isLoggedIn))
  expect([hoursOf('lucia'), hoursOf('bruno')]).toEqual([['OFF_DUTY'], []])
})

it('a tap counts from its own time, though the phone sleeps or the app dies during the countdown', async () => {
  planHelpers('bruno')
  await beginDay()
  await beginHelpersDuty('bruno')
  await until(isRouteOpen)
  app.send(countdownPopupActions.showPopUp())
  await until(() => app.read(getActiveRouteStatus) === 'STARTED')

  const leavingTime = clock.now()
  app.send(countdownPopupActions.showPopUp())
  await app.services.saved()
  clock.ahead += HOUR
  await startApp()
  await until(() => app.read(getActiveRouteStatus) === 'DEPARTED_ORIGIN')

  const sleepDuring = (event: HosEventType, time: number) => {
    const tapTime = clock.now()
    app.send(countDownToHosEvent(event))
    app.phone.controls.pause()
    clock.ahead += time
    app.phone.controls.resume()
    return tapTime
  }
  const lunchTime = sleepDuring('LUNCH_START', HOUR)
  await until(() => app.read(getStatus) === 'LUNCH_START')
  expect(app.read(getHosTime)).toBe(60)
  app.send(endRunningEvent)
  clock.ahead += HOUR
  const endTime = sleepDuring('OFF_DUTY', 14 * HOUR)
  await givePasswords('bruno')
  await until(() => !app.read(isLoggedIn))

  const recorded = simulator.data.hosEvents.filter(({ eventType }) => /LUNCH_START|OFF_DUTY/.test(eventType))
  const times = [route().actualDeparture, ...recorded.map(({ eventTime }) => eventTime)]
  const taps = [leavingTime, lunchTime, lunchTime, endTime, endTime]
  // In seconds.
  expect(
    times.map((time, place) => Math.round((Date.parse(time ?? '') - (taps[place] ?? 0)) / 1000)),
  ).toEqual(taps.map(() => 0))
})

it('a crew has two routes in a day, and goes home when no route is left', async () => {
  const complete = async () => {
    simulator.control.completeRoute()
    app.send(syncRoute())
    await until(() => crew().length === 0)
    clock.ahead += HOUR
  }
  planHelpers('bruno', 'carla', 'dario')
  await beginDay()
  await beginHelpersDuty('bruno', 'carla', 'dario')
  await until(isRouteOpen)
  clock.ahead += HOUR
  app.send(changeDuty(onRoute('bruno')))
  await givePasswords('bruno')
  await complete()

  planHelpers('bruno', 'dario')
  route().status = 'NOT_STARTED'
  app.send(submitRouteLoad())
  await beginHelpersDuty('bruno')
  await until(isRouteOpen)
  // Who isn't there to give the password doesn't keep the others from going home.
  app.send(removeHelper(onRoute('dario')), sendHelperHome)
  await until(() => asked() === 'dario')
  app.send(helperLoginPopupActions.resetReducerState())
  await complete()

  record('OFF_DUTY')
  await givePasswords('bruno', 'carla')
  await until(() => !app.read(isLoggedIn))
  const duty = ['ON_DUTY', 'OFF_DUTY']
  expect(['lucia', 'carla', 'dario', 'bruno'].map(hoursOf)).toEqual([
    duty,
    duty,
    ['ON_DUTY'],
    [...duty, ...duty],
  ])
  const ofBruno = simulator.data.hosEvents.filter(({ driver }) => driver.id === person('bruno').id)
  // "Since the driver", but not before the end of the duty before: the office must know which is the last.
  expect(Date.parse(ofBruno[2]?.eventTime ?? '') - Date.parse(ofBruno[1]?.eventTime ?? '')).toBe(1000)
})

it('a route lasts two days, and on the second a helper has begun elsewhere', async () => {
  planHelpers('bruno', 'carla')
  await beginDay()
  await beginHelpersDuty('bruno', 'carla')
  await until(isRouteOpen)
  app.send(countdownPopupActions.showPopUp())
  await until(() => app.read(getActiveRouteStatus) === 'STARTED')
  clock.ahead += 9 * HOUR
  record('OFF_DUTY')
  await givePasswords('bruno', 'carla')
  await until(() => !app.read(isLoggedIn))

  clock.ahead += 15 * HOUR
  await logIn(app, simulator)
  await until(() => app.read(getStartDutyPopupVisible))
  app.send(startDuty)
  await until(() => app.read(helperAssignmentPopUpSelectors.isVisible))
  app.send(startHelpersDuty(getDriversDutyTime))
  await until(() => asked() === 'bruno')
  app.send(helperLoginPopupActions.resetReducerState())
  app.send(changeDuty(onRoute('bruno')))
  await givePasswords('bruno')
  clock.ahead += HOUR
  record('LUNCH_START')
  clock.ahead += HOUR
  app.send(endRunningEvent)
  clock.ahead += HOUR
  record('OFF_DUTY')
  await givePasswords('bruno', 'carla')
  await until(() => !app.read(isLoggedIn))
  const firstDay = ['ON_DUTY', 'OFF_DUTY']
  const secondDay = ['ON_DUTY', 'LUNCH_START', 'LUNCH_END', 'OFF_DUTY']
  expect(['lucia', 'bruno'].map(hoursOf)).toEqual([
    [...firstDay, ...secondDay],
    [...firstDay, ...secondDay],
  ])
  expect(hoursOf('carla')).toEqual([...firstDay, ...secondDay.slice(1)])
})

it('a logout leaves the question to the helpers for the next login', async () => {
  planHelpers('bruno')
  await beginDay()
  await until(() => app.read(helperAssignmentPopUpSelectors.isVisible))
  await logOut()
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(app.pages()).toBe('SettingsPage > LoginPage')
  await logIn(app, simulator)
  await loadRoute()
  await until(() => app.read(helperAssignmentPopUpSelectors.isVisible))
})

it('who gives up what waits of an older route keeps the working hours', async () => {
  planHelpers()
  simulator.control.refuse('startDuty', { status: 503 }, 3)
  await beginDay()
  await until(isRouteOpen)
  expect([isSent(), app.read(clearQueuePopupSelectors.isVisible)]).toEqual([false, false])
  const delay = { routeId: 1, delayReasonId: 1, delayMinutes: 20, delayType: 'ROUTE_END' }
  app.send(pushItem('sendRouteDelay', delay, SEND_ROUTE_DELAY), submitRouteLoad())
  expect(app.read(clearQueuePopupSelectors.isVisible)).toBe(true)
  app.send(resetQueueReducerState({ keepsHours: true }))
  await until(isSent)
  expect([hoursOf('lucia'), received('sendRouteDelay')]).toEqual([['ON_DUTY'], []])
})
