import { checkDocumentsBeforeDepart } from '../../documents/invoices/selectors'
import { pickupOrders } from '../../orders/pickupOrders'
import { unheardArrival } from '../../route/unheardArrival'
import { signature } from '../../stopService/beforeLeaving/signature'
import type { Departure, Obstacle } from '../../stopService/departure/departure'
import { paidCredits } from '../../stopService/departure/writes/credits'
import { departStop } from '../../stopService/departure/writes/departStop'
import { documents, invoices } from '../../stopService/departure/writes/documents'
import { newLoans, returnedLoans } from '../../stopService/departure/writes/loans'
import { splitPayments } from '../../stopService/departure/writes/payments'
import { pendingPrintStopPopupActions } from '../../ui/actions'
import { NOTIFICATION_TYPE_ERROR, notice } from '../../ui/notification/actions'

const settlements = [newLoans, returnedLoans, paidCredits]
const papers = [documents, invoices, splitPayments]

/** The driver prints or mails what the customer should have. */
const unprintedDocuments: Obstacle = {
  isInTheWay: state => !checkDocumentsBeforeDepart(state),
  tell: pendingPrintStopPopupActions.showPopUp(),
}

/** The driver has changed quantities since the customer signed for them. */
const missingSignature: Obstacle = {
  isInTheWay: state => signature.isNeeded(state) && !signature.isDone(state),
  tell: notice('stop.signature.changed', NOTIFICATION_TYPE_ERROR),
}

/** What has to be so before a stop can be left, and all that the office hears of it, in this order. */
export const departure: Departure = {
  obstacles: [missingSignature, unprintedDocuments],
  afterwards: [unprintedDocuments],
  writes: [unheardArrival, pickupOrders, departStop, ...settlements, ...papers],
  writesInGroup: [pickupOrders, ...settlements, ...papers],
  settlements,
}
