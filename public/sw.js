// Keeps the app's files in the browser, so that it opens and shows every page without a network.
// Only the start page and the files of the build are its business: nothing of the server ever is.

const CACHE = 'app'
const START_PAGE = '/'
const BUILT_FILES = '/assets/'
/** Written by the build: every file that belongs to it. */
const FILE_LIST = '/files.json'
/** With a network worse than this the driver gets the page that is here, in ms. */
const LONGEST_WAIT = 4000

async function load(path) {
  const response = await fetch(path, { cache: 'no-cache' })
  if (!response.ok) throw new Error(`${path} can't be loaded now`)
  return response
}

/** Keeps a start page once all files of its build are here, and forgets those of the builds before. */
async function keep(page) {
  const list = Object.values(await (await load(FILE_LIST)).json())
  const files = new Set(list.flatMap(({ file, css = [] }) => [file, ...css]).map(file => `/${file}`))
  const cache = await caches.open(CACHE)
  const kept = (await cache.keys()).map(({ url }) => new URL(url).pathname)
  await cache.addAll([...files].filter(file => !kept.includes(file)))
  await cache.put(START_PAGE, page)
  await Promise.all(kept.map(path => path !== START_PAGE && !files.has(path) && cache.delete(path)))
}

/** The newest page if the network gives it soon; only then may the files of the old one go. */
async function open(event) {
  const tooLate = new Promise(resolve => setTimeout(resolve, LONGEST_WAIT))
  const loading = load(START_PAGE)
  const page = await Promise.race([loading, tooLate]).catch(() => undefined)
  if (!page) return (await caches.match(START_PAGE)) ?? loading
  event.waitUntil(keep(page.clone()))
  return page
}

const find = async request => (await caches.match(request, { ignoreVary: true })) ?? fetch(request)

self.addEventListener('install', event => {
  self.skipWaiting()
  event.waitUntil(load(START_PAGE).then(keep))
})

self.addEventListener('activate', event => event.waitUntil(self.clients.claim()))

self.addEventListener('fetch', event => {
  const { origin, pathname } = new URL(event.request.url)
  if (event.request.method !== 'GET' || origin !== self.location.origin) return
  if (pathname === START_PAGE) event.respondWith(open(event))
  else if (pathname.startsWith(BUILT_FILES)) event.respondWith(find(event.request))
})
