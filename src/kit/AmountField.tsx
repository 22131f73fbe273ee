import { InputBase } from '@mantine/core'
import type { ReactNode } from 'react'
import { roundAmount } from '../util/decimal'
import { DigitInput } from './DigitInput'

interface AmountFieldProps {
  readonly id?: string
  readonly label: string
  /** Such as 12.34. Shown and reported in whole cents. An emptied field is 0. */
  readonly value: number
  /** An amount that isn't taken over leaves the field as it was. */
  readonly onChange: (value: number) => void
  readonly locale: string
  /** Its code, such as "EUR". */
  readonly currency?: string
  readonly description?: ReactNode
  readonly error?: ReactNode
  readonly disabled?: boolean
}

const getSymbol = (locale: string, currency: string): string =>
  new Intl.NumberFormat(locale, { style: 'currency', currency, currencyDisplay: 'narrowSymbol' })
    .formatToParts(0)
    .find(({ type }) => type === 'currency')?.value ?? currency

/** Money, typed as in a till: 1, 2 and 3 give 0.01, 0.12 and 1.23. */
export const AmountField = ({ value, locale, currency, ...field }: AmountFieldProps) => (
  <InputBase
    {...field}
    component={DigitInput}
    value={roundAmount(value)}
    locale={locale}
    decimals={2}
    startsAnew
    rightSection={currency && getSymbol(locale, currency)}
  />
)
