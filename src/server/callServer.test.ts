import { afterEach, beforeEach, expect, expectTypeOf, test, vi } from 'vitest'
import { type Prospect, prospectOf } from './apiError'
import type { ApiCallName, ArgsOf, DataOf } from './callServer'
import { RETRY_INTERVAL_MS } from './http'
import type { Operations } from './operations'
import type { Id, Named, Table } from './records'
import { type Reply, read, testServer } from './testServer'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

const byDriver = { login: 'ann' }

test.each<[string, Parameters<ReturnType<typeof testServer>['call']>, Reply, number, number]>([
  ['a read', ['fetchBankList', {}], [502], 3, 2 * RETRY_INTERVAL_MS],
  ['a read without a network', ['fetchBankList', {}], 'offline', 3, 2 * RETRY_INTERVAL_MS],
  ['a read that is refused', ['fetchBankList', {}], [500], 1, 0],
  ['a query', ['fetchRouteViewsByDriver', byDriver], [502], 3, 2 * RETRY_INTERVAL_MS],
  ['a list by filter', ['fetchStopTypes', {}], [502], 1, 0],
  ['a write', ['startRoute', { routeId: 1, actualStart: '' }], [502], 1, 0],
  ['a removal', ['deleteOrder', { orderId: 1 }], [502], 1, 0],
  ['a change', ['updateDriverSequence', { driverId: 1, udf: { id: 1 } }], [502], 3, 2 * RETRY_INTERVAL_MS],
  [
    'a change from the queue',
    ['deliverOrderInvoice', { orderInvoiceId: 1, delivered: true }],
    [502],
    6,
    300_000,
  ],
  [
    'the same without a network',
    ['deliverOrderInvoice', { orderInvoiceId: 1, delivered: true }],
    'offline',
    1,
    0,
  ],
])('%s that fails', async (_, [name, args], reply, times, lastsMs) => {
  const { requests, call } = testServer(reply)
  const started = Date.now()
  const answer = call(name, args, { timeoutMS: 1_000_000 })
  await vi.runAllTimersAsync()
  expect(await answer).toMatchObject({
    error: reply === 'offline' ? { connectivityError: true } : { status: reply[0] },
  })
  expect(requests).toHaveLength(times)
  expect(vi.getTimerCount()).toBe(0)
  expect(Date.now() - started).toBe(lastsMs)
})

test('a read that succeeds the second time', async () => {
  const { call } = testServer([502], [200, [{ id: 3, key: 'B3' }]])
  const answer = call('fetchBankList', {})
  await vi.runAllTimersAsync()
  expect(await answer).toEqual({ data: { 3: { id: 3, key: 'B3' } } })
})

test.each<[string, Reply[], number]>([
  ['silence', ['silence'], 1],
  ['the pause before a repetition', [[502]], 1],
])('a call ends after its time, in %s', async (_, replies, times) => {
  const { requests, call } = testServer(...replies)
  const answer = call('fetchBankList', {}, { timeoutMS: RETRY_INTERVAL_MS - 1 })
  await vi.advanceTimersByTimeAsync(RETRY_INTERVAL_MS - 1)
  expect(await answer).toMatchObject({ error: { connectivityError: true } })
  await vi.runAllTimersAsync()
  expect(requests).toHaveLength(times)
})

test.each<[string, Reply, unknown]>([
  ['nothing', [200], { data: undefined }],
  ['plain text', [200, 'OK'], { data: 'OK' }],
  ["a hotspot's login page", [200, '\n<!doctype html>'], { error: { connectivityError: true } }],
  ['a reset', [205], { error: { status: 205 } }],
])('a write is answered with %s', async (_, reply, expected) => {
  const { call } = testServer(reply)
  expect(await call('startRoute', { routeId: 1, actualStart: '' })).toMatchObject(expected as object)
})

test("a logout counts, though the answer is the server's login page", async () => {
  const { call } = testServer([200, '<!doctype html>'])
  expect(await call('logout', {})).toHaveProperty('data')
})

test('a call that can never be sent fails for good', async () => {
  const { requests, call } = testServer()
  const answer = await call('arriveStop', { routeId: 1, stopKeys: ['..'], actualArrival: '' })
  expect('error' in answer && prospectOf(answer.error)).toBe('refused')
  expect(requests).toHaveLength(0)
})

test.each<[string, Reply, Reply, Prospect]>([
  ['nothing', [412], 'offline', 'again'],
  ['a failure', [409], [500], 'unclear'],
  ['a conflict', [412], [409], 'changed'],
  ['a no', [200], [412], 'refused'],
])('an event at two stops, when one of them is answered with %s', async (_, one, other, prospect) => {
  for (const replies of [
    [one, other],
    [other, one],
  ]) {
    const { call } = testServer(...replies)
    const answer = await call('arriveStop', { routeId: 1, stopKeys: ['A', 'B'], actualArrival: '' })
    expect('error' in answer && prospectOf(answer.error)).toBe(prospect)
  }
})

test('headers, cookie and address', async () => {
  const { requests, call } = testServer()
  await call('fetchMapConfiguration', {}, { address: 'https://eu.velmora.example/server/' })
  await call('changePassword', {
    username: 'ann',
    currentPassword: 'a',
    newPassword: 'b',
    confirmNewPassword: 'b',
  })
  const [usual, plain] = requests
  expect(read(usual).line).toBe('GET /MapConfiguration/TMS?consumer=MERCHANDISER')
  expect(usual?.credentials).toBe('include')
  expect(Object.fromEntries(usual?.headers ?? [])).toEqual({
    accept: 'application/json',
    'content-type': 'application/json; charset=UTF-8',
    'velmora-module': 'VelmoraMerchandiser',
  })
  expect(Object.keys(Object.fromEntries(plain?.headers ?? []))).toEqual(['accept', 'content-type'])
})

test('the compiler knows every call, its arguments and its answer', () => {
  expectTypeOf<keyof Operations>().toEqualTypeOf<ApiCallName>()
  expectTypeOf<ArgsOf<'deleteOrder'>>().toEqualTypeOf<{ readonly orderId: Id }>()
  expectTypeOf<DataOf<'fetchBankList'>>().toEqualTypeOf<Table<Named>>()
})
