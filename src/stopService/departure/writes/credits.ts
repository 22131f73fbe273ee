import { pushItem } from '../../../calls/queue/actions'
import { RESOLVE_PENDING_PAYMENT } from '../../../route/actions'
import { getAllLocationPendingPayments, getPendingCreditsStatusById } from '../../../route/selectors'
import type { StopWrite } from '../departure'
import { isOfCustomer } from './isOfCustomer'

export const paidCredits: StopWrite = state => {
  const isHere = isOfCustomer(state, getAllLocationPendingPayments(state))
  return Object.values(getPendingCreditsStatusById(state))
    .filter(({ transactionId, amountPayed }) => isHere(transactionId) && amountPayed)
    .map(({ transactionId, amountPayed, paymentMethod, paymentDocument }) => {
      const payment = {
        paymentID: transactionId,
        amountPayed,
        ...(paymentMethod && { paymentMethod: { id: paymentMethod } }),
        ...(paymentDocument && { paymentDocument }),
      }
      return pushItem('resolvePendingPayment', payment, RESOLVE_PENDING_PAYMENT)
    })
}
