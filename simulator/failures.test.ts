import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { FAILURES } from './failures'
import { type Simulator, startSimulator } from './index'
import { type Client, createClient } from './testClient'

let simulator: Simulator
let client: Client
beforeAll(async () => {
  simulator = await startSimulator()
})
afterAll(() => simulator.close())
beforeEach(async () => {
  simulator.control.reset()
  client = createClient(simulator)
  await client.logIn()
})

const arrive = () => {
  const [route] = simulator.data.routes
  const body = { actualArrival: '2024-05-31T08:30:00.000Z' }
  return client.send(`POST /Route/${route?.id}/Stop/${route?.stops[0]?.key}/Arrive`, body)
}
const arrival = () => simulator.data.routes[0]?.stops[0]?.actualArrival

test.each(Object.entries(FAILURES))('answers as told: %s', async (_, failure) => {
  simulator.control.refuse('arriveStop', failure)
  const { status, data } = await arrive()
  expect(status).toBe(failure.status)
  if ('body' in failure) expect(data).toEqual(failure.body)
  expect(arrival()).toBeUndefined()
  expect((await arrive()).status).toBe(200)
})

test('refuses only the call it was told to, as often as it was told', async () => {
  simulator.control.refuse('departStop', FAILURES.conflict)
  expect((await arrive()).status).toBe(200)
  simulator.control.refuse('any', FAILURES['server unreachable'], 2)
  const statuses = [
    await client.send('GET /Bank'),
    await client.send('GET /SizeAlias'),
    await client.send('GET /Bank'),
  ]
  expect(statuses.map(({ status }) => status)).toEqual([502, 502, 200])
})

test('refuses what is about one stop, named in the path or in the body', async () => {
  const [route] = simulator.data.routes
  const [first, second] = route!.stops
  const send = (event: string, body: object) =>
    client.send(`POST /Route/${route?.id}/Stop/${event}`, body).then(({ status }) => status)
  const arrive = (key = '') => send(`${encodeURIComponent(key)}/Arrive`, { actualArrival: 'now' })
  const group = { stopBulkArriveList: [{ key: first?.key }, { key: second?.key }] }
  simulator.control.refuse({ call: 'any', stop: second!.key }, FAILURES.conflict, 2)
  expect([await arrive(first?.key), await arrive(second?.key)]).toEqual([200, 409])
  expect([await send('BulkArrive/Prepare/1', group), await arrive(second?.key)]).toEqual([409, 200])
})

test('does what it is asked for although the answer is lost, and knows it when it comes again', async () => {
  simulator.control.loseAnswer('arriveStop')
  await expect(arrive()).rejects.toThrow()
  expect(arrival()).toBeDefined()
  expect((await arrive()).status).toBe(409)
  expect(simulator.received).toMatchObject([
    { call: 'arriveStop', status: 200, isAnswerLost: true },
    { call: 'arriveStop', status: 409 },
  ])
})

test('answers late', async () => {
  simulator.control.delay('fetchBankList', 60, 1)
  const start = performance.now()
  await client.send('GET /Bank')
  expect(performance.now() - start).toBeGreaterThan(55)
})

test('while it is stopped, only the files and the control page are there', async () => {
  simulator.control.stop()
  await expect(client.send('GET /I18NLocale')).rejects.toThrow()
  expect((await fetch(`${simulator.origin}/simulator`)).status).toBe(200)
  simulator.control.start()
  expect((await client.send('GET /I18NLocale')).status).toBe(200)
})

test.each([
  ['an unknown call', 'GET /Nonsense', undefined, 404],
  ['a request that lacks something', 'POST /HOS/StartDuty', { driver: { id: 1 } }, 400],
  ['a stop that nobody knows', 'POST /Route/1/Stop/x/Arrive', { actualArrival: 'now' }, 412],
])('refuses %s', async (_, request, body, status) => {
  expect((await client.send(request, body)).status).toBe(status)
})

test('the control page has the same powers', async () => {
  const use = (power: string, ...args: unknown[]) =>
    fetch(`${simulator.origin}/simulator/control/${power}`, { method: 'POST', body: JSON.stringify(args) })
  await use('refuse', 'fetchBankList', FAILURES.conflict)
  expect((await client.send('GET /Bank')).status).toBe(409)
  expect((await use('constructor')).status).toBe(404)
  expect((await use('removeStop', 0)).status).toBe(400)
  const state = await (await fetch(`${simulator.origin}/simulator/state`)).json()
  expect(state.requests.at(-1)).toMatchObject({ call: 'fetchBankList', status: 409 })
})
