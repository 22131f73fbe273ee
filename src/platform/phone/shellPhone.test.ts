import { afterEach, describe, expect, it, vi } from 'vitest'
import type { CallResult } from './phone'
import type { FileEntry, Shell } from './shell'
import { createShellPhone } from './shellPhone'

type Ok = (value?: unknown) => void

/** A shell with every plugin, each called in its own way; `native` answers for the maker's plugins. */
function createFakeShell(native: Readonly<Record<string, unknown>> = {}) {
  const calls: unknown[] = []
  const listeners = new Map<string, (event: Partial<Event>) => void>()
  const files = new Map([
    ['file:///cache/1.jpg', 'one'],
    ['file:///sd/', ''],
    ['file:///data/', ''],
  ])
  const entryOf = (address: string): Omit<FileEntry, 'getFile' | 'createWriter'> => ({
    name: address.split('/').at(-1) ?? '',
    nativeURL: address,
    file: onFile => onFile(new Blob([files.get(address) ?? ''])),
    remove: onRemoved => {
      files.delete(address)
      onRemoved()
    },
    moveTo: (folder, name, onMoved) => {
      files.set(folder.nativeURL + name, files.get(address) ?? '')
      files.delete(address)
      onMoved(entryOf(folder.nativeURL + name) as FileEntry)
    },
  })
  const note = (...args: unknown[]) => {
    calls.push(args)
  }
  const shell = {
    document: { addEventListener: (name: string, listener: never) => listeners.set(name, listener) },
    navigator: {
      connection: { type: 'wifi' },
      geolocation: {
        getCurrentPosition: (ok: Ok) => ok({ coords: { latitude: 1, longitude: 2, accuracy: 3 } }),
      },
      // The web's own clipboard must not be taken for the plugin.
      clipboard: {},
      vibrate: note,
      camera: { getPicture: (ok: Ok, _fail: Ok, options: object) => ok('quality' in options && '') },
    },
    device: { getInfo: (ok: Ok) => ok('{"uuid":"u","model":"m"}') },
    plugins: {
      launcher: { launch: (_: { successCallback: Ok; errorCallback: Ok }) => {} },
    },
    WazeNavigator: { navigateByPosition: note },
    ImageResizer: { resize: (options: { uri: string }, ok: Ok) => ok(`${options.uri}.small`) },
    LocalNotification: { schedule: (args: unknown, ok: Ok) => ok(note(args)) },
    FileReader: class {
      result = ''
      onload = () => {}
      async readAsDataURL(file: Blob) {
        this.result = `data:,${await file.text()}`
        this.onload()
      }
    },
    resolveLocalFileSystemURL: (address: string, ok: Ok, fail: Ok) =>
      files.has(address) ? ok(entryOf(address)) : fail({ code: address.startsWith('file:') ? 1 : 5 }),
    cordova: {
      platformId: 'android',
      exec: (ok: Ok, fail: Ok, service: string, action: string, args: unknown) => {
        note(service, action, args)
        if (action in native) ok(native[action])
        else fail('Class not found')
      },
      file: { externalRootDirectory: 'file:///sd/', dataDirectory: 'file:///data/' },
      plugins: {
        barcodeScanner: {
          scan: (ok: Ok, _fail: Ok, options: object) => ok({ text: JSON.stringify(options) }),
        },
        email: { open: (_args: unknown, ok: Ok) => ok() },
        clipboard: { copy: (text: string, ok: Ok) => ok(note(text)) },
        IMEI: (callback: (error: unknown, imei: string) => void) => callback(0, '123'),
      },
    },
  }
  const phone = createShellPhone(shell as unknown as Shell)
  return { shell, phone, calls, files, fire: (name: string, event = {}) => listeners.get(name)?.(event) }
}

const succeeded = (data?: unknown): CallResult<unknown> => ({ status: 'succeeded', data })
const failed = (message: string): CallResult<unknown> => ({ status: 'failed', error: { message } })

afterEach(() => {
  vi.useRealTimers()
})

