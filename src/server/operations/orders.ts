import { path, post, remove } from '../operation'
import type { Id, Named, OrderPaymentRecord, Ref, Sizes } from '../records'
import { normalizeOrder } from '../schemas'

/** Records made on the phone have a key, by which newer servers find them. */
interface Addressed {
  readonly id?: Id
  readonly key?: string
}

interface KeyMode {
  /** The server knows orders and line items by their keys. */
  readonly orderWithKeyEnabled?: boolean
}

/** The units of quantities are sent by their ids. */
type Units = { readonly [Field in `size${1 | 2 | 3}AliasConfig`]?: Partial<Named> }

type Reasons = {
  readonly [Field in `${'delivery' | 'over' | 'short' | 'damaged' | 'pickup'}ReasonCode`]?: Partial<Ref>
}

interface NewLineItem extends Addressed, Sizes, Units {
  readonly lineItemID?: string
  readonly sku: Ref
  readonly unitPrice?: number
  readonly totalPrice?: number
}

export interface NewOrder extends Addressed, Sizes, Units {
  readonly number: string
  readonly newOrder?: boolean
  readonly orderClass?: Ref
  readonly paymentMethod?: Ref
  readonly totalPrice?: number
  readonly lineItems: readonly NewLineItem[]
}

/** Goods that are missing from the load, or too much of them. */
export interface SelfBillingOrder extends Sizes {
  readonly newOrder: true
  readonly number: string
  readonly selfBillingType: string
  readonly lineItems: readonly (NewLineItem & Reasons)[]
}

interface AddOrder extends KeyMode {
  readonly stopId?: Id
  readonly routeId: Id
  readonly stopKey: string
  readonly order: NewOrder
}

/** What was delivered, and why less or more than planned. */
interface DeliveryDetails extends Addressed, Sizes, Reasons {}

interface OrderDeliveryDetails extends DeliveryDetails {
  readonly paymentMethod?: Ref
  readonly orderPayments?: readonly OrderPaymentRecord[]
}

/** The ids of records made on the phone are invented: at the server they may belong to others. */
function addressed<Item extends Addressed>(item: Item, { orderWithKeyEnabled }: KeyMode): Item {
  const { id, key, ...rest } = item
  if (!orderWithKeyEnabled) return { ...rest, ...(id !== undefined && { id }) } as Item
  return key ? ({ ...rest, key } as Item) : item
}

export const orderOperations = {
  addOrder: post(
    '/Order',
    ({ stopId, routeId, stopKey, order, ...mode }: AddOrder) =>
      mode.orderWithKeyEnabled
        ? {
            stop: { key: stopKey, route: { id: routeId } },
            ...addressed(order, mode),
            lineItems: order.lineItems.map(item => addressed(item, mode)),
          }
        : { stop: stopId ? { id: stopId } : { key: stopKey, route: { id: routeId } }, ...order },
    normalizeOrder,
  ),
  deleteOrder: remove(({ orderId }: { readonly orderId: Id }) => path`/Order/${orderId}`),
  sendOrderList: post(
    '/Order/UpdateDeliveryDetailList',
    ({ orderList, ...mode }: KeyMode & { readonly orderList: readonly OrderDeliveryDetails[] }) => ({
      orders: orderList.map(order => addressed(order, mode)),
    }),
  ),
  sendLineItemList: post(
    '/LineItem/UpdateDeliveryDetailList',
    ({ lineItemList = [], ...mode }: KeyMode & { readonly lineItemList?: readonly DeliveryDetails[] }) => ({
      lineItemList: lineItemList.map(item => addressed(item, mode)),
    }),
  ),
}
