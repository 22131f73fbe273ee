import Big from 'big.js'

// Numbers are typed as in a till: the digits enter at the right, and the decimal places stay where they are.

export const formatTyped = (value: number, decimals: number, locale: string): string =>
  new Intl.NumberFormat(locale, {
    numberingSystem: 'latn',
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
  }).format(value)

const countDigits = (text: string): number => text.replace(/\D/g, '').length

interface Typed {
  readonly value: number
  /** How many digits stand behind the caret. They do so still when separators have come or gone. */
  readonly digitsBehind: number
}

/** Nothing for more digits than a number can hold. */
export function readTyped(text: string, caret: number, decimals: number): Typed | undefined {
  const digits = Number(text.replace(/\D/g, ''))
  if (!Number.isSafeInteger(digits)) return
  return {
    value: new Big(digits).div(10 ** decimals).toNumber(),
    digitsBehind: countDigits(text.slice(caret)),
  }
}

/** Where the caret belongs: as far left as can be, or right, where a separator leaves the choice. */
export function findCaret(text: string, digitsBehind: number, isRight = false): number {
  let caret = text.length
  while (caret > 0 && countDigits(text.slice(caret)) < digitsBehind) caret--
  if (!isRight) while (caret > 0 && /\D/.test(text.charAt(caret - 1))) caret--
  return caret
}

/**
 * Reads a whole number as people write it anywhere: "1.234,50", "1,234.5", "1 234,50 €" or "1'234". A single sign
 * before three digits is read as the locale has it. Nothing when it's no number, or has more decimals than fit.
 */
export function readPasted(text: string, decimals: number, locale: string): number | undefined {
  const number = text.replace(/[\s'’]/g, '').match(/^[^\d.,+−-]*(\d[\d.,]*)[^\d.,]*$/)?.[1]
  if (!number) return
  const last = Math.max(number.lastIndexOf('.'), number.lastIndexOf(','))
  const sign = number.charAt(last)
  const isDecimal =
    last >= 0 &&
    number.indexOf(sign) === last &&
    (number.length - last !== 4 ||
      /[.,]/.test(number.slice(0, last)) ||
      formatTyped(1.1, 1, locale).includes(sign))
  const groups = isDecimal ? number.slice(0, last) : number
  const fraction = isDecimal ? number.slice(last + 1).replace(/0+$/, '') : ''
  if (!/^\d+([.,]\d{2,3})*$/.test(groups) || /[.,]\d\d$/.test(groups)) return
  const whole = groups.replace(/\D/g, '')
  if (fraction.length > decimals || whole.length + decimals > 15) return
  return Number(`${whole}.${fraction}`)
}
