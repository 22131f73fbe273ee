import { expect, test } from 'vitest'
import { add, divide, multiply, roundAmount, subtract, sum } from './decimal'

test.each([
  ['0.1 + 0.2', add(0.1, 0.2), 0.3],
  ['nothing + 4', add(undefined, 4), 4],
  ['10.3 - 10.2', subtract(10.3, 10.2), 0.1],
  ['1.1 * 3', multiply(1.1, 3), 3.3],
  ['0 * -5', multiply(0, -5), 0],
  ['1 of 3 pieces of 30.00', divide(multiply(1, 30), 3), 10],
  ['5 / 0', divide(5, 0), 0],
  ['a sum', sum([10.1, undefined, 0.2]), 10.3],
  ['a sum of small parts', sum([0.1, 0.00002, -0.00001]), 0.10001],
  ['1.005 to the cent', roundAmount(1.005), 1.01],
  ['half of 1.67, by way of thirds', roundAmount(multiply(divide(1.67, 3), 1.5)), 0.84],
  ['-0.001 to the cent', roundAmount(-0.001), 0],
])('%s', (_, result, expected) => {
  expect(result).toBe(expected)
})
