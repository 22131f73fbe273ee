import { expect, test } from 'vitest'
import { type DateRangeOption, getDateRange, isCompleteRange } from './dateRanges'

test.each<[DateRangeOption, string, string, string]>([
  // A Friday.
  ['yesterday', '2027-01-01T00:10', '2026-12-31', '2026-12-31'],
  ['thisWeek', '2027-01-01T23:50', '2026-12-28', '2027-01-01'],
  ['lastWeek', '2027-01-01T12:00', '2026-12-21', '2026-12-27'],
  ['thisMonth', '2027-01-01T12:00', '2027-01-01', '2027-01-01'],
  ['lastMonth', '2027-01-01T12:00', '2026-12-01', '2026-12-31'],
  // A Sunday ends its week.
  ['thisWeek', '2026-03-29T12:00', '2026-03-23', '2026-03-29'],
  ['lastMonth', '2028-03-31T12:00', '2028-02-01', '2028-02-29'],
])('%s at %s is %s to %s', (option, now, from, to) => {
  expect(getDateRange(option, new Date(now))).toEqual([from, to])
})

test.each([
  ['2026-12-01', '2026-12-01', true],
  ['2026-12-02', '2026-12-01', false],
  ['2026-12-01', '', false],
  ['', '2026-12-01', false],
  ['0202-12-01', '2026-12-01', false],
])('%j to %j is complete: %s', (from, to, isComplete) => {
  expect(isCompleteRange([from, to])).toBe(isComplete)
})
