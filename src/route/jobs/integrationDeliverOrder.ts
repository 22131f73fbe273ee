import { INTEGRATION_WORKER_ADD_ORDERS } from '../../calls/phone/actions'
import { pushItem, pushMultipleItems } from '../../calls/queue/actions'
import type { IntegrationMessage } from '../../platform/phone/integration'
import type { Named } from '../../server/records'
import { normalizeOrders } from '../../server/schemas'
import type { Action } from '../../store/action'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'
import { isRecord } from '../../util/record'
import { deliveryDetailActions, SEND_LINE_ITEM_LIST, SEND_ORDER_LIST, updateEntities } from '../actions'
import { getRowId } from '../itemChecking/itemStatus'
import type { ItemValidation } from '../itemChecking/rows'
import { type DetailLevel, LINE_ITEM, ORDER } from '../recordKinds'
import type { Id, Sizes, Table } from '../records'
import { mapReasonCodeKeysToIds } from '../rules/reasonCodes'
import { type KnownStop, type SummedChild, sumActuals, sumUpStops } from '../rules/sizeSums'
import { SLOTS } from '../rules/sizes'

type Given = Readonly<Record<string, never>>

/** A list of records as JSON text, from another app. Nothing when it's something else. */
export function parseRecords(text: unknown): readonly Given[] | undefined {
  try {
    const records = JSON.parse(String(text))
    return Array.isArray(records) && records.every(isRecord) ? (records as Given[]) : undefined
  } catch {
    return undefined
  }
}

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

const isSame = (one: unknown, other: unknown) => one !== undefined && String(one) === String(other)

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

const DONE_SIZES = SLOTS.flatMap(slot => [`actualSize${slot}`, `actualPickupSize${slot}`] as const)

/** Of units that the other app leaves out the phone keeps its own count: the office hears it too. */
const withOwnCount = (item: object, line: Sizes | undefined) => ({
  ...Object.fromEntries(DONE_SIZES.flatMap(size => (line?.[size] ? [[size, line[size]]] : []))),
  ...item,
})

/** Takes over what another app has delivered at the stop, and passes it on to the office. */
export function integrationDeliverOrder(delivery: Delivery, send: (action: Action) => void): void {
  const { data, stopId, selectedStops, selectedStopOrders, selectedStopLineItems } = delivery
  const { validations, reasonCodes, detailLevel, orderWithKeyEnabled } = delivery
  /** The server doesn't know the phone's ids of what was sold on the road. */
  const identify = ({ id, key }: KnownItem) => (orderWithKeyEnabled && key ? { key } : { id })

  const delivered = parseRecords(data.orders)
  if (!delivered) send(notice('driver.integration.bad.data', NOTIFICATION_TYPE_ERROR))

  const lineItemList: object[] = []
  const orderList: object[] = []
  const records: object[] = []
  const unknown: object[] = []
  for (const given of delivered ?? []) {
    const order = mapReasonCodeKeysToIds(given, reasonCodes) as Given & { lineItems?: readonly Given[] }
    const known = selectedStopOrders.find(({ number }) => isSame(number, given.number))
    if (!known) {
      const isWanted = data.orderNumbers?.some(number => isSame(number, given.number))
      if (isWanted) unknown.push({ order, stopId })
      continue
    }
    // Other orders may number their lines alike.
    const knownLines = selectedStopLineItems.filter(({ id }) => known.lineItems?.includes(id))
    const hasLines = detailLevel !== ORDER && (known.lineItems?.length ?? 0) > 0
    const { lineItems: givenLines = [], ...whole } = withoutNames(order)
    const lines = givenLines.map(withoutNames).map(item => {
      const line = knownLines.find(({ lineItemID }) => isSame(lineItemID, item.lineItemID))
      return { item, line: hasLines && detailLevel === LINE_ITEM ? line : undefined }
    })
    const lineItems = lines.flatMap(({ item, line }) => (line ? [{ ...item, id: line.id }] : []))
    lineItemList.push(
      ...lines.flatMap(({ item, line }) =>
        line ? [{ ...withOwnCount(item, line), ...identify(line) }] : [],
      ),
    )
    // What was delivered before, or by hand, counts too.
    const allLines = knownLines.map(
      line => ({ ...line, ...lineItems.find(({ id }) => id === line.id) }) as SummedChild,
    )
    orderList.push({
      ...whole,
      ...(hasLines && {
        lineItems: lines.map(({ item, line }) => ({
          ...withOwnCount(item, line),
          ...(line && identify(line)),
        })),
      }),
      ...identify(known),
    })
    records.push({
      ...(lineItems.length > 0 && sumActuals(allLines, known)),
      ...whole,
      id: known.id,
      fromIntegration: true,
      ...(lineItems.length > 0 && {
        lineItems: lineItems.map(item => ({ ...item, fromIntegration: true })),
      }),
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
