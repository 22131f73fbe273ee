/*
 * Runs the real service worker script in a context of its own, against a small imitation of a
 * browser, and checks which files it gives in good, bad and missing networks. `openBrowser` joins
 * a server that can be changed, a cache that is a map by path, and the listeners that the worker
 * adds. Tests publish another build or slow the network down, then request paths and compare the
 * texts. The timers are fake, so that waiting takes no real time.
 */
import { readFileSync } from 'node:fs'
import { runInNewContext } from 'node:vm'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

const ORIGIN = 'https://driver.example'
const WORKER = readFileSync(new URL('../../public/sw.js', import.meta.url), 'utf8')

/** A browser that has been to the app once: the worker is installed, and its files are kept. */
async function openBrowser() {
  const kept = new Map<string, Response>()
  /** What the server has: texts by path. It can't be reached while this is undefined. */
  let site: Readonly<Record<string, string>> | undefined = build('old')
  // Each request waits for this first. It is already resolved at the start, so the network is fast
  // until `slowDown` puts in a later promise.
  let network = Promise.resolve()

  async function fetchSite(request: string | { url: string }) {
    await network
    if (!site) throw new TypeError('Failed to fetch')
    const text = site[pathOf(request)]
    // A path that the site lacks is an answer with 404, unlike a missing network, which throws.
    return new Response(text, { status: text === undefined ? 404 : 200 })
  }
  const cache = {
    keys: async () => [...kept.keys()].map(path => ({ url: ORIGIN + path })),
    put: async (path: string, response: Response) => kept.set(path, response),
    delete: async (path: string) => kept.delete(path),
    addAll: async (paths: string[]) => {
      const responses = await Promise.all(paths.map(fetchSite))
      responses.forEach((response, place) => {
        // A single missing file makes the whole call fail, and with it whatever the worker builds
        // on it.
        if (!response.ok) throw new TypeError('Failed to fetch')
        kept.set(paths[place] ?? '', response)
      })
    },
  }
  const listeners = new Map<string, (event: object) => void>()
  const self = {
    location: { origin: ORIGIN },
    skipWaiting: () => {},
    clients: { claim: async () => {} },
    addEventListener: (name: string, listener: () => void) => listeners.set(name, listener),
  }
  // A body can be read only once, so a copy goes out and the kept response can be given again.
  const match = async (request: string | { url: string }) => kept.get(pathOf(request))?.clone()
  runInNewContext(WORKER, {
    self,
    URL,
    setTimeout,
    fetch: fetchSite,
    caches: { open: async () => cache, match },
  })

  // Hands the event to the worker's listener, reads its answer, then waits for its background
  // work, so that the cache is settled before the test goes on. An answer that fails rejects here,
  // while failed background work is passed over. If the worker never responds, the text is
  // undefined.
  async function fire(name: string, event = {}) {
    let work: unknown
    let answer: Promise<Response> | undefined
    listeners.get(name)?.({
      ...event,
      waitUntil: (promise: unknown) => {
        work = promise
      },
      respondWith: (promise: Promise<Response>) => {
        answer = promise
      },
    })
    const text = await (await answer)?.text()
    await Promise.resolve(work).catch(() => {})
    return text
  }
  await fire('install')
  return {
    publish: (next: typeof site) => {
      site = next
    },
    slowDown: (until: Promise<void>) => {
      network = until
    },
    /** The text that the worker gives, or undefined when it leaves the request to the browser. */
    get: (path: string, method = 'GET') =>
      fire('fetch', { request: { url: new URL(path, ORIGIN).href, method } }),
  }
}

const pathOf = (request: string | { url: string }) =>
  new URL(typeof request === 'string' ? request : request.url, ORIGIN).pathname

/**
 * The build's name is in the file names, so files of two builds can lie side by side, and a test
 * can tell from a text which build it came from.
 */
const build = (name: string) => ({
  '/': `${name} page`,
  '/files.json': JSON.stringify({
    'index.html': { file: `assets/${name}.js`, css: [`assets/${name}.css`] },
    'src/map.ts': { file: `assets/${name}-map.js` },
  }),
  [`/assets/${name}.js`]: `${name} code`,
  [`/assets/${name}.css`]: `${name} style`,
  [`/assets/${name}-map.js`]: `${name} map`,
})

beforeEach(() => {
  // Needed before `openBrowser`, which hands the worker whatever `setTimeout` is in place at that
  // time.
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

it('opens the app and every page of it without a network', async () => {
  const browser = await openBrowser()
  browser.publish(undefined)
  expect(await browser.get('/')).toBe('old page')
  expect(await browser.get('/assets/old-map.js')).toBe('old map')
})

it('uses a new build at the next start and forgets the old one', async () => {
  const browser = await openBrowser()
  browser.publish(build('new'))
  expect(await browser.get('/')).toBe('new page')
  browser.publish(undefined)
  expect(await browser.get('/')).toBe('new page')
  expect(await browser.get('/assets/new-map.js')).toBe('new map')
  // The old file is neither kept nor to be had from the unreachable server, so the request has to
  // fail.
  await expect(browser.get('/assets/old-map.js')).rejects.toThrow()
})

it('goes on with the whole old build while the new one can’t be had whole', async () => {
  const browser = await openBrowser()
  // The new build lacks one file that its list names. Its page still comes from the server while
  // there is one, but without a network the old page and its old files must still fit together.
  const { '/assets/new-map.js': _, ...incomplete } = build('new')
  browser.publish(incomplete)
  expect(await browser.get('/')).toBe('new page')
  browser.publish(undefined)
  expect(await browser.get('/')).toBe('old page')
  expect(await browser.get('/assets/old-map.js')).toBe('old map')
})

it('doesn’t make the driver wait for a bad network', async () => {
  const browser = await openBrowser()
  browser.publish(build('new'))
  // Answers take 60 seconds from here. The worker has to turn to its kept page within the 4
  // seconds that pass below, and the late answer must not cost the driver the old files still in
  // use.
  browser.slowDown(new Promise(resolve => setTimeout(resolve, 60_000)))
  const page = browser.get('/')
  await vi.advanceTimersByTimeAsync(4000)
  expect(await page).toBe('old page')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await browser.get('/assets/old-map.js')).toBe('old map')
})

it.each([
  ['/server/Login', 'GET'],
  ['/simulator/reset', 'GET'],
  ['/', 'POST'],
  ['https://maps.example/assets/1.png', 'GET'],
])('leaves %s (%s) to the browser', async (path, method) => {
  const browser = await openBrowser()
  // Undefined means that the worker didn't respond at all, which differs from an answer with an
  // empty text.
  expect(await browser.get(path, method)).toBeUndefined()
})
