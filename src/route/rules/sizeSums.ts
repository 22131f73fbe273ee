import type { Id, Ref, SizeAliasConfigs, SizeAliasRecord, SizeSlot, Sizes } from '../../server/records'
import { groupBy } from '../../util/collections'
import { add, sum } from '../../util/decimal'
import {
  findSlotInWhole,
  getSlotUnit,
  mapSizes,
  SIZE_FIELDS,
  SIZE_KEY_PREFIXES,
  SLOTS,
  type SlotUnits,
} from './sizes'

export type SummedKind = (typeof SIZE_KEY_PREFIXES)[number]
type Sums = Record<SummedKind, number>

/** What lies on the truck has planned quantities under names of its own. */
type OtherPlannedSizes = { readonly [Field in `size${SizeSlot}` | `size${SizeSlot}Quantity`]?: number }
export interface SummedChild extends Sizes, OtherPlannedSizes, SlotUnits<SizeAliasRecord> {}

const OTHER_PLANNED_FIELDS = {
  1: ['size1', 'size1Quantity'],
  2: ['size2', 'size2Quantity'],
  3: ['size3', 'size3Quantity'],
} as const

function sizeOf(child: SummedChild, kind: SummedKind, slot: SizeSlot): number | undefined {
  const size = child[SIZE_FIELDS[kind][slot]]
  if (size || kind !== 'plannedSize') return size
  const [field, otherField] = OTHER_PLANNED_FIELDS[slot]
  return child[field] || child[otherField]
}

const noSums = (): Sums => ({ plannedSize: 0, plannedPickupSize: 0, actualSize: 0, actualPickupSize: 0 })

/** The slot that the parent has for the unit, or the first that's free; none when others have them all. */
function findSlot(units: SizeAliasConfigs, key: string): SizeSlot | undefined {
  const keyIn = (slot: SizeSlot) => units[`size${slot}AliasConfig`]?.key
  return SLOTS.find(slot => keyIn(slot) === key) ?? SLOTS.find(slot => keyIn(slot) === undefined)
}

/**
 * The parent with the sums of its children's sizes. Where children say in which unit a slot counts, sizes are summed
 * unit by unit, and the parent has them in its own slots for these units.
 */
export function sumChildSizes<Parent extends Sizes>(
  parent: Parent,
  children: readonly SummedChild[],
): Parent & Sizes & SizeAliasConfigs {
  if (children.length === 0) {
    return { ...parent, ...mapSizes(['plannedSize'], () => 0) }
  }
  const bySlot = { 1: noSums(), 2: noSums(), 3: noSums() }
  const byUnit = new Map<string, { unit: SizeAliasRecord; readonly sums: Sums }>()

  const sumsFor = (child: SummedChild, slot: SizeSlot): Sums => {
    const unit = getSlotUnit(child, slot)
    if (!unit?.key) return bySlot[slot]
    const known = byUnit.get(unit.key) ?? { unit, sums: noSums() }
    known.unit = unit
    byUnit.set(unit.key, known)
    return known.sums
  }
  for (const child of children) {
    for (const slot of SLOTS) {
      const sums = sumsFor(child, slot)
      for (const kind of SIZE_KEY_PREFIXES) {
        const size = sizeOf(child, kind, slot)
        if (size) sums[kind] = add(sums[kind], size)
      }
    }
  }

  if (byUnit.size === 0) {
    return { ...parent, ...mapSizes(SIZE_KEY_PREFIXES, (kind, slot) => bySlot[slot][kind]) }
  }
  // To a copy made by spreading, fields are added much more slowly.
  const summed: Parent & Sizes & SizeAliasConfigs = Object.assign({}, parent)
  const write: Record<string, unknown> = summed
  for (const [key, { unit, sums }] of byUnit) {
    const slot = findSlot(summed, key)
    if (!slot) continue
    if (summed[`size${slot}AliasConfig`]?.key !== key) write[`size${slot}AliasConfig`] = unit
    for (const kind of SIZE_KEY_PREFIXES) write[SIZE_FIELDS[kind][slot]] = sums[kind]
  }
  return summed
}

export type KnownStop = SummedChild & { readonly id: Id; readonly orders?: readonly Id[] }

/** In the tables units are ids. */
type Counted = Sizes & SlotUnits<Ref | Id>

/** The sizes of the parts, summed up in the slots that the whole has for the units. */
export const sumInSlots = <Kind extends SummedKind>(
  kinds: readonly Kind[],
  parts: readonly Counted[],
  whole: Counted,
) =>
  mapSizes(kinds, (kind, slot) =>
    sum(
      parts.flatMap(part =>
        SLOTS.filter(each => findSlotInWhole(part, each, whole) === slot).map(
          each => part[SIZE_FIELDS[kind][each]],
        ),
      ),
    ),
  )

/** What was handed over. What was planned stays as it is. */
export const sumActuals = (parts: readonly Counted[], whole: Counted) =>
  sumInSlots(['actualSize', 'actualPickupSize'], parts, whole)

/** What was handed over at each of the stops. */
export const sumUpStops = (
  stops: readonly KnownStop[],
  orders: readonly (SummedChild & { readonly id: Id })[],
) =>
  Object.fromEntries(
    stops.map(stop => [
      stop.id,
      sumActuals(
        orders.filter(({ id }) => stop.orders?.includes(id)),
        stop,
      ),
    ]),
  )

/** The products of the rows, each with what all its rows have of it, in the order in which they first come. */
export const sumLineItemsBySku = <Sku extends Sizes & { readonly id: Id }>(
  rows: readonly (SummedChild & { readonly sku?: Sku })[],
) =>
  [...groupBy(rows, ({ sku }) => sku?.id).values()].flatMap(same => {
    const sku = same[0]?.sku
    return sku ? sumChildSizes(sku, same) : []
  })
