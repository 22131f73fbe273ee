import { beforeEach, describe, expect, it, vi } from 'vitest'
import { type Simulator, startSimulator } from '../simulator'
import { FAILURES } from '../simulator/failures'
import { serverOff } from '../src/calls/connectivity/actions'
import { pushItem, pushPluginItem, resetQueueReducerState } from '../src/calls/queue/actions'
import { hasItemInQueue, queueSize } from '../src/calls/queue/selectors'
import type { Services } from '../src/calls/services'
import { FILE_OPEN_FILE_FUNCTION, FILE_READ } from '../src/platform/phone/calls'
import {
  ADD_STOP,
  ARRIVE_STOP,
  DEPART_STOP,
  SEND_LINE_ITEM_LIST,
  SEND_STOP_SIGNATURE,
} from '../src/route/actions'
import { loseSession, signOut } from '../src/session/security/actions'
import { hasValidSession, isLoggedIn } from '../src/session/security/selectors'
import { setSettings } from '../src/session/settings/actions'
import { createRequestActionSet } from '../src/store/requestActionSet'
import { finishOnBoardPage, resetNavigation } from '../src/ui/actions'
import { timings } from '../src/util/timings'
import { app, device, logIn, route, simulator, startApp, startEachTestAnew, until } from './driverApp'

const PICTURE_READ = createRequestActionSet<{ readonly filePath: string }, string>('test', 'PICTURE_READ')

startEachTestAnew()
beforeEach(() => logIn(app, simulator))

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
const done = ({ received } = simulator) =>
  received.filter(({ call, status }) => isStopEvent(call) && status === 200).map(({ body }) => body)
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
      const { callServer } = app.services
      let isDead = false
      await startApp({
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
    await startApp()
    await until(() => !app.read(hasItemInQueue))
    expect(done()).toEqual(expected(3))
  })
})

