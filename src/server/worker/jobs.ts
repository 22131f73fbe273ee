import { SEND_LINE_ITEM_LIST, SEND_ORDER_LIST } from '../../route/actions'
import { type EntityActualsArguments, updateEntityActuals } from '../../stopService/actualQuantities'
import { startItemChecking } from '../../stopService/itemGroups'
import type { Action } from '../../store/action'
import { pushItem } from '../queue/actions'

interface CheckedStop extends EntityActualsArguments {
  /** What was checked goes to the server too. */
  readonly mustQueueData: boolean
  readonly orderWithKeyEnabled: boolean
}

/** What is too much for the thread that draws the screens. */
export const actionJobs = {
  startItemChecking,
  updateEntityActuals(
    { mustQueueData, orderWithKeyEnabled, ...checked }: CheckedStop,
    send: (action: Action) => void,
  ) {
    const { update, deliveryDetails } = updateEntityActuals(checked)
    if (mustQueueData && deliveryDetails.length > 0) {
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
