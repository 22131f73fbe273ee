import { beforeEach, expect, it, vi } from 'vitest'
import { GET_DEVICE_INFO, PLUGIN_CALL_REQUESTED, requestPluginCall } from '../src/calls/phone/actions'
import { PUSHED_MULTIPLE_ITEMS, pushItem } from '../src/calls/queue/actions'
import { buildInfo } from '../src/platform/buildInfo'
import { DEVICE, DEVICE_GET_INFO } from '../src/platform/phone/calls'
import { ARRIVE_STOP } from '../src/route/actions'
import { WENT_FORWARD_TO_NAVIGATION } from '../src/ui/actions'
import { app, device, logIn, simulator, startApp, startEachTestAnew, until } from './driverApp'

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
  const report = reports().find(({ name }) => name === 'Error report')
  expect(JSON.parse(report?.text ?? '')).toMatchObject({
    tags: { isQA: false, module: buildInfo.module },
    extra: { driverVersion: buildInfo.version, device: app.read(({ plugins }) => plugins.device) },
  })
})

it('starts a routine again that failed when the page may not start anew', async () => {
  app.send({ type: PLUGIN_CALL_REQUESTED, payload: {} })
  await until(() => reloadAfterCrash.mock.calls.length === 1)
  await until(() => reports().length === 2)
  app.send(requestPluginCall(DEVICE, DEVICE_GET_INFO, [], GET_DEVICE_INFO))
  await until(() => app.read(({ plugins }) => plugins.device.uuid))
})

/** What may be broken of the stored state, where the driver goes on, and whether the request is lost. */
const damages: Record<string, [key: string, value: unknown, pages: string, isLost?: boolean]> = {
  'a list that nobody misses': ['state/survey', 'broken', 'SettingsPage > LoginPage > RouteLoadPage'],
  'the open pages': ['state/ui', { navigationStack: 7 }, 'SettingsPage > LoginPage'],
  'the settings': ['state/settings', 'broken', 'SettingsPage'],
  'a request': [
    'state/queue/normalPriorityRequests/000000000001',
    { position: 1 },
    'SettingsPage > LoginPage > RouteLoadPage',
    true,
  ],
}

it.each(Object.entries(damages))('loses only %s when it is bad', async (_, [key, value, pages, isLost]) => {
  const queued = () => app.read(({ queue }) => queue.normalPriorityRequests)
  await logIn(app, simulator)
  await until(() => queued().length === 0)
  simulator.control.stop()
  const arrival = { routeId: 1, stopKeys: ['A'], actualArrival: '2026-12-22T08:00:00.000Z' }
  app.send(pushItem('arriveStop', arrival, ARRIVE_STOP))
  await app.services.saved()
  app.kill()
  await device.storage.write(new Map([[key, value]]))
  await start()
  expect(JSON.stringify(queued()).includes('arriveStop')).toBe(!isLost)
  expect(app.pages()).toBe(pages)
  await until(() => reports().length === 2)
})