describe('every write arrives once and in order when the server', { timeout: 20_000 }, () => {
  it.each<[string, () => void]>([
    ['loses answers', () => simulator.control.loseAnswer('any', 3)],
    ['is slow', () => simulator.control.delay('any', 700, 2)],
    ['has forgotten the session', () => simulator.control.expireSessions()],
    ['fails over them', () => simulator.control.refuse('any', { status: 500 }, 3)],
    ['is behind a broken gateway', () => simulator.control.refuse('any', { status: 502 }, 3)],
    [
      'gives the driver no rights for a while',
      () => {
        simulator.control.refuse('any', FAILURES['no permission'], Number.POSITIVE_INFINITY)
        setTimeout(() => simulator.control.clearFaults(), 1000)
      },
    ],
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
  simulator.control.refuse('arriveStop', { status: 412 })
  app.send(dayAt(2))
  await until(() => !app.read(hasItemInQueue))
  expect(done()).toEqual(expected(2).slice(1))
})

it('lets the screen answer a tap before it stores what was queued', async () => {
  const write = vi.spyOn(device.storage, 'write')
  app.send(dayAt(1))
  expect(write).not.toHaveBeenCalled()
  await until(() => done().length === 2)
  expect(write).toHaveBeenCalled()
})

it('goes out though the storage never answers', async ({ onTestFinished }) => {
  const { longestSaving } = timings
  onTestFinished(() => void Object.assign(timings, { longestSaving }))
  timings.longestSaving = 10
  vi.spyOn(device.storage, 'write').mockReturnValue(new Promise(() => {}))
  app.send(dayAt(1))
  await until(() => done().length === 2)
})

describe('the queue goes on', () => {
  const stop = () => ({ routeId: route().id, stopKeys: [route().stops[0]?.key ?? ''] })
  const sign = (stopKeys: string[]) =>
    pushItem(
      'sendStopSignature',
      {
        routeId: route().id,
        stopKeys,
        signatureHashCode: 'hash',
        consigneeValue: 'Gabriela Sosa',
        rating: 5,
        filename: 'signature.png',
        fileRaw: 'data:image/png;base64,AAAA',
      } as never,
      SEND_STOP_SIGNATURE,
      true,
    )
  const calls = (...names: string[]) =>
    simulator.received
      .filter(({ call = '', status }) => status === 200 && names.includes(call))
      .map(({ call }) => call)

  it('when the session was lost and only a signature waits', async () => {
    simulator.control.expireSessions()
    app.send(loseSession(simulator.url, {}), resetNavigation(['StopListPage']), sign(stop().stopKeys))
    await until(() => !app.read(hasItemInQueue))
    expect(calls('sendStopSignature')).toHaveLength(1)
  })

  it('when the server was off and only a signature waits', async () => {
    // What follows the login would show that the server is there.
    await new Promise(resolve => setTimeout(resolve, 500))
    app.send(serverOff(), sign(stop().stopKeys))
    await until(() => !app.read(hasItemInQueue))
    expect(calls('sendStopSignature')).toHaveLength(1)
  })

  it('to its end, though the driver signs out on a slow network that loses an answer', async () => {
    simulator.control.delay('any', 100)
    simulator.control.loseAnswer('arriveStop')
    app.send(dayAt(2), signOut())
    await until(() => !app.read(isLoggedIn))
    expect(done()).toEqual(expected(2))
  })

  it('after the next login, where the driver signs out and the server is too slow', async ({
    onTestFinished,
  }) => {
    const { longestSignOut } = timings
    onTestFinished(() => void Object.assign(timings, { longestSignOut }))
    timings.longestSignOut = 50
    simulator.control.delay('any', 1500)
    app.send(dayAt(2), signOut())
    await until(() => !app.read(isLoggedIn), 1000)
    simulator.control.clearFaults()
    await logIn(app, simulator)
    await until(() => !app.read(hasItemInQueue))
    expect(done()).toEqual(expected(2))
  })

  it('without keeping a driver who signs out while there is no network', () => {
    app.phone.controls.setOnline(false)
    app.send(sign(stop().stopKeys), signOut())
    expect(app.read(isLoggedIn)).toBe(false)
  })

  it('past a picture that is gone', async () => {
    app.send(
      pushPluginItem(FILE_READ, FILE_OPEN_FILE_FUNCTION, { filePath: 'gone.jpg' }, PICTURE_READ),
      dayAt(1),
    )
    await until(() => !app.read(hasItemInQueue))
    expect(done()).toEqual(expected(1))
  })

  it('with the signature of a new stop after the stop', async () => {
    simulator.control.stop()
    const { location } = route().stops[0] ?? {}
    const [stopType] = simulator.data.lookups.StopType
    app.send(
      pushItem(
        'addStop',
        { routeId: route().id, stopKey: 'new', locationId: location?.id, stopTypeId: stopType?.id } as never,
        ADD_STOP,
      ),
      sign(['new']),
    )
    simulator.control.start()
    await until(() => !app.read(hasItemInQueue))
    expect(calls('addStop', 'sendStopSignature')).toEqual(['addStop', 'sendStopSignature'])
  })

  it('with what is new after it was emptied during a call', async () => {
    simulator.control.delay('arriveStop', 100)
    app.send(dayAt(1))
    await until(() => simulator.received.some(({ call }) => call === 'arriveStop'))
    app.send(resetQueueReducerState(), dayAt(2).slice(2))
    await until(() => !app.read(hasItemInQueue))
    expect(done()).toEqual([...expected(1).slice(0, 1), ...expected(2).slice(2)])
  })

  it("when the same server's address is written differently", async () => {
    const server = `${simulator.url.replace('http://localhost', 'HTTP://LocalHost')}/`
    app.send(dayAt(1), setSettings({ server, language: 'English' }))
    expect(app.read(queueSize)).toBe(2)
    await until(() => !app.read(hasItemInQueue))
    expect(done()).toEqual(expected(1))
  })

  it('past what belongs to another server, which gets it later', async () => {
    const other = await startSimulator()
    const moveTo = async (server: Simulator) => {
      app.send(setSettings({ server: server.url, language: 'English' }))
      await until(() => !app.read(isLoggedIn))
      await logIn(app, server)
      await until(() => app.read(hasValidSession))
    }
    const id = route().stops[0]?.orders[0]?.lineItems[0]?.id
    const write = (number: number) => ({ lineItemList: [{ id, actualSize1: number }] })
    const queue = (number: number) => pushItem('sendLineItemList', write(number), SEND_LINE_ITEM_LIST)
    const got = ({ received }: Simulator) =>
      received
        .filter(({ call, status }) => call === 'sendLineItemList' && status === 200)
        .map(({ body }) => body)

    app.send(finishOnBoardPage(), queue(1))
    await moveTo(other)
    app.send(queue(2))
    await until(() => !app.read(hasItemInQueue))
    expect([got(simulator), got(other)]).toEqual([[], [write(2)]])

    await moveTo(simulator)
    await until(() => !app.read(hasItemInQueue))
    expect([got(simulator), got(other)]).toEqual([[write(1)], [write(2)]])
    await other.close()
  })
})
