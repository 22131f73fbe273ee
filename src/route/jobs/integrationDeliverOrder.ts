import { INTEGRATION_WORKER_ADD_ORDERS } from '../../calls/phone/actions'
import { pushItem, pushMultipleItems } from '../../calls/queue/actions'
import type { IntegrationMessage } from '../../platform/phone/integration'
import type { Named } from '../../server/records'
import { normalizeOrders, RELATIONS } from '../../server/schemas'
import type { Action } from '../../store/action'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import { subtract } from '../../util/decimal'
import { isRecord } from '../../util/record'
import { deliveryDetailActions, SEND_LINE_ITEM_LIST, SEND_ORDER_LIST, updateEntities } from '../actions'
import { getRowId } from '../itemChecking/itemStatus'
import type { ItemValidation } from '../itemChecking/rows'
import { type DetailLevel, LINE_ITEM, ORDER } from '../recordKinds'
import type { Id, SizeSlot, Sizes, Table } from '../records'
import { mapReasonCodeKeysToIds } from '../rules/reasonCodes'
import { type KnownStop, type SummedChild, sumActuals, sumUpStops } from '../rules/sizeSums'
import { findSlotInWhole, getSlotUnit, mapSizes, SLOTS } from '../rules/sizes'

type Given = Readonly<Record<string, never>>
interface GivenOrder extends Sizes {
  readonly number: string | number
  readonly lineItems?: readonly Given[]
}

/** A list of records as JSON text, from another app. Nothing when it's something else. */
export function parseRecords(
  text: unknown,
  readField?: (name: string, value: unknown) => unknown,
): readonly Given[] | undefined {
  try {
    const records = JSON.parse(String(text), readField)
    return Array.isArray(records) && records.every(isRecord) ? (records as Given[]) : undefined
  } catch {
    return undefined
  }
}

/** Some apps send numbers as text. */
const toSize = (value: unknown) =>
  typeof value === 'number' || (typeof value === 'string' && value.trim()) ? Number(value) : Number.NaN

const isCountable = (item: unknown) =>
  isRecord(item) && Object.values(item).every(value => typeof value !== 'number' || Number.isFinite(value))

/** The same of orders. In place of one that has no number, or with which nobody can count, there's nothing. */
export const parseOrders = (text: unknown): readonly (GivenOrder | undefined)[] | undefined =>
  parseRecords(text, (name, value) => {
    // Some apps send null for what they don't say. In a list it stands for a line, or an order.
    if (value === null && /\D/.test(name)) return undefined
    return /^(planned|actual|damaged)(Pickup)?Size\d$/.test(name) ? toSize(value) : value
  })?.map(order => {
    const lines: unknown = order.lineItems ?? []
    const isSound = isCountable(order) && Array.isArray(lines) && lines.every(isCountable)
    return isSound && ['string', 'number'].includes(typeof order.number) ? (order as never) : undefined
  })

interface KnownItem extends SummedChild {
  readonly id: Id
  readonly key?: string
}

interface Delivery {
  readonly data: IntegrationMessage
  /** Where orders are added that the visit doesn't have. */
  readonly stopId: Id
  /** The stops of the visit: several, when different trucks serve the location. */
  readonly selectedStops: readonly KnownStop[]
  readonly selectedStopOrders: readonly (KnownItem & {
    readonly number?: string | number
    readonly lineItems?: readonly Id[]
  })[]
  readonly selectedStopLineItems: readonly (KnownItem & { readonly lineItemID?: string | number })[]
  readonly validations: Table<ItemValidation>
  readonly reasonCodes: readonly Named[]
  readonly detailLevel: DetailLevel
  readonly orderWithKeyEnabled: boolean
}

export const isSame = (one: unknown, other: unknown) => one !== undefined && String(one) === String(other)

/** The other app's own ids and keys would be somebody else's here. */
export const withoutNames = <Item extends object>({
  id: _id,
  key: _key,
  ...item
}: Item & { readonly id?: unknown; readonly key?: unknown }) => item

/** What the driver counted himself stands: the office, which has just been told otherwise, hears it again. */
export const repeatCounts = (
  rowIds: readonly string[],
  validations: Table<ItemValidation>,
): readonly Action[] =>
  rowIds.some(rowId => rowId in validations)
    ? [deliveryDetailActions.finishItemChecking({ mustQueueData: true })]
    : []

/** With a quantity in each unit: those that the other app leaves out are as they were counted, or planned. */
const withAllSizes = <Item extends Sizes>(item: Item, known: Sizes) => ({
  ...item,
  ...mapSizes(
    ['actualSize', 'actualPickupSize'],
    (kind, slot) =>
      item[`${kind}${slot}`] ??
      known[`${kind}${slot}`] ??
      known[`planned${kind === 'actualSize' ? '' : 'Pickup'}Size${slot}`],
  ),
})

const actualSizesIn = (item: object) =>
  Object.keys(item).filter(field => /^actual(Pickup)?Size/.test(field)) as (keyof Sizes)[]

