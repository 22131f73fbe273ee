import type { ReasonRecord } from '../../server/configurationRecords'
import type { Id, Ref, SizeAliasConfigs, SizeSlot, Sizes, Table } from '../../server/records'
import { pickByIds } from '../../util/collections'
import { type LINE_ITEM, ORDER, STOP } from '../recordKinds'
import { isCounted } from '../rules/deliveryOutcome'
import { REASON_CODE_KINDS } from '../rules/reasonCodes'
import { sumChildSizes } from '../rules/sizeSums'
import { hasDeliverySizes, hasPickupSizes, isUnplanned, mapSizes, pickSizes, SLOTS } from '../rules/sizes'
import { getStatus, isByPlan } from './itemStatus'
import type { CheckedEntity, CheckedItem, ItemValidation } from './rows'

type Reasons<None = never> = {
  readonly [Field in `${(typeof REASON_CODE_KINDS)[number]}ReasonCode`]?: Ref | None
}

interface Entity extends Omit<CheckedEntity, 'id'>, SizeAliasConfigs, Reasons {
  readonly id: Id
  /** Whatever comes of it counts as damaged. */
  readonly allDamaged?: boolean
  /** Nobody has counted it, or some of it. */
  readonly byPlan?: boolean
  /** Another app has said how much it was. */
  readonly fromIntegration?: boolean
}

/** What the server is told of a line item or an order. */
interface DeliveryDetailRow extends Required<Sizes>, Reasons {
  readonly id: Id
  readonly key?: string
}

/** A reason that's null is gone; where none is named, the stored ones stay. */
type EntityActualsRow = Omit<DeliveryDetailRow, keyof Reasons> &
  Reasons<null> & { readonly [Field in keyof SizeAliasConfigs]?: Id } & {
    readonly [Mark in 'byPlan' | 'fromIntegration']?: boolean | null
  }

export interface EntityActuals {
  /** For the tables of the route. */
  readonly update: { readonly [Name in 'stops' | 'orders' | 'lineItems']?: Table<EntityActualsRow> }
  /** For the server, of the line items or orders that were checked. */
  readonly deliveryDetails: readonly DeliveryDetailRow[]
}

interface Checks {
  readonly validations: Table<ItemValidation>
  /** The rows of which the driver said something since the office was last told: his word is newer than the count. */
  readonly unreportedChecks?: readonly string[]
  readonly reasons: readonly ReasonRecord[]
  /** Otherwise what the driver didn't touch is delivered as planned. */
  readonly mustConfirmDeliveries: boolean
}

/** The item with what was done with it as the driver says, and why. */
export function asSaid(
  entity: Entity,
  validation: ItemValidation | undefined,
  reasons: readonly ReasonRecord[] = [],
): Entity {
  const status = getStatus(entity, validation)
  const edit = typeof validation === 'object' ? validation : undefined
  const reasonIds = edit ? [edit.reason1, edit.reason2, edit.reason3] : [validation]
  /** What the driver checked: of an item that's delivered and picked up, the delivery. */
  const checked = hasPickupSizes(entity) && !hasDeliverySizes(entity) ? 'Pickup' : ''

  const getPlanned = (direction: '' | 'Pickup', slot: SizeSlot) =>
    entity[`planned${direction}Size${slot}`] ?? 0
  const hasNoPlan = isUnplanned(entity)
  const getDone = (direction: '' | 'Pickup', slot: SizeSlot) => {
    if (status === 'REMOVED') return 0
    const known = hasNoPlan ? entity[`actual${direction}Size${slot}`] : getPlanned(direction, slot)
    return (direction === checked ? edit?.[`quantity${slot}`] : undefined) ?? known ?? 0
  }
  const getDamaged = (slot: SizeSlot) =>
    (entity.allDamaged ? getDone(checked, slot) : edit?.[`damaged${slot}`]) ?? 0

  const isAsPlanned = status === 'OK' || status === 'UNTOUCHED'
  const isMore = SLOTS.some(slot => getDone(checked, slot) > getPlanned(checked, slot))
  const isLess = SLOTS.some(slot => getDone(checked, slot) < getPlanned(checked, slot))
  const isDamaged = !isAsPlanned && SLOTS.some(slot => getDamaged(slot) > 0)
  const findReason = (applies: boolean, flag: 'over' | 'shorts' | 'damaged' | 'delivery' | 'pickup') =>
    applies ? reasons.find(reason => reason[flag] && reasonIds.includes(reason.id)) : undefined

  return {
    ...entity,
    ...mapSizes(['actualSize', 'actualPickupSize'], (kind, slot) =>
      getDone(kind === 'actualSize' ? '' : 'Pickup', slot),
    ),
    ...mapSizes(['damagedSize'], (_, slot) => getDamaged(slot)),
    overReasonCode: findReason(isMore, 'over'),
    shortReasonCode: findReason(isLess, 'shorts'),
    damagedReasonCode: findReason(isDamaged, 'damaged'),
    deliveryReasonCode: findReason(isAsPlanned && checked === '', 'delivery'),
    pickupReasonCode: findReason(isAsPlanned && checked === 'Pickup', 'pickup'),
    byPlan: isByPlan(validation) && !hasNoPlan,
    fromIntegration: false,
  }
}

