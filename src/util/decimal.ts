import Big from 'big.js'

// Amounts and quantities are kept as plain numbers. Computed here they stay exact: 0.1 and 0.2 are 0.3.
// Divide last: a third of 30.00 taken three times isn't 30.00.

/** What's absent counts as 0. */
type Amount = number | undefined

const PLAIN = {
  plus: (first: number, second: number) => first + second,
  minus: (first: number, second: number) => first - second,
  times: (first: number, second: number) => first * second,
}

const exactly =
  (operation: keyof typeof PLAIN) =>
  (first: Amount, second: Amount): number => {
    const a = first ?? 0
    const b = second ?? 0
    const plain = PLAIN[operation](a, b)
    // Most quantities are whole numbers, which are exact without help.
    const isExact = Number.isSafeInteger(a) && Number.isSafeInteger(b) && Number.isSafeInteger(plain)
    const result = isExact ? plain : new Big(a)[operation](b).toNumber()
    // Minus zero would be shown with its sign.
    return result + 0
  }

export const add = exactly('plus')
export const subtract = exactly('minus')
export const multiply = exactly('times')

/** 0 when there's nothing to divide by. */
export const divide = (amount: Amount, by: Amount): number =>
  by ? new Big(amount ?? 0).div(by).toNumber() + 0 : 0

export const sum = (amounts: Iterable<Amount>): number => {
  let total = new Big(0)
  for (const amount of amounts) if (amount) total = total.plus(amount)
  return total.toNumber()
}

/** To two decimals, halves away from zero. */
export const roundAmount = (amount: number): number =>
  new Big(amount).round(2, Big.roundHalfUp).toNumber() + 0

/** As much of it as has no more than these decimals. */
export const roundDown = (amount: number, decimals: number): number =>
  new Big(amount).round(decimals, Big.roundDown).toNumber() + 0

export const toFixed = (amount: number, decimals: number): string => new Big(amount).toFixed(decimals)
