import { afterEach, describe, expect, it, test, vi } from 'vitest'
import { maskDocument } from './document'
import { checkDueDate, formatDay, getDay, isNotBeforeToday, parseDate } from './dueDate'

afterEach(() => {
  vi.unstubAllEnvs()
})

const US = 'MM/dd/yyyy'

// Each time it's the evening of May 10 or the morning of May 11 in UTC, and the driver's own day counts.
describe.each([
  ['America/Montevideo', '2024-05-11T01:30:00Z'],
  ['Europe/Berlin', '2024-05-09T22:30:00Z'],
  ['Pacific/Auckland', '2024-05-09T12:30:00Z'],
])('a check in %s on May 10', (zone, now) => {
  it.each([
    ['05/09/2024', 'invalidDueDate'],
    ['05/10/2024', ''],
    ['05/11/2024', ''],
    ['06/09/2024', ''],
    ['06/10/2024', 'invalidDueDateDiff'],
    ['05/1', ''],
  ])('that is due on %s: %s', (text, error) => {
    vi.stubEnv('TZ', zone)
    expect(checkDueDate(text, US, Date.parse(now), 30)).toBe(error)
    expect(isNotBeforeToday(text, US, Date.parse(now))).toBe(error !== 'invalidDueDate' && text.length === 10)
  })

  it('keeps the day that was typed', () => {
    vi.stubEnv('TZ', zone)
    const day = parseDate('12/31/2024', US)
    expect([day, formatDay(day, US), formatDay(day, 'dd/MM/yyyy')]).toEqual([
      '2024-12-31',
      '12/31/2024',
      '31/12/2024',
    ])
  })
})

test.each([
  ['31/02/2024', 'dd/MM/yyyy', '2024-03-02'],
  ['31.12.2024', 'dd.MM.yyyy', '2024-12-31'],
  ['12.31.2024', 'dd.MM.yyyy', undefined],
  ['2024/12/31', 'yyyy/MM/dd', '2024-12-31'],
  ['31/12/2569', 'dd/MM/yyyy', '2026-12-31'],
  ['12/31', US, undefined],
  ['', US, undefined],
])('%s in the format %s is %s', (text, format, day) => {
  expect(parseDate(text, format)).toBe(day)
})

test('the day of a time is the one that the office wrote', () => {
  expect([getDay('2024-12-31T00:00:00.000Z'), getDay(undefined)]).toEqual(['2024-12-31', undefined])
})

test.each([
  ['4111222233334444', '^(\\d+)(\\d{4})$', '************4444'],
  ['123', '^(\\d+)(\\d{4})$', '123'],
  ['123456', '^\\d+$', '123456'],
  ['123456', '(', '123456'],
  ['123456', undefined, '123456'],
])('of %s the mask %s shows %s', (number, documentMask, shown) => {
  expect(maskDocument(number, { documentMask })).toBe(shown)
})
