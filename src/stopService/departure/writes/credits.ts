import { pushItem } from '../../../calls/queue/actions'
import { RESOLVE_PENDING_PAYMENT } from '../../../route/actions'
import type { RecordOf } from '../../../route/records'
import {
  getAllLocationPendingPayments,
  getPendingCreditsStatusById,
  getPendingStops,
} from '../../../route/selectors'
import type { RootState } from '../../../store/state'
import type { StopWrite } from '../departure'
import { isOfCustomer } from './isOfCustomer'

/** The office has ended the visit while the customer paid: nobody leaves that any more, so the next departure tells. */
const isLeftOver = (state: RootState, credit: RecordOf<'locationPendingPayments'> | undefined) =>
  credit !== undefined &&
  !credit.amountPayed &&
  getPendingStops(state).every(({ location }) => location?.id !== credit.location)

/** The amount is all that was paid today. The same isn't told again, unless it was paid anew: perhaps by check. */
export const paidCredits: StopWrite = state => {
  const credits = getAllLocationPendingPayments(state)
  const isHere = isOfCustomer(state, credits)
  return Object.values(getPendingCreditsStatusById(state))
    .filter(
      ({ transactionId, amountPayed, isPaidAnew }) =>
        (isHere(transactionId) || isLeftOver(state, credits[transactionId])) &&
        (amountPayed !== (credits[transactionId]?.amountPayed ?? 0) || (isPaidAnew && amountPayed > 0)),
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