/** What was counted of a whole order: its lines with that unit get it one after the other, up to what was planned. */
function spreadOverLines<Line extends SummedChild>(whole: Sizes, order: SummedChild, lines: readonly Line[]) {
  const rest: Partial<Record<keyof Sizes, number>> = { ...whole }
  const findUnit = (line: Line, field: keyof Sizes) => {
    const isThere = (slot: SizeSlot) => field.endsWith(String(findSlotInWhole(line, slot, order)))
    const own = SLOTS.find(slot => getSlotUnit(line, slot) && isThere(slot))
    return own && (field.replace(/\d/, String(own)) as keyof Sizes)
  }
  /** Where the line counts what the order has in this field: two units may share a slot. Not every office names units. */
  const findField = (line: Line, field: keyof Sizes) =>
    lines.some(each => findUnit(each, field)) ? findUnit(line, field) : field
  return lines.map(line => {
    const sizes = actualSizesIn(whole).flatMap(field => {
      const own = findField(line, field)
      if (!own) return []
      const planned = line[own.replace('actual', 'planned') as keyof Sizes] ?? 0
      const isLast = lines.findLast(each => findField(each, field)) === line
      const size = isLast ? rest[field] : Math.min(rest[field] ?? 0, planned)
      rest[field] = subtract(rest[field], size)
      return [[own, size]]
    })
    return { line, item: Object.fromEntries(sizes) as Given }
  })
}

/** What the goods are, and in which units they're counted, is known: another app may have ids of its own for that. */
const withoutGoods = (item: object): object =>
  Object.fromEntries(Object.entries(item).filter(([field]) => !(field in RELATIONS.lineItems)))

/** What is said of the lines of an order, each with the one that the phone has, if there is one. */
function countLines<Line extends SummedChild & { readonly lineItemID?: string | number }>(
  { lineItems, ...whole }: GivenOrder,
  order: SummedChild,
  lines: readonly Line[],
): readonly { readonly item: Given; readonly line?: Line }[] {
  if (!lineItems?.length) return actualSizesIn(whole).length > 0 ? spreadOverLines(whole, order, lines) : []
  return lineItems.map(item => ({
    item: withoutNames(item),
    line: lines.find(({ lineItemID }) => isSame(lineItemID, item.lineItemID)),
  }))
}

/** Takes over what another app has delivered at the stop, and passes it on to the office. */
export function integrationDeliverOrder(delivery: Delivery, send: (action: Action) => void): void {
  const { data, stopId, selectedStops, selectedStopOrders, selectedStopLineItems } = delivery
  const { validations, reasonCodes, detailLevel, orderWithKeyEnabled } = delivery
  /** The server doesn't know the phone's ids of what was sold on the road. */
  const identify = ({ id, key }: KnownItem) => (orderWithKeyEnabled && key ? { key } : { id })

  const delivered = parseOrders(data.orders) ?? [undefined]
  if (delivered.includes(undefined)) send(notice('driver.integration.bad.data', NOTIFICATION_TYPE_ERROR))

  const lineItemList: object[] = []
  const orderList: object[] = []
  const records: object[] = []
  const unknown: object[] = []
  for (const given of delivered.filter(order => order !== undefined)) {
    const order = mapReasonCodeKeysToIds(given, reasonCodes)
    const known = selectedStopOrders.find(({ number }) => isSame(number, given.number))
    if (!known) {
      const isWanted = data.orderNumbers?.some(number => isSame(number, given.number))
      if (isWanted) unknown.push({ order, stopId })
      continue
    }
    // Other orders may number their lines alike.
    const knownLines = selectedStopLineItems.filter(({ id }) => known.lineItems?.includes(id))
    const hasLines = detailLevel !== ORDER && knownLines.length > 0
    const lines = (hasLines ? countLines(order, known, knownLines) : []).map(({ item, line }) => ({
      item: line ? withAllSizes(withoutGoods(item), line) : item,
      line,
    }))
    const lineItems = lines.flatMap(({ item, line }) =>
      line ? [{ ...item, id: line.id, fromIntegration: true }] : [],
    )
    // What was delivered before, or by hand, counts too.
    const sums = sumActuals(
      knownLines.map(line => ({ ...line, ...lineItems.find(({ id }) => id === line.id) })),
      known,
    )
    const { lineItems: _, ...whole } = withoutNames(order)
    const total = actualSizesIn(whole).length > 0 ? withAllSizes(whole, hasLines ? sums : known) : whole
    lineItemList.push(...lines.flatMap(({ item, line }) => (line ? [{ ...item, ...identify(line) }] : [])))
    orderList.push({
      ...total,
      ...(hasLines && {
        lineItems: lines.map(({ item, line }) => ({ ...item, ...(line && identify(line)) })),
      }),
      ...identify(known),
    })
    records.push({
      ...(lineItems.length > 0 && sums),
      ...withoutGoods(total),
      id: known.id,
      fromIntegration: true,
      lineItems,
    })
  }

  if (records.length > 0) {
    const { orders = {}, lineItems = {} } = normalizeOrders(records as never).entities
    const orderIds = (id: Id) => selectedStopOrders.find(order => order.id === id)?.lineItems
    const after = selectedStopOrders.map(order => ({ ...order, ...orders[order.id] }) as typeof order)
    const rowsOf = (type: string, table: object) => Object.keys(table).map(id => getRowId(type, id))
    const writes = [
      ...(lineItemList.length > 0
        ? [pushItem('sendLineItemList', { lineItemList, orderWithKeyEnabled }, SEND_LINE_ITEM_LIST)]
        : []),
      pushItem('sendOrderList', { orderList, orderWithKeyEnabled }, SEND_ORDER_LIST),
    ]
    send(
      updateEntities({
        // The order keeps the lines of which the other app said nothing.
        orders: Object.fromEntries(
          Object.entries(orders).map(([id, order]) => [id, { ...order, lineItems: orderIds(order.id) }]),
        ) as never,
        lineItems: lineItems as never,
        stops: sumUpStops(selectedStops, after),
      }),
    )
    send(pushMultipleItems(writes))
    repeatCounts([...rowsOf(ORDER, orders), ...rowsOf(LINE_ITEM, lineItems)], validations).forEach(send)
  }
  if (unknown.length > 0) send({ type: INTEGRATION_WORKER_ADD_ORDERS, payload: unknown } as Action)
}
