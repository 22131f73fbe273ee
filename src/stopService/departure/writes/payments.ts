import { pushItem } from '../../../calls/queue/actions'
import { SEND_ORDER_LIST } from '../../../route/actions'
import { getDay } from '../../../route/paymentMethod/dueDate'
import { getSplitPayments } from '../../../route/paymentMethod/selectors'
import {
  getOrderPaymentsOfTypeDebitFromSelectedStop,
  getSelectedStopDebitOrders,
} from '../../../route/selectors'
import type { OrderPaymentRecord } from '../../../server/records'
import { orderWithKeyEnabled } from '../../../session/featureToggle/selectors'
import type { StopWrite } from '../departure'

function toSent(
  { amount, documentKey = '', paymentMethod, dueDate, bank }: OrderPaymentRecord,
  index: number,
): OrderPaymentRecord {
  const day = getDay(dueDate)
  return {
    amount,
    sequence: index + 1,
    documentKey,
    ...(paymentMethod && { paymentMethod: { id: paymentMethod.id } }),
    ...(day && { dueDate: day }),
    ...(bank && { bank: { id: bank.id } }),
  }
}

/** How the driver had orders paid, where it's not as the office had planned. */
export const splitPayments: StopWrite = state => {
  const changes = getOrderPaymentsOfTypeDebitFromSelectedStop(state)
  const orderList = getSelectedStopDebitOrders(state).flatMap(({ id, key }) => {
    const { orderPayments = [] } = changes[id] ?? {}
    const method = orderPayments[0]?.paymentMethod
    if (!method) return []
    return {
      id,
      key,
      paymentMethod: { id: method.id },
      ...(id in getSplitPayments(state) && {
        orderPayments: orderPayments.filter(({ amount }) => amount).map(toSent),
      }),
    }
  })
  const args = { orderList, orderWithKeyEnabled: orderWithKeyEnabled(state) }
  return orderList.length > 0 ? [pushItem('sendOrderList', args, SEND_ORDER_LIST)] : []
}
