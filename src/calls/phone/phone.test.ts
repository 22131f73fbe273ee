import { describe, expect, it, vi } from 'vitest'
import { createTestStore } from '../../app/testStore'
import { type BuildInfo, buildInfo } from '../../platform/buildInfo'
import { createSimulatedPhone } from '../../platform/phone/simulated/simulatedPhone'
import { createMemoryStorage } from '../../platform/storage'
import type { Action } from '../../store/action'
import { createRequestActionSet } from '../../store/requestActionSet'
import { startRoutine } from '../../store/watch'
import {
  GET_ACCURATE_POSITION,
  GET_DEVICE_INFO,
  GET_IMEI,
  GET_IP_ADDRESS,
  pauseApp,
  RECEIVE_INTEGRATION_DATA,
  requestPluginCall,
  startGps,
  stopGps,
} from './actions'
import { toStored } from './reducer'
import { pluginsRoutine } from './routine'
import {
  getAll,
  getInfoToRegisterDevice,
  getLastPosition,
  hasStartedGPS,
  isDeliveryDataFromIntegration,
  isPaused,
} from './selectors'

const SCAN = createRequestActionSet<{ prompt: string; field: string }, unknown>('test', 'SCAN')

function start(mode: BuildInfo['mode'] = 'test') {
  const clock = { now: () => 0 }
  const phone = createSimulatedPhone({ storage: createMemoryStorage(), version: '1' })
  const reportError = vi.fn()
  const { store, routines, sent } = createTestStore(clock)
  routines.setContext({ services: { phone, clock, build: { ...buildInfo, mode }, reports: { reportError } } })
  routines.run(startRoutine, pluginsRoutine)
  return {
    controls: phone.controls,
    reportError,
    store,
    /** Sends a call and gives its last answer. */
    async answerTo(request: Action) {
      store.dispatch(request)
      await vi.waitFor(() => expect(sent.at(-1)?.type).toMatch(/_(SUCCEEDED|FAILED|CANCELLED)$/), {
        interval: 1,
      })
      return sent.at(-1)
    },
    sent,
  }
}

describe('a call of the phone', () => {
  const args = { prompt: 'Scan', field: 'login' }
  const scan = requestPluginCall('barcodeScanner', 'scan', args, SCAN)

  it.each([
    [
      'brings what it gave, whatever that is called',
      { status: 'succeeded', data: { data: 'x', args: 'y' } },
      { type: SCAN.SUCCEEDED, payload: { data: { data: 'x', args: 'y' } } },
    ],
    ['may be cancelled', { status: 'cancelled' }, { type: SCAN.CANCELLED, payload: {} }],
    [
      'may fail',
      { status: 'failed', error: { message: 'no light' } },
      { type: SCAN.FAILED, payload: { error: { message: 'no light' } } },
    ],
  ] as const)('%s', async (_, result, { type, payload }) => {
    const app = start()
    app.controls.answerNext('barcodeScanner', 'scan', result)
    expect(await app.answerTo(scan)).toMatchObject({
      type,
      payload: { args, functionName: 'scan', ...payload },
    })
    expect(app.sent.map(action => action.type)).toEqual([scan.type, SCAN.REQUESTED, type])
    expect(app.reportError).not.toHaveBeenCalled()
  })

  it('that fails is reported on Android, and shown unless the driver can do without it', async () => {
    const app = start('production')
    app.controls.failNext('barcodeScanner', 'scan')
    await app.answerTo(scan)
    const props = { pluginName: 'barcodeScanner', functionName: 'scan', operation: 'SCAN_FAILED' }
    expect(app.store.getState().notification.notice).toMatchObject({ props })

    app.controls.failNext('plugins', 'IMEI')
    await app.answerTo(requestPluginCall('plugins', 'IMEI', [], GET_IMEI))
    expect(app.store.getState().notification.notice).toMatchObject({ props })
    expect(app.reportError).toHaveBeenCalledTimes(2)

    app.controls.answerNext('device', 'getInfo', {
      status: 'succeeded',
      data: { uuid: '', version: '', model: '', platform: 'iOS' },
    })
    await app.answerTo(requestPluginCall('device', 'getInfo', [], GET_DEVICE_INFO))
    app.controls.failNext('barcodeScanner', 'scan')
    await app.answerTo(scan)
    expect(app.reportError).toHaveBeenCalledTimes(2)
  })
})

