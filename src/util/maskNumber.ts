interface MaskedNumber {
  readonly value: number
  /** What the field shows. */
  readonly maskedValue: string
}

const decimalSeparator = (locale: string): string =>
  new Intl.NumberFormat(locale).formatToParts(1.1).find(({ type }) => type === 'decimal')?.value ?? '.'

/**
 * Reads a number while it's typed: digits shift in from the right, and the decimal places stay where they are.
 * With two of them 1, 2 and 3 give 0.01, 0.12 and 1.23.
 */
export function maskNumber(text = '', decimals = 0, locale = 'en'): MaskedNumber {
  const digits = text
    .replace(/\D/g, '')
    .replace(/^0+/, '')
    .padStart(decimals + 1, '0')
  const whole = digits.slice(0, digits.length - decimals)
  const fraction = digits.slice(digits.length - decimals)
  return {
    value: Number(`${whole}.${fraction}`),
    maskedValue: fraction ? `${whole}${decimalSeparator(locale)}${fraction}` : whole,
  }
}
