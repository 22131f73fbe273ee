import Big from 'big.js'

// Amounts and quantities are kept as plain numbers. Computed here they stay exact: 0.1 and 0.2 are 0.3.
// Divide last: a third of 30.00 taken three times isn't 30.00.

/** What's absent counts as 0. */
type Amount = number | undefined

/** Most quantities are whole numbers, which are exact without help. */
const isWhole = (a: number, b: number, result: number): boolean =>
  Number.isSafeInteger(a) && Number.isSafeInteger(b) && Number.isSafeInteger(result)

// Minus zero would be shown with its sign: hence "+ 0". Each spells out its sum, since a route has ten thousand lines.
export function add(first: Amount, second: Amount): number {
  const [a, b] = [first ?? 0, second ?? 0]
  return (isWhole(a, b, a + b) ? a + b : new Big(a).plus(b).toNumber()) + 0
}
export function subtract(first: Amount, second: Amount): number {
  const [a, b] = [first ?? 0, second ?? 0]
  return (isWhole(a, b, a - b) ? a - b : new Big(a).minus(b).toNumber()) + 0
}
export function multiply(first: Amount, second: Amount): number {
  const [a, b] = [first ?? 0, second ?? 0]
  return (isWhole(a, b, a * b) ? a * b : new Big(a).times(b).toNumber()) + 0
}

/** 0 when there's nothing to divide by. */
export const divide = (amount: Amount, by: Amount): number =>
  by ? new Big(amount ?? 0).div(by).toNumber() + 0 : 0

/** Most amounts are whole numbers of ten-thousandths, and these are exact without help. */
const PARTS = 10_000
const toParts = (amount: Amount = 0): number => {
  const parts = Math.round(amount * PARTS)
  return parts / PARTS === amount ? parts : Number.NaN
}

export function sum(amounts: readonly Amount[]): number {
  let parts = 0
  for (const amount of amounts) parts += toParts(amount)
  if (Number.isSafeInteger(parts)) return parts / PARTS
  return amounts.reduce((total, amount) => total.plus(amount || 0), new Big(0)).toNumber()
}

/** To two decimals, halves away from zero: also a half that a division has left as a tiny bit less. */
export const roundAmount = (amount: number): number =>
  new Big(amount).prec(15, Big.roundHalfUp).round(2, Big.roundHalfUp).toNumber() + 0

/** As much of it as has no more than these decimals. */
export const roundDown = (amount: number, decimals: number): number =>
  new Big(amount).round(decimals, Big.roundDown).toNumber() + 0

export const toFixed = (amount: number, decimals: number): string => new Big(amount).toFixed(decimals)
