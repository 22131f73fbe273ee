import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Simulator, startSimulator } from './index'
import { PASSWORD } from './seed/people'
import { createClient } from './testClient'

let simulator: Simulator
beforeAll(async () => {
  simulator = await startSimulator()
})
afterAll(() => simulator.close())

test('only who is logged in gets an answer', async () => {
  const { send, logIn } = createClient(simulator)
  expect((await send('GET /SizeAlias')).status).toBe(403)
  expect((await send('GET /I18NLocale')).status).toBe(200)

  expect((await logIn('lucia')).data).toEqual({ targetUrl: simulator.url })
  expect((await send('GET /SizeAlias')).status).toBe(200)

  simulator.control.expireSessions()
  expect((await send('GET /SizeAlias')).status).toBe(403)

  await logIn()
  await send('GET /logout')
  expect((await send('GET /SizeAlias')).status).toBe(403)
})

test.each([
  ['a wrong password', 'lucia', 'wrong', 'BadCredentialsException'],
  ['an unknown user', 'nobody', PASSWORD, 'BadCredentialsException'],
  ['an expired password', 'mateo', PASSWORD, 'CredentialsExpiredException'],
])('refuses %s', async (_, login, password, error) => {
  expect(await createClient(simulator).logIn(login, password)).toMatchObject({ status: 403, data: { error } })
})

test('an expired password is changed for one that keeps the rules', async () => {
  const { send, logIn } = createClient(simulator)
  const change = (password: string) =>
    send('POST /User/ChangePassword', {
      login: 'mateo',
      oldPassword: PASSWORD,
      password,
      passwordConfirmation: password,
    })
  expect(await change('short')).toMatchObject({ status: 412, data: { errorMessage: { message: /./ } } })
  expect((await change('Camion-99')).status).toBe(200)
  expect((await logIn('mateo', 'Camion-99')).status).toBe(200)
})

test('no password gets into the log', () => {
  expect(JSON.stringify(simulator.requests)).not.toContain(PASSWORD)
})

test('an app from another address may use its session', async () => {
  const origin = 'http://localhost:5173'
  const preflight = await fetch(`${simulator.url}/Sku/restrictions`, {
    method: 'OPTIONS',
    headers: { Origin: origin, 'Access-Control-Request-Method': 'POST' },
  })
  expect(Object.fromEntries(preflight.headers)).toMatchObject({
    'access-control-allow-origin': origin,
    'access-control-allow-credentials': 'true',
    'access-control-allow-headers': 'Content-Type,Velmora-Module,Velmora-LAI',
  })
  const refusal = await fetch(`${simulator.url}/SizeAlias`, { headers: { Origin: origin } })
  expect(refusal.headers.get('access-control-allow-origin')).toBe(origin)
})

test('a page of another site, as in the phone shell, may keep the session', async () => {
  const logInFrom = async (site: string) => {
    const body = new URLSearchParams({ j_username: 'lucia', j_password: PASSWORD })
    const headers = { 'Sec-Fetch-Site': site }
    const response = await fetch(`${simulator.url}/login`, { method: 'POST', body, headers })
    return response.headers.get('Set-Cookie')
  }
  expect(await logInFrom('cross-site')).toMatch(/; Secure; SameSite=None$/)
  // Without https, as on a computer in the next room, a browser would drop that.
  expect(await logInFrom('same-origin')).toMatch(/; SameSite=Lax$/)
})
