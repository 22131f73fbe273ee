const VALUES = ['firstValue', 'secondValue', 'thirdValue'] as const

/** What the driver typed for a product, in one or several of its units. */
type TypedValues = { readonly [Name in (typeof VALUES)[number]]?: { readonly value?: number } }

export const anyPositive = (...values: readonly (number | undefined)[]): boolean =>
  values.some(value => Number(value) > 0)

export const hasAnyValue = (typed: TypedValues): boolean =>
  anyPositive(...VALUES.map(name => typed[name]?.value))
