import { makeLineItem, makeOrder } from '../factory'
import { unknownRecord } from '../failures'
import {
  byId,
  type Operations,
  patch,
  post,
  referred,
  remove,
  type ServerCall,
  stopByKey,
} from '../operation'
import type {
  AliasConfigs,
  Data,
  Id,
  LineItem,
  Order,
  OrderInvoice,
  OrderPayment,
  Ref,
  SizeField,
} from '../records'
import { RECORDED_FIELDS, SIZE_FIELDS, spreadOverLines, sumUpRoute, sumUpStop } from '../sizes'

/** The phone computes in exact decimals and sends them as text. */
type Decimal = number | string
type Reference = Partial<Ref> | null

const REASONS = ['short', 'over', 'damaged', 'delivery', 'pickup'].map(
  reason => `${reason}ReasonCode` as const,
)

type Details = { [Field in SizeField]?: Decimal | null } & {
  [Field in (typeof REASONS)[number]]?: Reference
}

/** The quantities and reasons among the fields that were sent. */
function detailsOf(sent: Details, fields = SIZE_FIELDS): Partial<LineItem & Order> {
  const sizes = fields.flatMap(field => {
    const size = sent[field]
    return size === undefined || size === null ? [] : [[field, Number(size)]]
  })
  const reasons = REASONS.flatMap(field => {
    const reason = sent[field]
    return reason === undefined ? [] : [[field, reason?.id ? { id: reason.id } : undefined]]
  })
  return Object.fromEntries([...sizes, ...reasons])
}

/** The plan is the office's own: the phone may know an older one. */
const outcomeOf = (sent: Details) => detailsOf(sent, RECORDED_FIELDS)

interface SentPayment extends Omit<OrderPayment, 'bank' | 'paymentMethod'> {
  bank?: Partial<Ref>
  paymentMethod?: Partial<Ref>
}

const paymentsOf = (data: Data, sent: readonly SentPayment[]): OrderPayment[] =>
  sent.map(({ id = data.nextId('orderPayment'), amount, bank, paymentMethod, ...payment }) => ({
    ...payment,
    id,
    amount: Number(amount ?? 0),
    bank: referred(data.lookups.Bank, bank),
    paymentMethod: referred(data.paymentMethods, paymentMethod),
  }))

interface SentLineItem extends Details {
  key?: string
  lineItemID?: string
  sku: Ref
  unitPrice?: Decimal
  totalPrice?: Decimal
}

type Units = { [Field in keyof AliasConfigs]?: Partial<Ref> }

export interface SentOrder extends Details, Units {
  key?: string
  number: string
  newOrder?: boolean
  orderClass?: Partial<Ref>
  paymentMethod?: Partial<Ref>
  lineItems?: readonly SentLineItem[]
}

const makeSentLineItem = (
  data: Data,
  { key, lineItemID, sku, unitPrice, totalPrice, ...sent }: SentLineItem,
) =>
  makeLineItem(data, {
    ...detailsOf(sent),
    key,
    lineItemID,
    sku: byId('Sku', data.skus, sku.id),
    unitPrice: Number(unitPrice ?? 0),
    totalPrice: Number(totalPrice ?? 0),
  })

export const makeSentOrder = (data: Data, sent: SentOrder): Order =>
  makeOrder(data, {
    ...detailsOf(sent),
    key: sent.key,
    number: sent.number,
    newOrder: sent.newOrder,
    size1AliasConfig: referred(data.lookups.SizeAlias, sent.size1AliasConfig),
    size2AliasConfig: referred(data.lookups.SizeAlias, sent.size2AliasConfig),
    size3AliasConfig: referred(data.lookups.SizeAlias, sent.size3AliasConfig),
    orderClass: referred(data.lookups.OrderClass, sent.orderClass),
    paymentMethod: referred(data.paymentMethods, sent.paymentMethod),
    lineItems: (sent.lineItems ?? []).map(line => makeSentLineItem(data, line)),
  })

const everyStop = ({ routes }: Data) => routes.flatMap(route => route.stops.map(stop => ({ route, stop })))

type NewOrder = SentOrder & { stop: { id: Id } | { key: string; route: Ref } }

function stopOfOrder(data: Data, sent: NewOrder['stop']) {
  if ('key' in sent) {
    const route = byId('Route', data.routes, sent.route.id)
    return { route, stop: stopByKey(route, sent.key) }
  }
  const found = everyStop(data).find(({ stop }) => stop.id === sent.id)
  if (!found) throw unknownRecord(`Stop ${sent.id}`)
  return found
}

