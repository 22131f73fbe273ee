import type { AliasConfigs, Order, Route, SizeField, SizeKind, Sizes, Stop } from './records'

const SLOTS = [1, 2, 3] as const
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

/** A unit has the same slot everywhere, so that slots can be added. */
function sumOf(children: readonly Sized[], field: SizeField): number | undefined {
  const values = children.flatMap(child => child[field] ?? [])
  return values.length > 0 ? values.reduce((sum, value) => sum + value) : undefined
}

function sumInto(parent: Sized, children: readonly Sized[]) {
  for (const field of SIZE_FIELDS) parent[field] = sumOf(children, field)
  for (const slot of SLOTS) {
    const field = `size${slot}AliasConfig` as const
    parent[field] = children.find(child => child[field])?.[field]
  }
}

export function sumUpStop(stop: Stop) {
  for (const order of stop.orders) sumInto(order, order.lineItems)
  sumInto(stop, stop.orders)
}

export const sumUpRoute = (route: Route) => sumInto(route, route.stops)

/**
 * What was counted of an order as a whole: its line items get it one after the other, up to what was planned. Where they
 * were counted themselves, they have it already.
 */
export function spreadOverLines(order: Order) {
  for (const field of RECORDED_FIELDS) {
    let rest = order[field]
    if (rest === undefined || rest === sumOf(order.lineItems, field)) continue
    const planned = field.replace(/actual|damaged/, 'planned') as SizeField
    for (const line of order.lineItems) {
      const isLast = line === order.lineItems.at(-1)
      line[field] = isLast ? rest : Math.min(rest, line[planned] ?? 0)
      rest -= line[field]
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
