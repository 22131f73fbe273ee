import { pushItem } from '../../calls/queue/actions'
import type { Action } from '../../store/action'
import type { CheckedStop } from '../actions'
import { SEND_LINE_ITEM_LIST, SEND_ORDER_LIST } from '../actions'
import { updateEntityActuals } from '../itemChecking/actualQuantities'
import { startItemChecking } from '../itemChecking/itemGroups'
import { integrationDeliverOrder } from './integrationDeliverOrder'

/** What is too much for the thread that draws the screens. */
export const actionJobs = {
  startItemChecking,
  integrationDeliverOrder,
  updateEntityActuals({ orderWithKeyEnabled, ...checked }: CheckedStop, send: (action: Action) => void) {
    const { update, deliveryDetails } = updateEntityActuals(checked)
    if (checked.mustQueueData && deliveryDetails.length > 0) {
      send(
        checked.detailLevel === 'ORDER'
          ? pushItem('sendOrderList', { orderList: deliveryDetails, orderWithKeyEnabled }, SEND_ORDER_LIST)
          : pushItem(
              'sendLineItemList',
              { lineItemList: deliveryDetails, orderWithKeyEnabled },
              SEND_LINE_ITEM_LIST,
            ),
      )
    }
    return update
  },
}

export type ActionJobs = typeof actionJobs
