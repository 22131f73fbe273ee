import type { AliasConfigs, Order, Route, SizeAlias, SizeField, SizeKind, Sizes, Stop } from './records'

const SLOTS = [1, 2, 3] as const
type Slot = (typeof SLOTS)[number]
const KINDS: readonly SizeKind[] = [
  'plannedSize',
  'plannedPickupSize',
  'actualSize',
  'actualPickupSize',
  'damagedSize',
]

export const SIZE_FIELDS: readonly SizeField[] = KINDS.flatMap(kind =>
  SLOTS.map((slot): SizeField => `${kind}${slot}`),
)

/** What was recorded at a stop, in contrast to what was planned. */
export const RECORDED_FIELDS = SIZE_FIELDS.filter(field => !field.startsWith('planned'))

type Sized = Sizes & AliasConfigs

/** Where the whole counts what a part has in a slot of its own: there or, if another unit has that, in a free one. */
function slotIn(whole: AliasConfigs, part: AliasConfigs, own: Slot): Slot {
  const unit = part[`size${own}AliasConfig`]
  const unitOf = (slot: Slot) => whole[`size${slot}AliasConfig`]
  return (
    [own, ...SLOTS].find(slot => unitOf(slot)?.id === unit?.id) ?? SLOTS.find(slot => !unitOf(slot)) ?? own
  )
}

function sumInto(whole: Sized, parts: readonly Sized[]) {
  for (const field of SIZE_FIELDS) whole[field] = undefined
  const taken = new Set<SizeAlias | undefined>([undefined])
  for (const slot of SLOTS) {
    const field = `size${slot}AliasConfig` as const
    whole[field] = parts.map(part => part[field]).find(unit => !taken.has(unit))
    taken.add(whole[field])
  }
  for (const part of parts)
    for (const own of SLOTS) {
      const slot = slotIn(whole, part, own)
      whole[`size${slot}AliasConfig`] ??= part[`size${own}AliasConfig`]
      for (const kind of KINDS) {
        const size = part[`${kind}${own}`]
        if (size !== undefined) whole[`${kind}${slot}`] = (whole[`${kind}${slot}`] ?? 0) + size
      }
    }
}

/** An order that was made on a phone keeps the slots in which that counts. */
const partsOf = ({ size1AliasConfig, size2AliasConfig, size3AliasConfig, newOrder, lineItems }: Order) =>
  newOrder ? [{ size1AliasConfig, size2AliasConfig, size3AliasConfig }, ...lineItems] : lineItems

export function sumUpStop(stop: Stop) {
  for (const order of stop.orders) sumInto(order, partsOf(order))
  sumInto(stop, stop.orders)
}

export const sumUpRoute = (route: Route) => sumInto(route, route.stops)

/**
 * What was counted of an order as a whole: its line items get it one after the other, up to what was planned. Where they
 * were counted themselves, they have it already.
 */
export function spreadOverLines(order: Order) {
  const known: Sized = {}
  sumInto(known, partsOf(order))
  for (const slot of SLOTS) {
    const parts = order.lineItems.flatMap(line =>
      SLOTS.filter(own => line[`size${own}AliasConfig`] && slotIn(order, line, own) === slot).map(own => ({
        line,
        own,
      })),
    )
    for (const kind of ['actualSize', 'actualPickupSize', 'damagedSize'] as const) {
      let rest = order[`${kind}${slot}`]
      if (rest === undefined || rest === known[`${kind}${slot}`]) continue
      const planned = kind === 'actualPickupSize' ? 'plannedPickupSize' : 'plannedSize'
      for (const part of parts) {
        const size = part === parts.at(-1) ? rest : Math.min(rest, part.line[`${planned}${part.own}`] ?? 0)
        part.line[`${kind}${part.own}`] = size
        rest -= size
      }
    }
  }
}

const everyLine = (orders: readonly Order[]) => orders.flatMap(order => order.lineItems)

/** Whoever leaves a stop without a word on quantities has delivered and collected as planned. */
export function fillFromPlan(stop: Stop) {
  for (const line of everyLine(stop.orders)) {
    if (RECORDED_FIELDS.some(field => line[field] !== undefined)) continue
    for (const slot of SLOTS) {
      line[`actualSize${slot}`] = line[`plannedSize${slot}`]
      line[`actualPickupSize${slot}`] = line[`plannedPickupSize${slot}`]
    }
  }
  sumUpStop(stop)
}

export function setRecorded(stop: Stop, quantity: 0 | undefined) {
  for (const line of everyLine(stop.orders)) for (const field of RECORDED_FIELDS) line[field] = quantity
  sumUpStop(stop)
}
