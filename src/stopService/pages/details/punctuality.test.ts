import { expect, test } from 'vitest'
import { getPunctuality } from './punctuality'

test.each([
  ['2026-05-04T10:07:00.000Z', 'driver.arrivalLater', '7'],
  ['2026-05-04T09:53:00.000Z', 'driver.arrivalEarlier', '7'],
  ['2026-05-04T10:00:59.000Z', 'driver.arrivalOnTime', '0'],
  ['2026-05-05T12:05:00.000Z', 'driver.arrivalLaterHours', '26:05'],
  // The server may write the same moment in another zone.
  ['2026-05-04T07:00:00-03:00', 'driver.arrivalOnTime', '0'],
])('planned for 10:00 in UTC, arrived %s', (actual, text, timeLabel) => {
  expect(getPunctuality('arrival', '2026-05-04T10:00:00.000Z', actual)).toEqual({ text, timeLabel })
})
