import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import { createAdaptorServer } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { type Control, createControl } from './control'
import { CONTROL_PATH, createControlPage } from './controlPage'
import { diaryOf, type Entry } from './diary'
import { messagesOf } from './messages'
import type { Data } from './records'
import { anyOrigin, type Bindings, createRest, REST_PATH } from './rest'
import { seedDay } from './seed/day'
import { seedHugeDay } from './seed/huge'
import type { Received, Report, World } from './world'

interface SimulatorOptions {
  /** Any free one, if not told. */
  port?: number
  /** 'localhost', if not told; '0.0.0.0' lets phones in the same network in. */
  host?: string
  /** Folder with the built app, served at "/". */
  files?: string
  /** An ordinary day, or a huge one with so many stops. */
  seed?: 'day' | number
  isTerse?: boolean
  now?: () => Date
}

export interface Simulator {
  /** The server address that the app's settings take. */
  readonly url: string
  readonly origin: string
  /** What the server knows right now; it can be changed. */
  readonly data: Data
  /** What the driver did and the server took: each thing once, unless the app sent it twice. */
  readonly diary: readonly Entry[]
  /** All that came to be written, with what was refused. */
  readonly received: readonly Received[]
  /** All that was asked, reads and logins too. */
  readonly requests: readonly Received[]
  /** What the app sent to its maintainers. */
  readonly reports: readonly Report[]
  /** One message of each kind that another app on the phone may send, about the stop under way. */
  readonly messages: ReturnType<typeof messagesOf>
  readonly control: Control
  close(): Promise<void>
}

function createApp(world: World, control: Control, files: string | undefined) {
  const app = new Hono<Bindings>()
  const keep = (name: string, text: string) =>
    world.reports.push({ time: world.now().toISOString(), name, text })

  app.route(REST_PATH, createRest(world))
  app.use('/reports', anyOrigin())
  app.post('/reports', async c => c.json({ kept: keep('Error report', await c.req.text()) }))
  app.use('/dumps/*', anyOrigin())
  app.put('/dumps/:name', async c => c.json({ kept: keep(c.req.param('name'), await c.req.text()) }))
  app.route(CONTROL_PATH, createControlPage(world, control))
  if (files) {
    // Names of assets change with their content; everything else must be looked at again.
    const cacheOf = (path: string) =>
      path.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-cache'
    app.use(serveStatic({ root: files, onFound: (_, c) => c.header('Cache-Control', cacheOf(c.req.path)) }))
  } else {
    app.get('/', c => c.redirect(CONTROL_PATH))
  }
  app.notFound(c => c.json({ error: 'Not found' }, 404))
  return app
}

/** A route-management server with a day's work in it. */
export async function startSimulator(options: SimulatorOptions = {}): Promise<Simulator> {
  const { port = 0, host = 'localhost', files, seed = 'day', isTerse, now = () => new Date() } = options
  const createData = () => (seed === 'day' ? seedDay(now()) : seedHugeDay(now(), seed))
  const world: World = {
    data: createData(),
    isTerse,
    now,
    isRunning: true,
    faults: [],
    received: [],
    reports: [],
    sessions: new Map(),
  }
  const control = createControl(world, createData)
  const { fetch } = createApp(world, control, files)
  const server = createAdaptorServer({ fetch })
  server.listen(port, host)
  await once(server, 'listening')
  const origin = `http://localhost:${(server.address() as AddressInfo).port}`

  return {
    url: origin + REST_PATH,
    origin,
    get data() {
      return world.data
    },
    get diary() {
      return diaryOf(world)
    },
    get received() {
      return world.received.filter(({ isWrite }) => isWrite)
    },
    get requests() {
      return world.received
    },
    get reports() {
      return world.reports
    },
    get messages() {
      return messagesOf(world.data)
    },
    control,
    close: () =>
      new Promise((resolve, reject) => {
        server.close(error => (error ? reject(error) : resolve()))
        if ('closeAllConnections' in server) server.closeAllConnections()
      }),
  }
}
