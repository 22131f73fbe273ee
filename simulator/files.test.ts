import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Simulator, startSimulator } from './index'

let simulator: Simulator
let files: string
beforeAll(async () => {
  files = await mkdtemp(join(tmpdir(), 'app-'))
  await mkdir(join(files, 'assets'))
  await writeFile(join(files, 'index.html'), '<title>App</title>')
  await writeFile(join(files, 'serviceWorker.js'), '')
  await writeFile(join(files, 'assets/index-1a2b.js'), '')
  simulator = await startSimulator({ files })
})
afterAll(async () => {
  await simulator.close()
  await rm(files, { recursive: true })
})

test.each([
  ['/', 200, 'text/html', 'no-cache'],
  ['/serviceWorker.js', 200, 'text/javascript', 'no-cache'],
  ['/assets/index-1a2b.js', 200, 'text/javascript', 'immutable'],
  ['/route/at/a/glance', 404, 'application/json', ''],
  ['/assets/..%2f..%2f..%2fetc%2fpasswd', 404, 'application/json', ''],
  ['/server/index.html', 404, 'application/json', ''],
])('serves %s', async (path, status, type, caching) => {
  const response = await fetch(simulator.origin + path)
  expect(response.status).toBe(status)
  expect(response.headers.get('Content-Type')).toContain(type)
  expect(response.headers.get('Cache-Control') ?? '').toContain(caching)
})

test('reports and dumps are kept for the control page', async () => {
  const report = JSON.stringify({ message: 'Oops' })
  await fetch(`${simulator.origin}/reports`, { method: 'POST', body: report })
  await fetch(`${simulator.origin}/dumps/ErrorDump_1.json`, { method: 'PUT', body: '{}' })
  const state = await (await fetch(`${simulator.origin}/simulator/state`)).json()
  expect(state.reports).toMatchObject([{ text: report }, { name: 'ErrorDump_1.json', text: '{}' }])
})

test('a phone hears of its pushes', async () => {
  const { data, control } = simulator
  data.lastSequences['a/b'] = 0
  const pushes = await fetch(`${simulator.origin}/simulator/pushes/a%2Fb`)
  const [sent] = control.notify('ROUTE', 'UPDATE', 7)
  const { value } = await pushes.body!.pipeThrough(new TextDecoderStream()).getReader().read()
  expect(JSON.parse(value!.replace('data: ', ''))).toEqual(sent)
})
