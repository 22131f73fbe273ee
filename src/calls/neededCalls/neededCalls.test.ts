/*
 * Gives scripted answers to one needed call and counts how often it's asked. Each round resumes
 * the app and reports the server as on; once the call is settled, further rounds must not ask
 * again.
 */
import { expect, it } from 'vitest'
import { until } from '../../../test/driverApp'
import { createTestApp, refused, unreachable } from '../../login/testApp'
import { FETCH_BANK_LIST } from '../../route/actions'
import type { Answer } from '../../server/http'
import { LOGIN } from '../../session/security/actions'
import { hasValidSession } from '../../session/security/selectors'
import { requestApiCall, serverOn } from '../connectivity/actions'
import { resumeApp } from '../phone/actions'

const banks: Answer = { data: { 1: { id: 1, description: 'North Bank' } } }

it.each<[string, Answer[], number]>([
  ['is asked for until it has come', [refused(500), refused(503), banks], 3],
  ['also once the server is back', [unreachable, banks], 2],
  ['is not asked for again where the server has no such thing', [refused(404), banks], 1],
  ['may be nothing', [{ data: {} } as Answer, banks], 1],
])('what is needed %s', async (_, answers, expected) => {
  const app = await createTestApp()
  // The login has to come first: its success empties `neededCalls`, and would forget a call
  // requested before it.
  app.send(requestApiCall('login', { username: 'dana', password: 'secret' }, LOGIN))
  await until(() => app.read(hasValidSession))
  app.answers.fetchBankList = answers
  const asked = () => app.calls.filter(({ name }) => name === 'fetchBankList').length

  app.send(requestApiCall('fetchBankList', { isNeeded: true }, FETCH_BANK_LIST))
  // Four rounds are more than the longest case needs for its three requests, so one too many would
  // show in the count.
  for (let chance = 1; chance <= 4; chance++) {
    // While it's under way nobody asks twice.
    app.send(resumeApp(), resumeApp())
    // An empty state passes as well, so a settled call doesn't hold up the rounds.
    await until(() => Object.values(app.read(state => state.neededCalls)).every(call => !call.isUnderWay))
    app.send(serverOn())
  }
  await until(() => asked() >= expected)
  expect(asked()).toBe(expected)
  expect(app.read(state => state.neededCalls)).toEqual({})
  app.kill()
})
