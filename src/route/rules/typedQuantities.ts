import type { SizeAliasRecord } from '../../server/records'

const QUANTITIES = ['firstQuantity', 'secondQuantity', 'thirdQuantity'] as const
const VALUES = ['firstValue', 'secondValue', 'thirdValue'] as const

/** What the driver typed for a product, in one or several of its units. */
export type TypedQuantities = {
  readonly [Name in (typeof QUANTITIES)[number]]?: {
    readonly quantity?: number
    readonly sizeAlias?: SizeAliasRecord
  }
}
type TypedValues = { readonly [Name in (typeof VALUES)[number]]?: { readonly value?: number } }

export const anyPositive = (...values: readonly (number | undefined)[]): boolean =>
  values.some(value => Number(value) > 0)

export const hasAnyQuantity = (typed: TypedQuantities): boolean =>
  anyPositive(...QUANTITIES.map(name => typed[name]?.quantity))

export const hasAnyValue = (typed: TypedValues): boolean =>
  anyPositive(...VALUES.map(name => typed[name]?.value))
