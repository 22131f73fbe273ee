import type { Id, Ref, SizeAliasConfigs, SizeAliases, SizeKind, SizeSlot, Sizes } from '../../server/records'

export const SLOTS = [1, 2, 3] as const satisfies readonly SizeSlot[]

/** The kinds that an order has from its line items, a stop from its orders, and a route from its stops. */
export const SIZE_KEY_PREFIXES = [
  'plannedSize',
  'plannedPickupSize',
  'actualSize',
  'actualPickupSize',
] as const satisfies readonly SizeKind[]

type StockSizeKind = SizeKind | 'stockSize' | 'missingSize'
/** Sizes as a row of the stock has them, with what is on the truck and what was never loaded. */
export type StockSizes = { readonly [Field in `${StockSizeKind}${SizeSlot}`]?: number }

const namesOf = <Kind extends StockSizeKind>(kind: Kind) =>
  ({ 1: `${kind}1`, 2: `${kind}2`, 3: `${kind}3` }) as const

/** The fields of each kind by slot. Where ten thousand line items are read, names made on the spot cost too much. */
export const SIZE_FIELDS = {
  plannedSize: namesOf('plannedSize'),
  plannedPickupSize: namesOf('plannedPickupSize'),
  actualSize: namesOf('actualSize'),
  actualPickupSize: namesOf('actualPickupSize'),
  damagedSize: namesOf('damagedSize'),
  stockSize: namesOf('stockSize'),
  missingSize: namesOf('missingSize'),
}

/** A record with a field for each slot of the kinds. */
export function mapSizes<Kind extends StockSizeKind>(
  kinds: readonly Kind[],
  sizeOf: (kind: Kind, slot: SizeSlot) => number | undefined,
) {
  const sizes: { [field: string]: number } = {}
  for (const kind of kinds) {
    for (const slot of SLOTS) sizes[SIZE_FIELDS[kind][slot]] = sizeOf(kind, slot) || 0
  }
  return sizes as { readonly [Field in `${Kind}${SizeSlot}`]: number }
}

/** Nothing but the sizes of these kinds, 0 where there's none. */
export const pickSizes = <Kind extends StockSizeKind>(record: StockSizes, kinds: readonly Kind[]) =>
  mapSizes(kinds, (kind, slot) => record[SIZE_FIELDS[kind][slot]])

function hasAny(record: StockSizes, kinds: readonly StockSizeKind[], test: (size: number) => boolean) {
  for (const kind of kinds) {
    for (const slot of SLOTS) if (test(record[SIZE_FIELDS[kind][slot]] ?? 0)) return true
  }
  return false
}

const isAboveZero = (size: number) => size > 0

export const hasDeliverySizes = (record: Sizes): boolean =>
  hasAny(record, ['plannedSize', 'actualSize'], isAboveZero)

export const hasPickupSizes = (record: Sizes): boolean =>
  hasAny(record, ['plannedPickupSize', 'actualPickupSize'], isAboveZero)

export const hasNoQuantities = (row: StockSizes): boolean =>
  !hasAny(
    row,
    ['actualPickupSize', 'actualSize', 'missingSize', 'plannedSize', 'stockSize'],
    size => size !== 0,
  )

/** The planned and actual fields that count: those of the delivery, if there is one, or else of the pickup. */
export const getCountedKinds = (record: Sizes) =>
  hasDeliverySizes(record)
    ? ({ planned: 'plannedSize', actual: 'actualSize' } as const)
    : ({ planned: 'plannedPickupSize', actual: 'actualPickupSize' } as const)

/** What's planned and what was done, whether it's delivered or picked up. */
export function getEntitySizes(record: Sizes) {
  const { planned, actual } = getCountedKinds(record)
  return mapSizes(['plannedSize', 'actualSize'], (kind, slot) =>
    kind === 'plannedSize' ? record[`${planned}${slot}`] : record[`${actual}${slot}`],
  )
}