/** The same, unless what was counted already holds, or the driver has still to say it. */
export function computeItemActuals(
  { entity, type, rowId }: CheckedItem<Entity>,
  { validations, unreportedChecks = [], reasons, mustConfirmDeliveries }: Checks,
): Entity {
  const validation = validations[rowId]
  // Another app may have spoken after the driver, who is then heard again.
  const isNews = entity.fromIntegration ? validation !== undefined : unreportedChecks.includes(rowId)
  // Of a stop as a whole only sales are known before it's delivered.
  const isSettled = type !== STOP && isCounted(entity) && !isNews
  const isKept = isSettled || (validation === undefined && mustConfirmDeliveries)
  return isByPlan(validation) && isKept ? entity : asSaid(entity, validation, reasons)
}

const SIZE_KINDS = [
  'plannedSize',
  'actualSize',
  'plannedPickupSize',
  'actualPickupSize',
  'damagedSize',
] as const

const toSizes = (entity: Entity): DeliveryDetailRow => ({
  id: entity.id,
  ...(entity.key && { key: entity.key }),
  ...pickSizes(entity, SIZE_KINDS),
})

const toDeliveryDetails = (entity: Entity): DeliveryDetailRow => {
  const reasons = REASON_CODE_KINDS.flatMap(kind => {
    const id = entity[`${kind}ReasonCode`]?.id
    return id ? [[`${kind}ReasonCode`, { id }]] : []
  })
  return { ...toSizes(entity), ...Object.fromEntries(reasons) }
}

const NO_REASONS = Object.fromEntries(REASON_CODE_KINDS.map(kind => [`${kind}ReasonCode`, null]))

const toTable = (
  entities: readonly Entity[],
  toFields: (entity: Entity) => EntityActualsRow,
): Table<EntityActualsRow> =>
  Object.fromEntries(
    entities.map(entity => {
      const units = SLOTS.map(slot => [`size${slot}AliasConfig`, entity[`size${slot}AliasConfig`]?.id])
      const marks = { byPlan: entity.byPlan ?? null, fromIntegration: entity.fromIntegration || null }
      return [entity.id, { ...toFields(entity), ...Object.fromEntries(units), ...marks }]
    }),
  )

/** What has no checked children keeps the sizes that it has. */
const withSums = (entity: Entity, children: readonly Entity[]): Entity =>
  children.length > 0
    ? { ...sumChildSizes(entity, children), byPlan: children.some(({ byPlan }) => byPlan) }
    : entity

export interface EntityActualsArguments extends Checks {
  /** The stops of the selected row: several, when different trucks serve the location. */
  readonly selectedStops: readonly (Entity & { readonly orders?: readonly Id[] })[]
  readonly selectedStopOrders: Table<Entity & { readonly lineItems?: readonly Id[] }>
  readonly items: Table<CheckedItem<Entity>>
  readonly detailLevel: typeof STOP | typeof ORDER | typeof LINE_ITEM
  /** The office is told: what went by the plan until now is settled. */
  readonly mustQueueData?: boolean
}

/** What follows for the stops, their orders and line items from what the driver checked. */
export function updateEntityActuals({
  selectedStops,
  selectedStopOrders,
  items,
  detailLevel,
  mustQueueData,
  ...checks
}: EntityActualsArguments): EntityActuals {
  const actuals = Object.values(items).map(item => computeItemActuals(item, checks))
  if (detailLevel === STOP) return { update: { stops: toTable(actuals, toSizes) }, deliveryDetails: [] }
  const checked = mustQueueData
    ? actuals.map(entity => (entity.byPlan ? { ...entity, byPlan: false } : entity))
    : actuals

  const checkedById = Object.fromEntries(checked.map(entity => [entity.id, entity]))
  const orders =
    detailLevel === ORDER
      ? checked
      : Object.values(selectedStopOrders).map(order =>
          withSums(order, pickByIds(checkedById, order.lineItems)),
        )
  const ordersById = Object.fromEntries(orders.map(order => [order.id, order]))
  const stops = selectedStops.map(stop => withSums(stop, pickByIds(ordersById, stop.orders)))

  const checkedTable = toTable(checked, entity => ({ ...NO_REASONS, ...toDeliveryDetails(entity) }))
  return {
    update: {
      stops: toTable(stops, toSizes),
      ...(detailLevel === ORDER
        ? { orders: checkedTable }
        : { orders: toTable(orders, toSizes), lineItems: checkedTable }),
    },
    deliveryDetails: checked.map(toDeliveryDetails),
  }
}
