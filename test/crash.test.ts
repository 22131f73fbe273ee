import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type Simulator, startSimulator } from '../simulator'
import { buildInfo } from '../src/app/buildInfo'
import { DEVICE, DEVICE_GET_INFO } from '../src/platform/phone/calls'
import { GET_DEVICE_INFO, PLUGIN_CALL_REQUESTED, requestPluginCall } from '../src/plugins/phone/actions'
import { ARRIVE_STOP } from '../src/route/actions'
import { PUSHED_MULTIPLE_ITEMS, pushItem } from '../src/server/queue/actions'
import { queueSize } from '../src/server/queue/selectors'
import { createDevice, type Device, type DriverApp, startDriverApp, until } from './driverApp'

let simulator: Simulator
let device: Device
let app: DriverApp
const reloadAfterCrash = vi.fn(() => false)

const start = () =>
  startDriverApp(device, {
    page: { reloadAfterCrash, cancelDialog: () => false },
    build: {
      ...buildInfo,
      mode: 'production',
      QA: false,
      errorReportUrl: `${simulator.origin}/reports`,
      dumpUrl: `${simulator.origin}/dumps`,
    },
  })

beforeEach(async () => {
  reloadAfterCrash.mockClear()
  simulator = await startSimulator()
  device = createDevice()
  app = await start()
})
afterEach(async () => {
  app.kill()
  await simulator.close()
})

const reports = () => simulator.reports

it('reports a reducer that fails, and goes on with the state as it was', async () => {
  const before = app.store.getState()
  app.send({ type: PUSHED_MULTIPLE_ITEMS, payload: undefined })
  expect(app.store.getState()).toBe(before)
  await until(() => reports().length === 2)
  expect(reports().map(({ name }) => name)).toEqual([
    expect.stringMatching(/^Tolvek_ErrorDump_/),
    'Error report',
  ])
  expect(reloadAfterCrash).not.toHaveBeenCalled()
})

it('starts a routine again that failed when the page may not start anew', async () => {
  app.send({ type: PLUGIN_CALL_REQUESTED, payload: undefined })
  await until(() => reloadAfterCrash.mock.calls.length === 1)
  await until(() => reports().length === 2)
  app.send(requestPluginCall(DEVICE, DEVICE_GET_INFO, [], GET_DEVICE_INFO))
  await until(() => app.read(({ plugins }) => plugins.device.uuid))
})

it('keeps the requests that wait when the rest of the stored state can not be used', async () => {
  app.send(
    pushItem(
      'arriveStop',
      { routeId: 1, stopKeys: ['A'], actualArrival: '2026-12-22T08:00:00.000Z' },
      ARRIVE_STOP,
    ),
  )
  await app.services.saved()
  app.kill()
  await device.storage.write(new Map([['state/ui', 'broken']]))
  app = await start()
  expect(app.read(queueSize)).toBe(1)
  expect(app.pages()).toBe('SettingsPage')
  await until(() => reports().length === 2)
})
