import { expect, it } from 'vitest'
import { startSimulator } from '../simulator'
import { requestApiCall } from '../src/calls/connectivity/actions'
import { pushItem } from '../src/calls/queue/actions'
import { hasItemInQueue } from '../src/calls/queue/selectors'
import { ARRIVE_STOP, DEPART_STOP, SEND_STOP_SIGNATURE, START_SERVICE } from '../src/route/actions'
import { LOGOUT } from '../src/session/security/actions'
import { hasValidSession } from '../src/session/security/selectors'
import { createDevice, type Device, logIn, startDriverApp, until } from './driverApp'
import { chooseSeeds, createDice } from './seeds'

// What the driver does must reach the office whatever goes wrong meanwhile, in whatever order. Each schedule follows
// from its seed. A few are the same each time; `SCHEDULES=1000` tries so many new ones, and `SEED=123` repeats one.
const seeds = chooseSeeds(6, process.env.SCHEDULES)

const STEPS = 60
const DAY = 24 * 60 * 60_000
const SIGNATURE = {
  signatureHashCode: 'hash',
  consigneeValue: 'Gabriela Sosa',
  filename: 'signature.png',
  fileRaw: 'data:image/png;base64,AAAA',
}

const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

/** An event at a stop, by its time and the stop's key. */
function eventOf(path: string, body: unknown): string | undefined {
  const { actualArrival, actualService, actualDeparture } = (body ?? {}) as Readonly<Record<string, string>>
  const time = actualArrival ?? actualService ?? actualDeparture
  const [, key = ''] = path.match(/\/Stop\/([^/]+)\//) ?? []
  return time && `${time} ${decodeURIComponent(key)}`
}

const timeOf = (event: string) => event.split(' ')[0] ?? ''

/**
 * A phone in whose network a request can get stuck: the app gives it up and sends it again, and the office gets it long
 * after that. No app can prevent it.
 */
function createSlowDevice() {
  const device = createDevice()
  const givenUp = new Set<string>()
  const late: [event: string, send: () => Promise<unknown>][] = []
  /** How many requests get through before one doesn't. */
  let free = Number.POSITIVE_INFINITY

  const fetch: Device['fetch'] = async (input, init) => {
    const event = typeof init?.body === 'string' ? eventOf(String(input), JSON.parse(init.body)) : undefined
    const { signal } = init ?? {}
    if (!event || !signal) return device.fetch(input, init)
    signal.addEventListener('abort', () => givenUp.add(event))
    free -= 1
    if (free === -1) {
      late.push([event, () => device.fetch(input, { ...init, signal: null })])
      return new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
    }
    const answer = await device.fetch(input, init)
    if (answer.ok && late.some(([other]) => givenUp.has(other) && timeOf(other) < timeOf(event))) {
      await Promise.allSettled(late.splice(0).map(([, send]) => send()))
    }
    return answer
  }
  return {
    device: { ...device, fetch },
    givenUp,
    holdRequestAfter: (count: number) => {
      free = count
    },
  }
}

it.each(seeds)('reaches the office, once and in order: SEED=%i', { timeout: 60_000 }, async seed => {
  const below = createDice(seed)
  const simulator = await startSimulator()
  const { control } = simulator
  const [route] = simulator.data.routes
  if (!route) throw new Error('No route')
  route.status = 'DEPARTED_ORIGIN'

  const clock = { ahead: 0, now: () => Date.now() + clock.ahead }
  const { device, givenUp, holdRequestAfter } = createSlowDevice()
  let app = await startDriverApp(device, { clock })
  await logIn(app, simulator, 30_000)

  const keys = route.stops.map(({ key }) => key)
  const done: string[] = []
  const signed = new Set<string>()
  /** Where the driver is: at one customer, or at two who are served together. */
  let stopKeys: readonly string[] = []
  let isServed = true

  const at = () => ({ routeId: route.id, stopKeys })
  /** Each event has a time of its own, by which it's known again. */
  const note = () => {
    const time = new Date(Date.UTC(2026, 11, 22, 8, done.length)).toISOString()
    done.push(...stopKeys.map(key => `${time} ${key}`))
    return time
  }
  const driver = {
    arrive() {
      if (!isServed || keys.length === 0) return
      stopKeys = keys.splice(0, 1 + below(2))
      isServed = false
      app.send(pushItem('arriveStop', { ...at(), actualArrival: note() }, ARRIVE_STOP))
      app.send(pushItem('startService', { ...at(), actualService: note() }, START_SERVICE))
    },
    leave() {
      if (isServed) return
      isServed = true
      app.send(pushItem('departStop', { ...at(), actualDeparture: note() }, DEPART_STOP))
    },
    sign() {
      for (const key of stopKeys) signed.add(key)
      app.send(pushItem('sendStopSignature', { ...at(), stopId: 0, ...SIGNATURE }, SEND_STOP_SIGNATURE, true))
    },
    logOut: () => app.send(requestApiCall('logout', {}, LOGOUT)),
    logIn: () => void logIn(app, simulator).catch(() => {}),
    wait: () => pause(below(100)),
  }
  const troubles = {
    async killApp() {
      await app.services.saved()
      app.kill()
      app = await startDriverApp(device, { clock })
    },
    changeClock() {
      clock.ahead = below(2 * DAY) - DAY
    },
    loseAnswers: () => control.loseAnswer('any', 1 + below(3)),
    refuse: () => control.refuse('any', { status: [502, 503][below(2)] ?? 0 }, 1 + below(3)),
    failAtOneStop: () => control.refuse({ call: 'any', stop: stopKeys[0] ?? '' }, { status: 500 }),
    holdRequest: () => holdRequestAfter(below(4)),
    answerSlowly: () => control.delay('any', below(50), 1 + below(5)),
    forgetSession: () => control.expireSessions(),
    stopServer: () => control.stop(),
    startServer: () => control.start(),
  }

  const steps = Object.values<() => unknown>({ ...driver, ...troubles })
  const schedule: string[] = []
  for (let count = 0; count < STEPS; count++) {
    // The driver works on, more often than not.
    const step = below(3) === 0 ? [driver.arrive, driver.leave][below(2)] : steps[below(steps.length)]
    schedule.push(step?.name ?? '')
    await step?.()
  }

  control.clearFaults()
  control.start()
  const isSent = () => app.read(hasValidSession) && !app.read(hasItemInQueue)
  // A driver who is sent back to the login page logs in again.
  for (let tries = 0; tries < 20 && !isSent(); tries++) {
    if (!app.read(hasValidSession)) driver.logIn()
    await until(isSent, 1000).catch(() => {})
  }

  const taken = simulator.received.filter(({ status }) => status === 200)
  const events = taken
    .flatMap(({ path, body }) => eventOf(path, body) ?? [])
    .filter((event, index, all) => !givenUp.has(event) || all.indexOf(event) === index)
  const signatures = taken.filter(({ call }) => call === 'sendStopSignature')
  app.kill()
  await simulator.close()

  const about = schedule.join(', ')
  expect([...new Set(events)].toSorted(), about).toEqual(done.toSorted())
  expect(events.map(timeOf), about).toEqual(events.map(timeOf).toSorted())
  expect(signatures.length, about).toBeGreaterThanOrEqual(signed.size)
})
