import { pushItem, pushMultipleItems } from '../calls/queue/actions'
import { ADD_ORDER, SEND_LINE_ITEM_LIST, SEND_ORDER_LIST } from '../route/actions'
import { isMadeOfActualSizes } from '../route/entities/phoneRecords'
import { asPlanned } from '../route/entities/quantitiesAtStops'
import { orderTakesEffect } from '../route/orderTakesEffect'
import { mapSizes } from '../route/rules/sizes'
import type { Id, Sizes } from '../server/records'
import { type ActionOf, is } from '../store/action'
import { every, type Routine } from '../store/watch'
import { popNavigation } from '../ui/actions'

interface Created extends Sizes {
  readonly id?: Id
  readonly key?: string
}

type NewOrderEvent = ActionOf<typeof ADD_ORDER.QUEUED | typeof ADD_ORDER.SUCCEEDED>

const asDone = (record: Sizes) =>
  mapSizes(['actualSize', 'actualPickupSize'], (kind, slot) => record[`${kind}${slot}`])

/** The goods of a new order change hands at once. */
function reportNewOrder(event: NewOrderEvent) {
  if (!orderTakesEffect(event)) return
  const { order, orderWithKeyEnabled } = event.payload.args
  const { orders, lineItems }: { orders: readonly Created[]; lineItems: readonly Created[] } = is(
    event,
    ADD_ORDER.SUCCEEDED,
  )
    ? {
        orders: Object.values(event.payload.data.entities.orders ?? {}),
        lineItems: Object.values(event.payload.data.entities.lineItems ?? {}),
      }
    : { orders: [order], lineItems: order.lineItems }
  if (lineItems.length === 0) return
  const getSizes = isMadeOfActualSizes(order) ? asDone : asPlanned
  const toDetails = (record: Created) => ({ id: record.id, key: record.key, ...getSizes(record) })
  return pushMultipleItems([
    pushItem(
      'sendLineItemList',
      { lineItemList: lineItems.map(toDetails), orderWithKeyEnabled },
      SEND_LINE_ITEM_LIST,
    ),
    pushItem('sendOrderList', { orderList: orders.map(toDetails), orderWithKeyEnabled }, SEND_ORDER_LIST),
  ])
}

/** The page on which the order was made has done its work. */
const leavePage = (event: NewOrderEvent) =>
  orderTakesEffect(event) && !event.payload.args.keepInPage ? popNavigation() : undefined

export const newOrderRoutine = [
  every([ADD_ORDER.QUEUED, ADD_ORDER.SUCCEEDED], reportNewOrder),
  every([ADD_ORDER.QUEUED, ADD_ORDER.SUCCEEDED], leavePage),
] satisfies Routine
