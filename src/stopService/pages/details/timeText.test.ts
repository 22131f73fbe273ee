import { createIntl } from 'react-intl'
import { expect, test } from 'vitest'
import { getTimeText } from './timeText'

test.each([
  [new Date(2026, 4, 5, 15, 25), '03:25\u00a0PM'],
  [new Date(2026, 4, 4, 15, 25), '05/04 03:25\u00a0PM'],
])('at noon on 5 May a visit that began at %s', (arrival, text) => {
  expect(getTimeText(createIntl({ locale: 'en' }), arrival.toISOString(), +new Date(2026, 4, 5, 12))).toBe(
    text,
  )
})
