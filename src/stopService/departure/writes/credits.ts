import { pushItem } from '../../../calls/queue/actions'
import { RESOLVE_PENDING_PAYMENT } from '../../../route/actions'
import { getAllLocationPendingPayments, getPendingCreditsStatusById } from '../../../route/selectors'
import type { StopWrite } from '../departure'
import { isOfCustomer } from './isOfCustomer'

/** The amount is all that was paid today: what the office knows already isn't told again. */
export const paidCredits: StopWrite = state => {
  const credits = getAllLocationPendingPayments(state)
  const isHere = isOfCustomer(state, credits)
  return Object.values(getPendingCreditsStatusById(state))
    .filter(
      ({ transactionId, amountPayed }) =>
        isHere(transactionId) && amountPayed !== (credits[transactionId]?.amountPayed ?? 0),
    )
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
