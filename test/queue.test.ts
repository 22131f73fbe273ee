import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { type Simulator, startSimulator } from '../simulator'
import type { Services } from '../src/app/services'
import { ARRIVE_STOP, DEPART_STOP } from '../src/route/actions'
import { pushItem } from '../src/server/queue/actions'
import { hasItemInQueue } from '../src/server/queue/selectors'
import { createDevice, type Device, type DriverApp, logIn, startDriverApp, until } from './driverApp'

let simulator: Simulator
let device: Device
let app: DriverApp

beforeEach(async () => {
  simulator = await startSimulator()
  device = createDevice()
  app = await startDriverApp(device)
  await logIn(app, simulator)
})
afterEach(async () => {
  app.kill()
  await simulator.close()
})

const route = () => {
  const [first] = simulator.data.routes
  if (!first) throw new Error('No route')
  return first
}

/** An arrival and a departure at each of the first stops, as the driver's taps queue them. */
const dayAt = (stops: number) =>
  route()
    .stops.slice(0, stops)
    .flatMap(({ key }, index) => {
      const at = { routeId: route().id, stopKeys: [key] }
      const time = (minute: number) => `2026-12-22T0${index}:${minute}:00.000Z`
      return [
        pushItem('arriveStop', { ...at, actualArrival: time(10) }, ARRIVE_STOP),
        pushItem('departStop', { ...at, actualDeparture: time(20) }, DEPART_STOP),
      ]
    })

const isStopEvent = (call?: string) => call === 'arriveStop' || call === 'departStop'
const done = () =>
  simulator.received.filter(({ call, status }) => isStopEvent(call) && status === 200).map(({ body }) => body)
const expected = (stops: number) =>
  dayAt(stops).map(({ payload: { args } }) => {
    const { actualArrival, actualDeparture } = args as { actualArrival?: string; actualDeparture?: string }
    return actualArrival ? { actualArrival } : { actualDeparture }
  })

type CallServer = Services['callServer']

/** The moments in the life of a write in which the phone may kill the app. */
const moments: [
  string,
  (callServer: CallServer, kill: () => void, saved: () => Promise<void>) => CallServer,
][] = [
  [
    'saved',
    (_, kill) => () => {
      kill()
      return new Promise(() => {})
    },
  ],
  [
    'sent',
    (callServer, kill) =>
      async (...call) => {
        const answer = callServer(...call)
        await new Promise(resolve => setTimeout(resolve, 1))
        kill()
        await answer
        return new Promise(() => {})
      },
  ],
  [
    'answered',
    (callServer, kill) =>
      async (...call) => {
        const answer = await callServer(...call)
        queueMicrotask(kill)
        return answer
      },
  ],
  [
    'removed',
    (callServer, kill, saved) =>
      async (...call) => {
        const answer = await callServer(...call)
        setTimeout(async () => {
          await saved()
          kill()
        }, 1)
        return answer
      },
  ],
]

describe('the app dies when a write was just', () => {
  it.each(moments)('%s', async (_, dieAt) => {
    for (let deaths = 0; deaths < 4; deaths++) {
      app.kill()
      const { callServer } = app.services
      let isDead = false
      app = await startDriverApp(device, {
        callServer: (name, ...rest) => {
          const caller = device.app
          if (!caller || !isStopEvent(name)) return callServer(name, ...rest)
          const kill = () => {
            isDead = true
            caller.kill()
          }
          return dieAt(callServer, kill, caller.services.saved)(name, ...rest)
        },
      })
      if (deaths === 0) app.send(dayAt(3))
      await until(() => isDead || !app.read(hasItemInQueue))
    }
    app = await startDriverApp(device)
    await until(() => !app.read(hasItemInQueue))
    expect(done()).toEqual(expected(3))
  })
})

describe('every write arrives once and in order when the server', { timeout: 20_000 }, () => {
  it.each<[string, () => void]>([
    ['loses answers', () => simulator.control.loseAnswer('any', 3)],
    ['is slow', () => simulator.control.delay('any', 700, 2)],
    ['has forgotten the session', () => simulator.control.expireSessions()],
    ['is behind a broken gateway', () => simulator.control.refuse('any', { status: 502 }, 3)],
    [
      'is down for a while',
      () => {
        simulator.control.stop()
        setTimeout(() => simulator.control.start(), 1000)
      },
    ],
  ])('%s', async (_, breakServer) => {
    breakServer()
    app.send(dayAt(3))
    await until(() => !app.read(hasItemInQueue), 15_000)
    expect(done()).toEqual(expected(3))
  })
})

it('lets what the server refuses for good leave, and goes on with the rest', async () => {
  simulator.control.refuse('arriveStop', { status: 500 })
  app.send(dayAt(2))
  await until(() => !app.read(hasItemInQueue))
  expect(done()).toEqual(expected(2).slice(1))
})