describe('the phone shell', () => {
  const route = { id: 7 }
  const there = { lat: 1, lng: 2 }
  const reminder = { id: 'a', text: 'key', type: 'minute', value: '5' }

  it.each<[string, string, unknown, CallResult<unknown>, unknown[]]>([
    ['device', 'getInfo', [], succeeded({ uuid: 'u', version: '', platform: '', model: 'm' }), []],
    ['plugins', 'IMEI', [], succeeded('123'), []],
    ['email', 'open', { to: [] }, succeeded(), []],
    ['clipboard', 'copy', 'text', succeeded(), [['text']]],
    ['vibration', 'vibrate', { timer: [800] }, succeeded(), [[[800]]]],
    [
      'WazeNavigator',
      'navigateByPosition',
      { originLocation: there, destinationLocation: route },
      succeeded(),
      [[there, route]],
    ],
    ['LocalNotification', 'schedule', reminder, succeeded(), [[reminder]]],
    ['ImageResizer', 'resize', { options: { uri: 'x' }, routeId: 1 }, succeeded('x.small'), []],
    [
      'NetworkInterface',
      'getIpAddress',
      [],
      succeeded('10.0.0.1'),
      [['NetworkInterface', 'getIPAddress', []]],
    ],
    [
      'PreferencesManager',
      'store',
      ['serverAddress', 'a'],
      succeeded(),
      [['PreferencesManager', 'store', [0, 'serverAddress', 'a']]],
    ],
    ['GPSManager', 'stop', {}, succeeded(), [['GPSManager', 'stop', [true]]]],
    // Nobody waits for the native database, and it gets nothing rather than an empty list.
    [
      'DatabaseMiddlewareManager',
      'cleanAndTransferRoute',
      route,
      succeeded(),
      [['DatabaseMiddlewareManager', 'cleanAndTransferRoute', [route]]],
    ],
    ['DatabaseMiddlewareManager', 'cleanAndTransferETAStops', [], succeeded(), []],
    [
      'DatabaseMiddlewareManager',
      'updateQueueSize',
      0,
      succeeded(),
      [['DatabaseMiddlewareManager', 'updateQueueSize', [0]]],
    ],
    [
      'VlFenrowDeviceStatistic',
      'registerNumberVersionAndAppStart',
      '7.11',
      succeeded(),
      [
        ['VlFenrowMobileDeviceLog', 'log', ['Version: 7.11']],
        ['VlFenrowMobileDeviceLog', 'log', ['DeviceStatistic.appStart']],
      ],
    ],
    [
      'VlIntegration',
      'postArriveStop',
      ['s', 'l'],
      succeeded(),
      [['VLIntegrationManager', 'vl.driver.onPostArriveStop', ['s', 'l']]],
    ],
  ])('calls %s.%s in its own way', async (service, functionName, args, result, expected) => {
    const { phone, calls } = createFakeShell({
      getIPAddress: '10.0.0.1',
      stop: 'OK',
      store: 'OK',
      log: 'OK',
      cleanAndTransferRoute: 'OK',
      updateQueueSize: 'OK',
      'vl.driver.onPostArriveStop': 'OK',
    })
    expect(await phone.call(service as never, functionName as never, args as never)).toEqual(result)
    expect(calls).toEqual(expected)
  })

  it.each([
    ['GPSManager', 'start', 'GPSManager.start failed: Class not found'],
    [
      'DatabaseMiddlewareManager',
      'getCoordinatesQueueSize',
      'DatabaseMiddlewareManager.getCoordinatesQueueSize failed: Class not found',
    ],
    ['LocalNotification', 'remove', 'This phone has no LocalNotification.remove'],
    ['VlIntegration', 'postSurveyOpen', 'VlIntegration.postSurveyOpen is unknown'],
    ['nothing', 'atAll', 'nothing.atAll is unknown'],
  ])('says that %s.%s is missing', async (service, functionName, message) => {
    const { phone } = createFakeShell()
    expect(await phone.call(service as never, functionName as never, [] as never)).toEqual(failed(message))
  })

  it.each([
    ['{"server":"a"}', { server: 'a' }],
    ['00123', '00123'],
    ['TRUCK 1\r\n', 'TRUCK 1'],
    // As a number it would end in …900.
    ['123456789012345678', '123456789012345678'],
  ])('reads the code %s', async (text, data) => {
    const { phone, shell } = createFakeShell()
    shell.cordova.plugins.barcodeScanner.scan = ok => ok({ text })
    expect(await phone.call('barcodeScanner', 'scan', { prompt: '' })).toEqual(succeeded(data))
    shell.cordova.plugins.barcodeScanner.scan = ok => ok({ text: '', cancelled: true })
    expect(await phone.call('barcodeScanner', 'scan', { prompt: '' })).toEqual({ status: 'cancelled' })
  })

  it('waits until the launched app is done, or is known to be missing', async () => {
    const { phone, shell } = createFakeShell()
    const done = { isActivityDone: true, extras: { code: 200 } }
    const print = () => phone.call('plugins.launcher', 'launch', { actionName: 'print', extras: [] })
    shell.plugins.launcher.launch = ({ successCallback }) => {
      successCallback({ isActivityDone: false })
      successCallback(done)
    }
    expect(await print()).toEqual(succeeded(done))
    shell.plugins.launcher.launch = ({ successCallback }) => successCallback(-1)
    expect(await print()).toEqual(succeeded(-1))
  })
})

