import { pushItem, pushMultipleItems } from '../calls/queue/actions'
import { ADD_ORDER, SEND_LINE_ITEM_LIST, SEND_ORDER_LIST } from '../route/actions'
import { isMadeOfActualSizes } from '../route/entities/phoneRecords'
import { asPlanned } from '../route/entities/quantitiesAtStops'
import { orderTakesEffect } from '../route/orderTakesEffect'
import { pickSizes } from '../route/rules/sizes'
import { isGivenUp } from '../route/rules/stopStatus'
import { getRawStops } from '../route/selectors'
import type { NewOrder } from '../server/operations/orders'
import type { Id, Sizes } from '../server/records'
import { type ActionOf, is } from '../store/action'
import type { Now } from '../store/state'
import { every, type Routine } from '../store/watch'
import { popNavigation } from '../ui/actions'
import { NOTIFICATION_TYPE_POSITIVE, notice } from '../ui/notification/actions'
import { isOnPage } from '../ui/selectors'

interface Created extends Sizes {
  readonly id?: Id
  readonly key?: string
}
interface CreatedOrder {
  readonly orders: readonly Created[]
  readonly lineItems: readonly Created[]
}

type NewOrderEvent = ActionOf<typeof ADD_ORDER.QUEUED | typeof ADD_ORDER.SUCCEEDED>

const asDone = (record: Sizes) => pickSizes(record, ['actualSize', 'actualPickupSize'])

/** The goods of a new order change hands at once. */
export function reportQuantities(
  order: NewOrder,
  orderWithKeyEnabled = false,
  { orders, lineItems }: CreatedOrder = { orders: [order], lineItems: order.lineItems },
) {
  const getSizes = isMadeOfActualSizes(order) ? asDone : asPlanned
  const toDetails = (record: Created) => ({ id: record.id, key: record.key, ...getSizes(record) })
  return [
    pushItem(
      'sendLineItemList',
      { lineItemList: lineItems.map(toDetails), orderWithKeyEnabled },
      SEND_LINE_ITEM_LIST,
    ),
    pushItem('sendOrderList', { orderList: orders.map(toDetails), orderWithKeyEnabled }, SEND_ORDER_LIST),
  ]
}

const reportNewOrder =
  (event: NewOrderEvent) =>
  ({ state }: Now) => {
    const { order, orderWithKeyEnabled, isReported, stopKey } = event.payload.args
    if (!orderTakesEffect(event) || isReported) return
    // Meanwhile the driver may have taken all of it back.
    if (isGivenUp(Object.values(getRawStops(state)).find(({ key }) => key === stopKey))) return
    const created = is(event, ADD_ORDER.SUCCEEDED)
      ? {
          orders: Object.values(event.payload.data.entities.orders ?? {}),
          lineItems: Object.values(event.payload.data.entities.lineItems ?? {}),
        }
      : undefined
    if ((created ?? order).lineItems.length === 0) return
    return pushMultipleItems(reportQuantities(order, orderWithKeyEnabled, created))
  }

/** The page on which the order was made has done its work. The driver may have left it before the answer came. */
const leavePage =
  (event: NewOrderEvent) =>
  ({ state }: Now) =>
    orderTakesEffect(event) && !event.payload.args.keepInPage && isOnPage(state, 'AddOrderPage')
      ? [popNavigation(), notice('driver.new.order.taken', NOTIFICATION_TYPE_POSITIVE)]
      : undefined

export const newOrderRoutine = [
  every([ADD_ORDER.QUEUED, ADD_ORDER.SUCCEEDED], reportNewOrder),
  every([ADD_ORDER.QUEUED, ADD_ORDER.SUCCEEDED], leavePage),
] satisfies Routine
