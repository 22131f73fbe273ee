import { afterEach, expect, test, vi } from 'vitest'
import { getDaysUntil, getWeekday, isOlderThanOneMinute } from './dates'

afterEach(() => {
  vi.unstubAllEnvs()
})

// Late in the evening in São Paulo, the next day in UTC.
const NOW = Date.parse('2024-05-11T01:30:00Z')

test.each([
  ['2024-05-10', 0],
  ['2024-05-11', 1],
  ['2024-05-07', -3],
  ['2024-04-05', -35],
  ['2024-05-10T00:00:00.000Z', 0],
  ['2024-05-10T00:00:00.000+00:00', 0],
  ['2024-05-10T23:00:00.000Z', 0],
  ['2024-05-11T02:59:00.000Z', 0],
  ['2024-05-11T03:00:00.000Z', 1],
])('%s is %i days away on the calendar of the phone', (date, days) => {
  vi.stubEnv('TZ', 'America/Sao_Paulo')
  expect(getDaysUntil(date, NOW)).toBe(days)
  expect(getWeekday(NOW)).toBe('friday')
})

test.each([
  [undefined, true],
  ['', true],
  ['2024-05-11T01:28:59.999Z', true],
  ['2024-05-11T01:29:00.000Z', false],
  ['2024-05-11T03:30:00.000Z', true],
])('%s is older than a minute: %s', (date, expected) => {
  expect(isOlderThanOneMinute(date, NOW)).toBe(expected)
})
