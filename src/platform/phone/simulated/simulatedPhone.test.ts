/*
 * Drives the simulated phone as the app would, through `call`, and as a tester would, through its
 * controls, and compares the results. A restart is played by making a second phone on the same
 * storage: what is in memory is gone, what was stored must still be there. Most tests use a fetch
 * that gives a fixed answer; the one about pushes starts a real simulated server and talks to it
 * over the network.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { startSimulator } from '../../../../simulator'
import { buildInfo } from '../../buildInfo'
import { createMemoryStorage } from '../../storage'
import { choosePhone } from '../choosePhone'
import { createSimulatedPhone, type SimulatedPhone } from './simulatedPhone'

/**
 * The default is made anew for each call, so two phones share a memory only when a test passes the
 * same storage to both.
 */
const start = (storage = createMemoryStorage()) =>
  createSimulatedPhone({ storage, version: '7.11.27', fetch: async () => new Response('here') })

// Runs after every test, so that the fake clock of the reminders can't reach another test, even
// when that one fails.
afterEach(() => {
  vi.useRealTimers()
})

it('is the same phone with the same pictures after a restart', async () => {
  const storage = createMemoryStorage()
  const before = start(storage)
  const info = await before.call('device', 'getInfo', [])
  // This stores the picture and queues its address as the next answer, so the camera's own handler
  // isn't run for the call below.
  await before.controls.setNextPicture('data:image/jpeg;base64,AAAA')
  const taken = await before.call('camera', 'getPicture', {})
  const address = taken.status === 'succeeded' ? taken.data : ''
  expect(address).toMatch(/^file:\/\/\/simulated\/.+\.jpg$/)

  const after = start(storage)
  const read = () => after.call('filesystem.read', 'resolveLocalFileSystemURL', { filePath: address })
  expect(await after.call('device', 'getInfo', [])).toEqual(info)
  expect(await read()).toEqual({ status: 'succeeded', data: 'data:image/jpeg;base64,AAAA' })
  await after.call('filesystem.delete', 'resolveLocalFileSystemURL', { paths: [address] })
  expect(await read()).toEqual({ status: 'succeeded', data: '' })
})

it('is where its controls say, unless the location is off', async () => {
  const phone = start()
  const read = () => phone.call('GPSManager', 'getAccuratePosition', {})
  const onGpsOff = vi.fn()
  phone.on('gpsOff', onGpsOff)
  // Without a place the phone asks the browser for one, and Node has none to give.
  phone.controls.setPosition()
  expect(await read()).toMatchObject({ status: 'failed' })
  phone.controls.setPosition({ latitude: 1, longitude: 2 })
  expect(await read()).toMatchObject({ data: { latitude: 1, longitude: 2, provider: 'PASSIVE' } })
  phone.controls.setGps(false)
  expect(await read()).toMatchObject({ status: 'failed' })
  expect(onGpsOff).toHaveBeenCalledTimes(1)
})

it('has no network while it is offline', async () => {
  const phone = start()
  phone.controls.setOnline(false)
  expect(phone.isOnline()).toBe(false)
  await expect(phone.fetch('/')).rejects.toThrow(TypeError)
  phone.controls.setOnline(true)
  expect(await (await phone.fetch('/')).text()).toBe('here')
})

it('ends one call as it is told, and the next one as ever', async () => {
  const phone = start()
  const call = () => phone.call('NetworkInterface', 'getIpAddress', [])
  // Queues a single answer. The first call uses it up, and the second reaches the handler again.
  phone.controls.failNext('NetworkInterface', 'getIpAddress')
  expect(await call()).toMatchObject({ status: 'failed' })
  expect(await call()).toEqual({ status: 'succeeded', data: '10.1.1.1' })
})

it('holds pushes and the messages of other apps until they are fetched', async () => {
  const phone = start()
  // Called before there is a push, so it has to wait for the one below. Handing it over doesn't
  // take it off the list, which is why `queryAllPushes` still has it.
  const next = phone.call('PushNotificationManager', 'onMessageReceived', [])
  // The é takes two bytes in UTF-8, so the content passes through the encoding by bytes and not
  // just by characters.
  phone.controls.push({ id: 5, content: '{"name":"José"}' })
  const push = await next
  expect(await phone.call('PushNotificationManager', 'queryAllPushes', [])).toMatchObject({
    data: [push.status === 'succeeded' && push.data],
  })
  const fetchMessage = () => phone.call('VlIntegration', 'fetchCallsFromThirdParty', [])
  phone.controls.leaveMessage({ action: 'vl.driver.login', user: 'ana' })
  expect(await fetchMessage()).toMatchObject({ data: { user: 'ana' } })
  expect(await fetchMessage()).toEqual({ status: 'succeeded', data: undefined })
})