/** The unit of each slot, under the name that the record has for it: an alias, or its id in the tables. */
export type SlotUnits<Unit> = { readonly [Field in keyof (SizeAliasConfigs & SizeAliases)]?: Unit }

const UNIT_FIELDS = {
  1: ['size1AliasConfig', 'size1Alias'],
  2: ['size2AliasConfig', 'size2Alias'],
  3: ['size3AliasConfig', 'size3Alias'],
} as const

export function getSlotUnit<Unit>(record: SlotUnits<Unit>, slot: SizeSlot): Unit | undefined {
  const [field, otherField] = UNIT_FIELDS[slot]
  return record[field] ?? record[otherField]
}

/**
 * In which slot the whole counts what a part has in this one: mostly in the same, in another where two units share it. In
 * the tables a unit is an id.
 */
export function findSlotInWhole(
  part: SlotUnits<Ref | Id>,
  slot: SizeSlot,
  whole: SlotUnits<Ref | Id>,
): SizeSlot | undefined {
  const idIn = (record: SlotUnits<Ref | Id>, each: SizeSlot) => {
    const unit = getSlotUnit(record, each)
    return typeof unit === 'object' ? unit.id : unit
  }
  const unit = idIn(part, slot)
  if (unit === undefined || idIn(whole, slot) === unit) return slot
  return (
    SLOTS.find(each => idIn(whole, each) === unit) ?? (idIn(whole, slot) === undefined ? slot : undefined)
  )
}

interface PlannedSlot<Unit> {
  readonly plannedSize: number
  readonly actualSize: number
  readonly sizeAlias?: Unit
}

/** The slot in which something is planned, deliveries before pickups. Most records use one only. */
export function getFirstPlannedSlot<Unit>(item: Sizes & SlotUnits<Unit>): PlannedSlot<Unit> {
  const delivered = SLOTS.find(slot => (item[`plannedSize${slot}`] ?? 0) > 0)
  if (delivered) {
    return {
      plannedSize: item[`plannedSize${delivered}`] ?? 0,
      actualSize: item[`actualSize${delivered}`] ?? 0,
      sizeAlias: getSlotUnit(item, delivered),
    }
  }
  const pickedUp = SLOTS.find(slot => (item[`plannedPickupSize${slot}`] ?? 0) > 0) ?? 3
  return {
    plannedSize: item[`plannedPickupSize${pickedUp}`] ?? 0,
    actualSize: item[`actualPickupSize${pickedUp}`] ?? 0,
    sizeAlias: getSlotUnit(item, pickedUp),
  }
}

function firstAboveZero(record: Sizes, kind: SizeKind): number {
  const slot = SLOTS.find(each => (record[SIZE_FIELDS[kind][each]] ?? 0) > 0)
  return slot ? (record[SIZE_FIELDS[kind][slot]] ?? 0) : 0
}

export const getFirstActualSize = (item: Sizes, deliveryOnly = false): number =>
  firstAboveZero(item, 'actualSize') || (deliveryOnly ? 0 : firstAboveZero(item, 'actualPickupSize'))

/** So another app may hand in what it has sold: "as planned" then means as it was counted. */
export const isUnplanned = (item: Sizes): boolean =>
  getFirstActualSize(item) > 0 && getFirstPlannedSlot(item).plannedSize === 0

/** For invoices, which don't know the second slot. */
export function getFirstPlannedSize(item: Sizes): number {
  const kind = hasPickupSizes(item) ? 'plannedPickupSize' : 'plannedSize'
  return item[`${kind}1`] || item[`${kind}3`] || 0
}

/** As of something that was neither delivered nor picked up. */
export const clearActualSizes = <Item extends Sizes>(item: Item) => ({
  ...item,
  ...mapSizes(['actualSize', 'actualPickupSize'], () => 0),
})

export const fillMissingSizes = <Item extends Sizes>(item: Item) => ({
  ...item,
  ...pickSizes(item, SIZE_KEY_PREFIXES),
})
