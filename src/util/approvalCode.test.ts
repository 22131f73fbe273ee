import { expect, test } from 'vitest'
import { createApprovalCodeGenerator } from './approvalCode'

// The codes that RFC 4226 gives for this secret, here one for each half hour since 1970.
const generator = createApprovalCodeGenerator('12345678901234567890')
const FOURTH_HALF_HOUR = 3.5 * 1_800_000

test.each([
  ['969429', 0],
  ['359152', -1],
  ['338314', 1],
  ['287082', undefined],
  ['', undefined],
])('the code %s is %s steps away', (token, steps) => {
  expect(generator.validate(token, 1, FOURTH_HALF_HOUR)).toBe(steps)
})