it('takes a service of which iOS says nothing for missing, until it has been heard', async () => {
  vi.useFakeTimers()
  const { phone, shell } = createFakeShell()
  const answers: Ok[] = []
  Object.assign(shell.cordova, { platformId: 'ios', exec: (ok: Ok) => answers.push(ok) })
  const ask = () => phone.call('GPSManager', 'getAccuratePosition', {})
  const missing = ask()
  await vi.advanceTimersByTimeAsync(5000)
  expect(await missing).toMatchObject({ data: { provider: 'NETWORK' } })

  phone.call('GPSManager', 'start', {})
  const slow = ask()
  answers[1]?.()
  await vi.advanceTimersByTimeAsync(60_000)
  answers[2]?.({ latitude: 5, longitude: 6 })
  expect(await slow).toMatchObject({ data: { latitude: 5 } })
})

describe('the position', () => {
  it('is the web view’s when the phone finds none', async () => {
    const { phone } = createFakeShell()
    const position = { provider: 'NETWORK', latitude: 1, longitude: 2, accuracy: 3 }
    expect(await phone.call('GPSManager', 'getAccuratePosition', {})).toEqual(succeeded(position))
  })

  it('is given up after 5 s only when the caller asked for that', async () => {
    vi.useFakeTimers()
    const { phone, shell } = createFakeShell()
    let answer = (_: unknown) => {}
    shell.navigator.geolocation.getCurrentPosition = ok => {
      answer = ok
    }
    const hurried = phone.call('GPSManager', 'getLastKnownPosition', { gpsTimeout: true })
    await vi.advanceTimersByTimeAsync(5000)
    expect(await hurried).toEqual(failed('No position in time'))

    const patient = phone.call('GPSManager', 'getLastKnownPosition', {})
    await vi.advanceTimersByTimeAsync(60_000)
    answer({ coords: { latitude: 1, longitude: 2 } })
    expect(await patient).toMatchObject({ status: 'succeeded', data: { latitude: 1 } })
  })
})

describe('pictures', () => {
  const take = (shell: ReturnType<typeof createFakeShell>, getPicture: (ok: Ok, fail: Ok) => void) => {
    shell.shell.navigator.camera.getPicture = getPicture
    return shell.phone.call('camera', 'getPicture', {})
  }
  const read = ({ phone }: ReturnType<typeof createFakeShell>, filePath: string) =>
    phone.call('filesystem.read', 'resolveLocalFileSystemURL', { filePath })

  it('are moved to where they stay, and can be read and deleted there', async () => {
    const shell = createFakeShell()
    const address = 'file:///sd/1.jpg'
    expect(await take(shell, ok => ok('file:///cache/1.jpg'))).toEqual(succeeded(address))
    expect(await read(shell, address)).toEqual(succeeded('data:,one'))
    const remove = () =>
      shell.phone.call('filesystem.delete', 'resolveLocalFileSystemURL', { paths: [address] })
    expect(await remove()).toEqual(succeeded())
    expect(await remove()).toEqual(failed(`Failed to delete file: ${address}`))
    // A queued photo whose file is gone must not hold back all that waits behind it.
    expect(await read(shell, address)).toEqual(succeeded(''))
    expect(await read(shell, 'locked:')).toMatchObject({ status: 'failed' })
  })

  it('are given up when they never come: all that the driver does waits behind them', async () => {
    vi.useFakeTimers()
    const shell = createFakeShell()
    shell.shell.resolveLocalFileSystemURL = () => {}
    const reading = read(shell, 'file:///sd/1.jpg')
    await vi.advanceTimersByTimeAsync(30_000)
    expect(await reading).toEqual(failed('No file in time'))
  })

  it('are found after an update that moved the app’s own folder', async () => {
    const shell = createFakeShell()
    shell.files.set('file:///data/2.jpg', 'two')
    expect(await read(shell, 'file:///data-before/2.jpg')).toEqual(succeeded('data:,two'))
  })

  it('go to the app’s own folder when there is no card', async () => {
    const shell = createFakeShell()
    shell.files.delete('file:///sd/')
    expect(await take(shell, ok => ok('file:///cache/1.jpg'))).toEqual(succeeded('file:///data/1.jpg'))
  })

  it('come with the return of the app when the phone ended it meanwhile', async () => {
    const { phone, fire } = createFakeShell()
    const bring = (pluginServiceName: string, pluginStatus: string, result: string) =>
      fire('resume', { pendingResult: { pluginServiceName, pluginStatus, result } })
    const lost = phone.call('camera', 'getLostPicture', {})
    fire('resume')
    bring('Launcher', 'OK', 'done')
    bring('Camera', 'OK', 'file:///cache/1.jpg')
    expect(await lost).toEqual(succeeded('file:///sd/1.jpg'))
    const cancelled = phone.call('camera', 'getLostPicture', {})
    bring('Camera', 'Error', 'No Image Selected')
    expect(await cancelled).toEqual({ status: 'cancelled' })
  })

  it('may not be taken', async () => {
    const shell = createFakeShell()
    expect(await take(shell, (_, fail) => fail('no image selected'))).toEqual({ status: 'cancelled' })
    expect(await take(shell, (_, fail) => fail('broken'))).toEqual(failed('Failed to get camera data'))
    expect(await take(shell, ok => ok('file:///lost.jpg'))).toEqual(failed('Error on file plugin. Code: 1'))
  })
})

