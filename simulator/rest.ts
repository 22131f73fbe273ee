import { randomUUID } from 'node:crypto'
import { setTimeout as wait } from 'node:timers/promises'
import type { HttpBindings } from '@hono/node-server'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { type Context, Hono } from 'hono'
import { deleteCookie, getCookie, setCookie } from 'hono/cookie'
import { cors } from 'hono/cors'
import type { CookieOptions } from 'hono/utils/cookie'
import { parse, readBody, withoutPasswords } from './body'
import { FAILURES, type Failure, Refusal } from './failures'
import { checkBody, type ServerCall } from './operation'
import { requests } from './operations'
import type { Criteria } from './query'
import { type Received, takeFault, type World } from './world'

export const REST_PATH = '/server'
const COOKIE = 'session'

export interface Bindings {
  Bindings: HttpBindings
}
type RequestContext = Context<Bindings>

/** The app may come from another address, such as that of a development server. */
export const anyOrigin = () =>
  cors({
    origin: origin => origin,
    credentials: true,
    allowHeaders: ['Content-Type', 'Velmora-Module', 'Velmora-LAI'],
  })

function breakConnection({ env }: RequestContext): Response {
  env.incoming.socket.destroy()
  return RESPONSE_ALREADY_SENT
}

/** Breaks off in the middle: browsers quietly repeat a request of whose answer they saw nothing at all. */
function breakAnswer(c: RequestContext): Response {
  const { outgoing, incoming } = c.env
  outgoing.writeHead(200, { 'Content-Length': 2 })
  outgoing.write('{', () => incoming.socket.destroy())
  return RESPONSE_ALREADY_SENT
}

/** Browsers keep a cookie of another site, as the server is to the phone shell's page, only on these terms. */
const cookieTerms = ({ req }: RequestContext): CookieOptions =>
  req.header('Sec-Fetch-Site') === 'cross-site' ? { sameSite: 'None', secure: true } : { sameSite: 'Lax' }

const sessionOf = (c: RequestContext) => getCookie(c, COOKIE) ?? ''

function toCall(
  c: RequestContext,
  { data, isTerse = false, sessions, now }: World,
  body: unknown,
): ServerCall {
  const { origin } = new URL(c.req.url)
  return {
    data,
    params: c.req.param(),
    query: c.req.query(),
    criteria: parse(c.req.query('criteria') ?? '') as Criteria,
    isTerse,
    body,
    now: now().toISOString(),
    origin,
    address: origin + REST_PATH,
    openSession(login) {
      const id = randomUUID()
      sessions.set(id, login)
      setCookie(c, COOKIE, id, { httpOnly: true, ...cookieTerms(c) })
    },
    closeSession() {
      sessions.delete(sessionOf(c))
      deleteCookie(c, COOKIE, cookieTerms(c))
    },
  }
}

function note({ received, now }: World, { req }: RequestContext): Received {
  const request: Received = {
    number: received.length + 1,
    time: now().toISOString(),
    method: req.method,
    path: req.path.slice(REST_PATH.length),
    isWrite: false,
  }
  received.push(request)
  return request
}

/** The calls that share a path. */
type Candidates = typeof requests

async function handle(
  c: RequestContext,
  world: World,
  candidates: Candidates,
  received: Received,
): Promise<Failure> {
  const body = await readBody(c.req)
  received.body = withoutPasswords(body)
  const call = toCall(c, world, body)
  const request = candidates.find(({ operation }) => operation.appliesTo?.(call) ?? true)
  if (!request) throw new Refusal(FAILURES['unknown call'])
  const { operation } = request
  received.call = request.call
  received.isWrite = operation.isWrite

  const delay = takeFault(world, 'delay', received)
  if (delay) await wait(delay.milliseconds)
  if (!operation.withoutSession && !world.sessions.has(sessionOf(c)))
    throw new Refusal(FAILURES['lost session'])
  const refusal = takeFault(world, 'refuse', received)
  if (refusal) throw new Refusal(refusal.failure, 'Told to refuse')
  checkBody(operation, body)
  return { status: 200, body: operation.handle(call) }
}

/** What went wrong here is told as a server would, and in the log. */
function toFailure(error: unknown, received: Received): Failure {
  received.reason = error instanceof Error ? error.message || undefined : String(error)
  return error instanceof Refusal ? error.failure : FAILURES['server error']
}

async function serve(c: RequestContext, world: World, candidates: Candidates): Promise<Response> {
  const received = note(world, c)
  const { status, body } = await handle(c, world, candidates, received).catch(error =>
    toFailure(error, received),
  )
  received.status = status
  received.isAnswerLost = takeFault(world, 'loseAnswer', received) !== undefined
  if (received.isAnswerLost) return breakAnswer(c)
  if (status === 205) return c.body(null, status)
  const isNothing = body === undefined || (Array.isArray(body) && body.length === 0)
  return world.isTerse && status === 200 && isNothing ? c.body(null, 204) : c.json(body ?? {}, status as 200)
}

export function createRest(world: World): Hono<Bindings> {
  const rest = new Hono<Bindings>()
  rest.use(async (c, next) => {
    if (!world.isRunning) return breakConnection(c)
    await next()
  })
  rest.use(anyOrigin())
  const lineOf = ({ operation }: Candidates[number]) => `${operation.method} ${operation.path}`
  for (const line of new Set(requests.map(lineOf))) {
    const [method = '', path = ''] = line.split(' ')
    const candidates = requests.filter(request => lineOf(request) === line)
    rest.on(method, path, c => serve(c, world, candidates))
  }
  rest.all('*', c => serve(c, world, []))
  return rest
}
