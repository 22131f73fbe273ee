import { expect, test } from 'vitest'
import { replaceTable } from './merge'

test('a field that was emptied hides no new one', () => {
  const stored = { 1: { id: 1, byPlan: undefined } }
  const answered = { 1: { id: 1, returned: true } }
  expect(replaceTable<object>(stored, answered)).toEqual(answered)
})
