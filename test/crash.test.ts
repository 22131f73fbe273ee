import { beforeEach, expect, it, vi } from 'vitest'
import { GET_DEVICE_INFO, PLUGIN_CALL_REQUESTED, requestPluginCall } from '../src/calls/phone/actions'
import { PUSHED_MULTIPLE_ITEMS, pushItem } from '../src/calls/queue/actions'
import { queueSize } from '../src/calls/queue/selectors'
import { buildInfo } from '../src/platform/buildInfo'
import { DEVICE, DEVICE_GET_INFO } from '../src/platform/phone/calls'
import type { KeyValueStorage } from '../src/platform/storage'
import { ARRIVE_STOP } from '../src/route/actions'
import { WENT_FORWARD_TO_NAVIGATION } from '../src/ui/actions'
import { app, device, simulator, startApp, startEachTestAnew, until } from './driverApp'

const reloadAfterCrash = vi.fn(() => false)

const start = () =>
  startApp({
    page: { reloadAfterCrash },
    build: {
      ...buildInfo,
      mode: 'production',
      QA: false,
      errorReportUrl: `${simulator.origin}/reports`,
      dumpUrl: `${simulator.origin}/dumps`,
    },
  })

startEachTestAnew()
beforeEach(() => {
  reloadAfterCrash.mockClear()
  return start()
})

const reports = () => simulator.reports

it('reports a reducer that fails once, and goes on with the state as it was', async () => {
  const before = app.store.getState()
  for (let tap = 0; tap < 3; tap++) app.send({ type: PUSHED_MULTIPLE_ITEMS, payload: undefined })
  app.send({ type: WENT_FORWARD_TO_NAVIGATION, payload: undefined })
  expect(app.store.getState()).toBe(before)
  await until(() => reports().length === 4)
  const names = reports().map(({ name }) => name.slice(0, 17))
  expect(names.toSorted()).toEqual(['Error report', 'Error report', 'Tolvek_ErrorDump_', 'Tolvek_ErrorDump_'])
  expect(reloadAfterCrash).not.toHaveBeenCalled()
})

it('starts a routine again that failed when the page may not start anew', async () => {
  app.send({ type: PLUGIN_CALL_REQUESTED, payload: undefined })
  await until(() => reloadAfterCrash.mock.calls.length === 1)
  await until(() => reports().length === 2)
  app.send(requestPluginCall(DEVICE, DEVICE_GET_INFO, [], GET_DEVICE_INFO))
  await until(() => app.read(({ plugins }) => plugins.device.uuid))
})

/** What may happen to the rest of the stored state. */
const damages = {
  'makes no sense': storage => storage.write(new Map([['state/ui', 'broken']])),
  'can not be read': async storage => {
    const { readAll } = storage
    vi.spyOn(storage, 'readAll').mockImplementation(async prefix => {
      if ((await storage.keys(prefix)).includes('state/route')) throw new Error('No such file')
      return readAll(prefix)
    })
  },
} satisfies Record<string, (storage: KeyValueStorage) => Promise<void>>

it.each(Object.entries(damages))('keeps the requests that wait when the rest %s', async (_, damage) => {
  app.send(
    pushItem(
      'arriveStop',
      { routeId: 1, stopKeys: ['A'], actualArrival: '2026-12-22T08:00:00.000Z' },
      ARRIVE_STOP,
    ),
  )
  await app.services.saved()
  app.kill()
  await damage(device.storage)
  await start()
  expect(app.read(queueSize)).toBe(1)
  expect(app.pages()).toBe('SettingsPage')
  await until(() => reports().length === 2)
})
