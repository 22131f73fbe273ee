import { expect, it } from 'vitest'
import type { PasswordHint } from '../server/operations/session'
import { checkPassword, mayChangePassword, numberIn } from './passwordRules'

const hint = (rule: string): PasswordHint => ({ rule, resource: '', status: 'NOT_OK' })
const hints = [hint('^.{8,}$'), hint('[0-9]'), hint('(')]

it.each([
  ['', '', ['NOT_OK', 'NOT_OK', 'NOT_OK'], false],
  ['longenough', 'longenough', ['OK', 'NOT_OK', 'NOT_OK'], false],
  ['l0ngenough', 'l0ngenough', ['OK', 'OK', 'NOT_OK'], true],
  ['l0ngenough', 'l0ngenoug', ['OK', 'OK', 'NOT_OK'], false],
])('"%s", confirmed as "%s", gives %j', (password, confirmation, states, isAllowed) => {
  expect(checkPassword(hints, password).map(({ status }) => status)).toEqual(states)
  expect(mayChangePassword(hints, password, confirmation)).toBe(isAllowed)
})

it('finds the number that a rule asks for', () => {
  expect([hint('^.{8}$'), hint('[a-z]')].map(numberIn)).toEqual(['8', ''])
})