describe('messages of other apps', () => {
  it.each([
    ['OK', undefined],
    [undefined, undefined],
    ['{broken', undefined],
    ['[1]', undefined],
    [
      '{"action":"a","orderNumbers":[{"orderNumber":"A1"},{"orderNumber":2}]}',
      { action: 'a', orderNumbers: ['A1', 2] },
    ],
  ])('%s', async (answer, message) => {
    const { phone } = createFakeShell({ 'vl.driver.fetchCallsFromThirdParty': answer })
    expect(await phone.call('VlIntegration', 'fetchCallsFromThirdParty', [])).toEqual(succeeded(message))
  })
})

describe('events', () => {
  it('tell of the network only what is true', () => {
    const { phone, shell, fire } = createFakeShell()
    const heard: string[] = []
    for (const event of ['online', 'offline'] as const) phone.on(event, () => heard.push(event))
    fire('offline')
    fire('online')
    shell.navigator.connection.type = 'none'
    fire('online')
    fire('offline')
    expect(heard).toEqual(['online', 'offline'])
  })

  it('keep the back button from closing the app', () => {
    const { phone, fire } = createFakeShell()
    const onBack = vi.fn()
    const preventDefault = vi.fn()
    const stop = phone.on('back', onBack)
    fire('backbutton', { preventDefault })
    stop()
    fire('backbutton', { preventDefault })
    expect(onBack).toHaveBeenCalledTimes(1)
    expect(preventDefault).toHaveBeenCalledTimes(2)
  })

  it('bring every push to all who listen, and to one call at a time', async () => {
    const push = { message: 'e30=' }
    const { phone, shell, fire } = createFakeShell()
    let receive: Ok = () => {}
    shell.cordova.exec = ok => {
      receive = ok
    }
    fire('deviceready')
    await phone.ready
    const onPush = vi.fn()
    phone.on('push', onPush)
    const older = phone.call('PushNotificationManager', 'onMessageReceived', [])
    const newer = phone.call('PushNotificationManager', 'onMessageReceived', [])
    receive(push)
    receive(push)
    expect(onPush).toHaveBeenCalledTimes(2)
    expect(await older).toEqual({ status: 'cancelled' })
    expect(await newer).toEqual(succeeded(push))
  })

  it.each([
    ['android', 'high_accuracy', 'gpsOn'],
    ['android', 'location_off', 'gpsOff'],
    ['ios', 'authorized_when_in_use', 'gpsOn'],
    ['ios', 'denied', 'gpsOff'],
    ['browser', 'high_accuracy', 'gpsOff'],
  ])('say on %s that location is %s', async (platformId, state, expected) => {
    const { phone, shell, fire } = createFakeShell()
    let change = (_: string) => {}
    shell.cordova.platformId = platformId
    Object.assign(shell.cordova.plugins, {
      diagnostic: {
        locationMode: { LOCATION_OFF: 'location_off' },
        permissionStatus: { GRANTED: 'authorized', GRANTED_WHEN_IN_USE: 'authorized_when_in_use' },
        registerLocationStateChangeHandler: (listener: typeof change) => {
          change = listener
        },
      },
    })
    const heard: string[] = []
    for (const event of ['gpsOn', 'gpsOff'] as const) phone.on(event, () => heard.push(event))
    fire('deviceready')
    await phone.ready
    change(state)
    expect(heard).toEqual([expected])
  })
})