it('hears the simulated server, also of what came while it was off', async () => {
  const server = await startSimulator()
  const { data, control } = server
  const storage = createMemoryStorage()
  const register = async (phone: SimulatedPhone) => {
    // The address must be stored first, because `register` reads it from there to know where to
    // listen.
    await phone.call('PreferencesManager', 'store', ['serverAddress', server.url])
    const key = await phone.call('PushNotificationManager', 'register', [])
    return key.status === 'succeeded' ? key.data : ''
  }
  const holds = (phone: SimulatedPhone, count: number) =>
    vi.waitFor(async () => {
      const pushes = await phone.call('PushNotificationManager', 'queryAllPushes', [])
      expect(pushes).toMatchObject({ data: { length: count } })
    }, 3000)
  // No fetch is given, so this phone uses the real one and reaches the server.
  const startHere = () => createSimulatedPhone({ storage, version: '1' })

  const phone = startHere()
  data.lastSequences[await register(phone)] = 0
  control.notify('ROUTE', 'UPDATE', 7)
  await holds(phone, 1)
  // Going offline hangs up the line, so the second notice is sent while nobody listens. Back
  // online the phone asks for what came after the last sequence it saw, and ends with two pushes,
  // not three.
  phone.controls.setOnline(false)
  control.notify('ROUTE', 'UPDATE', 8)
  phone.controls.setOnline(true)
  await holds(phone, 2)

  const { 'vl.driver.addOrder': order } = server.messages
  phone.controls.leaveMessage(order)
  expect(Object.keys(await phone.controls.fetchMessages())).toEqual(Object.keys(server.messages))

  // A new phone finds the address in storage and listens without registering. Its list is empty
  // and it asks from sequence 0, so it is told both again.
  await holds(startHere(), 2)
  await server.close()
})

it('comes back from other apps as the driver does', async () => {
  const phone = start()
  const data = { total: '12.00' }
  const print = () =>
    phone.call('plugins.launcher', 'launch', {
      actionName: 'com.velmora.printer.MAIN',
      extras: [{ name: 'invoice', value: JSON.stringify(data), dataType: 'String' }],
    })
  // Planned ways are used up in order: the first print fails with 404, the second finds no printer
  // and gives -1, and the third, with nothing planned, takes the first way there is and prints.
  // Hence there is just one document below.
  phone.controls.comeBack('printer', 'Failed')
  phone.controls.comeBack('printer', 'Not installed')
  expect([await print(), await print(), await print()]).toMatchObject([
    { data: { extras: { code: 404 } } },
    { data: -1 },
    { data: { extras: { code: 200 } } },
  ])
  expect(phone.controls.printed).toEqual([{ name: 'invoice', data }])

  // From here on an app without a planned way stays open until someone calls its `comeBack`.
  phone.controls.play()
  const taken = phone.call('camera', 'getPicture', {})
  // The call gets to the camera only after some asynchronous steps, so the opened app isn't in the
  // list at once.
  await vi.waitFor(() => expect(phone.controls.openedApps).toMatchObject([{ name: 'camera' }]))
  phone.controls.openedApps[0]?.comeBack('Go back')
  expect(await taken).toEqual({ status: 'cancelled' })
})

it('tells a driver whose browser has no such app, and lets nobody play the phone from the page', async () => {
  const phone = await choosePhone({ ...buildInfo, QA: false }, createMemoryStorage())
  expect(globalThis).not.toHaveProperty('simulatedPhone')
  // The answer -1 is that of a missing printer app. The empty extras do no harm, since they are
  // read only when something is printed.
  expect(await phone.call('plugins.launcher', 'launch', { actionName: 'print', extras: [] })).toEqual({
    status: 'succeeded',
    data: -1,
  })
  expect(await phone.call('email', 'open', {} as never)).toMatchObject({ status: 'failed' })
  // Node knows no position; an invented one would reach the office.
  expect(await phone.call('GPSManager', 'getAccuratePosition', {})).toMatchObject({ status: 'failed' })
})

it('keeps no password of what it is told', async () => {
  const phone = start()
  await phone.call('DatabaseMiddlewareManager', 'cleanAndTransferDriver', { id: 1, password: 'secret' })
  expect(phone.controls.calls).toEqual([
    { service: 'DatabaseMiddlewareManager', functionName: 'cleanAndTransferDriver', args: { id: 1 } },
  ])
})

it('shows reminders at their time, in the texts that the app gave it before a restart', async () => {
  // This must come before anything is scheduled, or the reminders would run on the real clock.
  vi.useFakeTimers()
  const storage = createMemoryStorage()
  const eat = { i18nlocale: { id: 10000 }, key: 'lunch', value: 'Eat now', updatedAt: '' }
  await start(storage).call('DatabaseMiddlewareManager', 'cleanAndTransferResources', [eat])
  const phone = start(storage)
  const remind = (id: string, text: string, value: string) =>
    phone.call('LocalNotification', 'schedule', { id, text, type: 'minute', value })
  await remind('a', 'lunch', '5')
  await remind('b', 'gone', '5')
  // The same id replaces the earlier reminder, so 'a' moves from 5 to 10 minutes. With 'b'
  // removed, nothing shows after 9 minutes, and one notice shows after 10.
  await remind('a', 'lunch', '10')
  await phone.call('LocalNotification', 'remove', { id: 'b' })
  await vi.advanceTimersByTimeAsync(9 * 60_000)
  expect(phone.controls.notices).toEqual([])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(phone.controls.notices).toEqual(['Eat now'])
})
