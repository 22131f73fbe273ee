import { join } from 'node:path'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { streamSSE } from 'hono/streaming'
import type { Control } from './control'
import { messagesOf } from './messages'
import { pageState } from './pageState'
import type { Notification } from './records'
import { anyOrigin, type Bindings } from './rest'
import { TILE } from './tiles'
import type { World } from './world'

export const CONTROL_PATH = '/simulator'
const FILES = join(import.meta.dirname, 'page')
/** In milliseconds, between two looks for new messages. */
const NEXT_LOOK = 300

/** The page for testers, and what else the app's surroundings need: map tiles and a push service. */
export function createControlPage(world: World, control: Control) {
  const page = new Hono<Bindings>()
  page.get('/tiles/*', c => c.body(TILE, 200, { 'Content-Type': 'image/svg+xml' }))
  page.get('/state', c => c.json(pageState(world, Number(c.req.query('after') ?? 0))))

  page.post('/control/:power', async c => {
    const power = c.req.param('power')
    if (!Object.hasOwn(control, power)) return c.json({ error: `No such power: ${power}` }, 404)
    const use = control[power as keyof Control] as (...args: readonly unknown[]) => unknown
    return c.json({ result: use(...((await c.req.json()) as unknown[])) ?? null })
  })

  page.use('/messages', anyOrigin())
  page.get('/messages', c => c.json(messagesOf(world.data)))

  // A simulated phone listens here for its pushes, those after the last that it has.
  page.use('/pushes/*', anyOrigin())
  page.get('/pushes/:pushKey', c =>
    streamSSE(c, async stream => {
      let last = Number(c.req.query('after') ?? 0)
      const isNew = ({ pushKey, sequence }: Notification) =>
        pushKey === c.req.param('pushKey') && sequence > last
      while (!stream.aborted) {
        for (const message of world.data.notifications.filter(isNew)) {
          await stream.writeSSE({ data: JSON.stringify(message) })
          last = message.sequence
        }
        await stream.sleep(NEXT_LOOK)
      }
    }),
  )

  page.use(serveStatic({ root: FILES, rewriteRequestPath: path => path.slice(CONTROL_PATH.length) }))
  page.onError((error, c) => c.json({ error: error.message }, 400))
  return page
}
