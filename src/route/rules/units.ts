import type { SizeAliasConfigs, SizeAliasRecord, SizeSlot, Sizes, SkuRecord } from '../../server/records'
import { sortByKey } from '../../util/collections'
import { divide, multiply, subtract } from '../../util/decimal'
import { getSlotUnit, hasPickupSizes, SLOTS, type SlotUnits } from './sizes'

/** A product comes in up to three units. Each has the slot in which quantities of it are counted. */
export type SkuUnits = Pick<SkuRecord, 'baseUnit' | 'secondaryUnit' | 'tertiaryUnit' | 'secondaryQty'>

/** Empty records stand for none. */
export const hasUnit = (unit: SizeAliasRecord | undefined): unit is SizeAliasRecord =>
  Boolean(unit && Object.keys(unit).length > 0)

const getUnits = (sku: SkuUnits | undefined): readonly SizeAliasRecord[] =>
  [sku?.baseUnit, sku?.secondaryUnit, sku?.tertiaryUnit].filter(hasUnit)

export const hasAnyUnit = (sku: SkuUnits | undefined): boolean => getUnits(sku).length > 0
export const hasSingleUnit = (sku: SkuUnits | undefined): boolean => getUnits(sku).length === 1

/** Some servers send the slot as text. */
export const getUnitSlot = (unit: Pick<SizeAliasRecord, 'preferredSize'> | undefined): SizeSlot | undefined =>
  SLOTS.find(slot => slot === Number(unit?.preferredSize))

/** Where the stock counts the product, also where it has no such unit. */
export const getUnitSlots = ({ baseUnit, secondaryUnit, tertiaryUnit }: SkuUnits) => ({
  base: getUnitSlot(baseUnit) ?? 1,
  packages: getUnitSlot(secondaryUnit) ?? 2,
  pallets: getUnitSlot(tertiaryUnit) ?? 3,
})

/** The units in the slots in which they're counted. Of those that share a slot the first counts. */
export function toSlotUnits(sku: SkuUnits | undefined): SizeAliasConfigs {
  const units: { [field: string]: SizeAliasRecord } = {}
  for (const unit of getUnits(sku)) {
    const slot = getUnitSlot(unit)
    if (slot) units[`size${slot}AliasConfig`] ??= unit
  }
  return units
}

/** How many base units one secondary unit holds. */
export const getSecondaryQty = (sku: { readonly secondaryQty?: number } | undefined): number =>
  sku?.secondaryQty || 1

/** The same of a package that it's counted in: what has no second unit comes piece by piece. */
export const getPiecesPerPackage = (sku: SkuUnits | undefined): number =>
  hasUnit(sku?.secondaryUnit) ? getSecondaryQty(sku) : 1

/** The pieces as whole packages and the rest. What comes in no packages stays as it is, such as 0.75 kg of cheese. */
export function splitIntoPackages(pieces: number, sku: SkuUnits | undefined) {
  if (!hasUnit(sku?.secondaryUnit)) return { packages: pieces, loose: 0 }
  const packageSize = getPiecesPerPackage(sku)
  const packages = Math.trunc(divide(pieces, packageSize))
  return { packages, loose: subtract(pieces, multiply(packages, packageSize)) }
}

type GlobalSizeAliases = { readonly [Slot in SizeSlot]?: SizeAliasRecord }

/**
 * The units of a record of the tables. Where none is known, those of the company count. With the suffix "Config" the
 * fields are those of routes, stops, orders and line items, without one those of what lies on the truck.
 */
export function resolveEntitySizeAliases<Suffix extends 'Config' | '' = ''>(
  entity: SlotUnits<number>,
  sizeAliases: Readonly<Record<string, SizeAliasRecord>>,
  globalAliases: GlobalSizeAliases,
  suffix?: Suffix,
) {
  const known = SLOTS.map(slot => sizeAliases[getSlotUnit(entity, slot) ?? ''])
  const units = known.some(Boolean) ? known : SLOTS.map(slot => globalAliases[slot])
  return Object.fromEntries(
    SLOTS.map((slot, index) => [`size${slot}Alias${suffix ?? ''}`, units[index]]),
  ) as {
    readonly [Field in `size${SizeSlot}Alias${Suffix}`]?: SizeAliasRecord
  }
}

/** The quantities in each of the product's units, such as "5/2". */
export function getSizesText(item: Sizes, sku: SkuUnits, measure: 'planned' | 'actual' = 'planned'): string {
  const kind = hasPickupSizes(item) ? (`${measure}PickupSize` as const) : (`${measure}Size` as const)
  const slots = getUnits(sku).map(unit => getUnitSlot(unit))
  return sortByKey(slots, slot => slot ?? 0)
    .map(slot => item[`${kind}${slot ?? 1}`] ?? 0)
    .join('/')
}
