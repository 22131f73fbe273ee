import type { SizeAliasRecord, Sizes, Table } from '../../server/records'
import { SLOTS } from './sizes'
import { getUnitSlot } from './units'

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

type Item = Sizes & { readonly id: number }

/** The field in which the item's quantity is planned; it has no key when nothing is. */
export function getPlannedSizeKey<Value>(item: Item, valuesById: Table<Value>) {
  const fields = (['plannedSize', 'plannedPickupSize'] as const).flatMap(kind =>
    SLOTS.map(slot => `${kind}${slot}` as const),
  )
  return { value: valuesById[item.id], key: fields.find(field => (item[field] ?? 0) > 0) }
}

const getTyped = (item: Item, quantitiesById: Table<TypedQuantities>) =>
  QUANTITIES.flatMap(name => {
    const { quantity = 0, sizeAlias } = quantitiesById[item.id]?.[name] ?? {}
    const slot = getUnitSlot(sizeAlias)
    return quantity > 0 && slot && sizeAlias ? [{ quantity, sizeAlias, slot }] : []
  })

/** The planned sizes of a new line item … */
export const getPlannedSizeEntries = (
  item: Item,
  quantitiesById: Table<TypedQuantities>,
  { pickup = false } = {},
) =>
  getTyped(item, quantitiesById).map(({ quantity, slot }) => ({
    value: quantity,
    key: `${pickup ? 'plannedPickupSize' : 'plannedSize'}${slot}` as const,
  }))

/** … and their units. */
export const getSizeAliasEntries = (item: Item, quantitiesById: Table<TypedQuantities>) =>
  getTyped(item, quantitiesById).map(({ sizeAlias, slot }) => ({
    value: sizeAlias,
    key: `size${slot}AliasConfig` as const,
  }))