it('without a position there is nothing to tell: the phone is registered without one', async () => {
  const app = start('production')
  app.controls.setGps(false)
  const read = requestPluginCall(
    'GPSManager',
    'getLastKnownPosition',
    { gpsTimeout: 5000 },
    GET_ACCURATE_POSITION,
  )
  expect(await app.answerTo(read)).toMatchObject({ type: GET_ACCURATE_POSITION.CANCELLED })
  expect(app.store.getState().notification.notice).toBeUndefined()
})

describe('what the phone is known to be', () => {
  it('is put together from answers in any order', async () => {
    const app = start()
    app.controls.setPosition({ latitude: 1, longitude: 2, accuracy: 3 })
    await app.answerTo(requestPluginCall('plugins', 'IMEI', [], GET_IMEI))
    await app.answerTo(requestPluginCall('device', 'getInfo', [], GET_DEVICE_INFO))
    await app.answerTo(requestPluginCall('NetworkInterface', 'getIpAddress', [], GET_IP_ADDRESS))
    await app.answerTo(
      requestPluginCall('GPSManager', 'getLastKnownPosition', { gpsTimeout: 5000 }, GET_ACCURATE_POSITION),
    )
    expect(getInfoToRegisterDevice(app.store.getState())).toMatchObject({
      deviceModel: 'WEB',
      platform: 'ANDROID',
      platformVersion: '1',
      registrationIp: '10.1.1.1',
      imei: expect.stringMatching(/^\d{11}$/),
      registrationAccuracy: 3,
      registrationLatitude: 1,
      registrationLongitude: 2,
      registrationGPSProvider: 'PASSIVE',
    })
  })

  it('keeps the last place when the phone says 0°', async () => {
    const app = start()
    const read = requestPluginCall(
      'GPSManager',
      'getLastKnownPosition',
      { gpsTimeout: 5000 },
      GET_ACCURATE_POSITION,
    )
    const positions = [
      { latitude: 1, longitude: 2, provider: 'fused' },
      { latitude: 0, longitude: 9 },
    ]
    for (const data of positions) {
      app.controls.answerNext('GPSManager', 'getLastKnownPosition', { status: 'succeeded', data })
      await app.answerTo(read)
    }
    expect(getLastPosition(app.store.getState())).toMatchObject({ latitude: 1, provider: 'FUSED' })
  })

  it('knows at once whether the phone records its way', () => {
    const { store } = start()
    store.dispatch(startGps())
    expect(hasStartedGPS(store.getState())).toBe(true)
    store.dispatch(stopGps())
    expect(hasStartedGPS(store.getState())).toBe(false)
  })

  it('forgets with the run of the app that it was paused', () => {
    const { store } = start()
    store.dispatch(pauseApp())
    expect(isPaused(store.getState())).toBe(true)
    expect(toStored(getAll(store.getState()))).not.toHaveProperty('isPaused')
  })

  it('keeps the last stop that another app added', async () => {
    const app = start()
    const fetchMessage = requestPluginCall(
      'VlIntegration',
      'fetchCallsFromThirdParty',
      [],
      RECEIVE_INTEGRATION_DATA,
    )
    const addStop = { action: 'vl.driver.addStop', stopKey: 's' }
    app.controls.leaveMessage(addStop)
    await app.answerTo(fetchMessage)
    expect(isDeliveryDataFromIntegration(app.store.getState())).toBe(true)
    await app.answerTo(fetchMessage)
    expect(isDeliveryDataFromIntegration(app.store.getState())).toBe(false)
    expect(getAll(app.store.getState()).integration.data).toEqual(addStop)
  })
})