/** An order with a key is known when it comes again; one without is taken for another. */
function addOrder({ data, body }: ServerCall<NewOrder>): Order {
  const { route, stop } = stopOfOrder(data, body.stop)
  const known = stop.orders.find(({ key }) => key === body.key)
  if (known) return known
  const order = makeSentOrder(data, body)
  stop.orders.push(order)
  sumUpStop(stop)
  sumUpRoute(route)
  return order
}

function deleteOrder({ data, params }: ServerCall) {
  const id = Number(params.orderId)
  const found = everyStop(data).filter(({ stop }) => stop.orders.some(order => order.id === id))
  if (found.length === 0) throw unknownRecord(`Order ${id}`)
  for (const { route, stop } of found) {
    stop.orders = stop.orders.filter(order => order.id !== id)
    sumUpStop(stop)
    sumUpRoute(route)
  }
}

type Address = { id: Id } | { key: string }

const isAt = (address: Address) => (record: { id: Id; key: string }) =>
  'key' in address ? record.key === address.key : record.id === address.id

function updateLineItems({ data, body }: ServerCall<{ lineItemList: readonly (Address & Details)[] }>) {
  const lines = everyStop(data).flatMap(({ stop }) =>
    stop.orders.flatMap(order => order.lineItems.map(line => ({ line, stop }))),
  )
  // All of them, or none.
  const changes = body.lineItemList.map(sent => {
    const isSent = isAt(sent)
    const found = lines.find(({ line }) => isSent(line))
    if (!found) throw unknownRecord(`Line item ${JSON.stringify(sent)}`)
    return { ...found, sent }
  })
  for (const { line, sent } of changes) Object.assign(line, outcomeOf(sent))
  for (const stop of new Set(changes.map(({ stop }) => stop))) sumUpStop(stop)
}

type OrderDetails = Address &
  Details & { paymentMethod?: Partial<Ref>; orderPayments?: readonly SentPayment[] }

const findOrder = (data: Data, address: Address): Order => {
  const found = everyStop(data)
    .flatMap(({ stop }) => stop.orders)
    .find(isAt(address))
  if (!found) throw unknownRecord(`Order ${JSON.stringify(address)}`)
  return found
}

function updateOrders({ data, body }: ServerCall<{ orders: readonly OrderDetails[] }>) {
  const changes = body.orders.map(sent => ({ sent, order: findOrder(data, sent) }))
  for (const { sent, order } of changes) {
    Object.assign(order, outcomeOf(sent))
    if (SIZE_FIELDS.some(field => field in sent)) spreadOverLines(order)
    if (sent.paymentMethod) order.paymentMethod = referred(data.paymentMethods, sent.paymentMethod)
    if (sent.orderPayments) order.orderPayments = paymentsOf(data, sent.orderPayments)
  }
}

type SentInvoice = Omit<OrderInvoice, 'id' | 'order'> & { id?: Id; order: Address }

/** The number on the form tells an invoice that comes a second time. */
function addInvoice({ data, body }: ServerCall<SentInvoice>) {
  const { id: order, orderInvoices } = findOrder(data, body.order)
  const known = orderInvoices.find(
    ({ id, generatedFormId }) => id === body.id || generatedFormId === body.generatedFormId,
  )
  if (known) return Object.assign(known, body, { id: known.id, order: known.order })
  const invoice = { ...body, id: data.nextId('orderInvoice'), order: { id: order } }
  orderInvoices.push(invoice)
  return invoice
}

function deliverInvoice({ data, body }: ServerCall<{ id: Id; delivered: boolean }>) {
  const invoices = everyStop(data).flatMap(({ stop }) => stop.orders.flatMap(order => order.orderInvoices))
  byId('Invoice', invoices, body.id).delivered = body.delivered
}

export const orderOperations = {
  addOrder: post('/Order', addOrder, ['stop', 'number', 'lineItems']),
  deleteOrder: remove('/Order/:orderId', deleteOrder),
  sendLineItemList: post('/LineItem/UpdateDeliveryDetailList', updateLineItems, ['lineItemList']),
  sendOrderList: post('/Order/UpdateDeliveryDetailList', updateOrders, ['orders']),
  addOrderInvoices: post('/OrderInvoice', addInvoice, ['order', 'generatedFormId', 'totalValue']),
  deliverOrderInvoice: patch('/OrderInvoice', deliverInvoice, ['id', 'delivered']),
  sendInvoiceEmail: post<{ to: readonly string[]; subject: string; attachment: string }>(
    '/Invoice/SendEmail',
    ({ data, body }) => {
      data.submissions.emails.push(body)
    },
    ['to', 'subject', 'attachment'],
  ),
} satisfies Operations
