import { expect, it } from 'vitest'
import type { Analytics } from '../src/platform/analytics'
import { buildInfo } from '../src/platform/buildInfo'
import { DEVICE_LOG, VL_INTEGRATION } from '../src/platform/phone/calls'
import { takePicture } from '../src/plugins/camera/album'
import { isAvailable } from '../src/plugins/chat/selectors'
import { pushNavigation } from '../src/ui/actions'
import { app, logIn, logOut, simulator, startApp, startEachTestAnew, until } from './driverApp'

startEachTestAnew()

const told = (service: string) =>
  app.phone.controls.calls.flatMap(call =>
    call.service === service ? [[call.functionName, call.args] as const] : [],
  )
it('the chat is told who drives, and forgets it with the logout', async () => {
  simulator.control.offerChat(true)
  await logIn(app, simulator)
  await until(() => app.read(isAvailable))
  const [name, config] =
    told(VL_INTEGRATION).find(([functionName]) => functionName === 'postChatConfig') ?? []
  const { hostname, port, protocol } = simulator.data.nodeConfiguration
  expect(name).toBe('postChatConfig')
  expect(config).toHaveLength(13)
  expect(config).toEqual(expect.arrayContaining([simulator.url, hostname, port, protocol, 'en', false]))

  await logOut()
  expect(app.read(isAvailable)).toBe(false)
  expect(told(VL_INTEGRATION).at(-1)).toEqual(['postLogout', (config as readonly unknown[]).slice(0, 5)])
})

it('without a chat there is none, whatever the last driver had', async () => {
  simulator.control.offerChat(true)
  await logIn(app, simulator)
  await until(() => app.read(isAvailable))
  await logOut()
  simulator.control.offerChat(false)
  await logIn(app, simulator)
  expect(app.read(isAvailable)).toBe(false)
})

it("the phone's own log begins with the app, and is sent once the office knows the phone", async () => {
  expect(told(DEVICE_LOG).map(([name]) => name)).toEqual(['startPeriodicLog'])
  await logIn(app, simulator)
  await until(() => told(DEVICE_LOG).length === 3)
  expect(told(DEVICE_LOG).slice(1)).toEqual(
    expect.arrayContaining([
      ['startQueueLog', buildInfo.version],
      ['registerNumberVersionAndAppStart', buildInfo.version],
    ]),
  )
})

it('the maker hears how the app is used, of nobody before there is a driver, and no password', async () => {
  const said: unknown[] = []
  const note =
    (what: keyof Analytics) =>
    (...args: unknown[]) =>
      void said.push([what, ...args])
  const analytics: Analytics = {
    initialize: note('initialize'),
    set: note('set'),
    pageView: note('pageView'),
    event: note('event'),
  }
  await startApp({ analytics })
  expect(said).toEqual([])
  await logIn(app, simulator)
  await until(() => JSON.stringify(said).includes('dimension12'))
  app.send(pushNavigation('StopDirectionsPage'))
  expect(said).toContainEqual(['initialize', buildInfo.analyticsId, { userId: 'D2500001', testMode: true }])
  expect(said).toContainEqual(['event', { category: 'navigation', action: 'pushNavigation' }])
  expect(said).toContainEqual(['set', expect.objectContaining({ dimension12: 'LINEITEM' })])
  app.send(takePicture())
  await until(() => JSON.stringify(said).includes('"dimension11":true'))
  await logOut()
  expect(said).toContainEqual(['set', { sessionControl: 'end' }])
  expect(JSON.stringify(said)).not.toContain('Camion-12')
})
