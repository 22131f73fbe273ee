import { pickupOrders } from '../../orders/pickupOrders'
import type { Departure } from '../../stopService/departure/departure'
import { paidCredits } from '../../stopService/departure/writes/credits'
import { departStop } from '../../stopService/departure/writes/departStop'
import { documents, invoices } from '../../stopService/departure/writes/documents'
import { newLoans, returnedLoans } from '../../stopService/departure/writes/loans'

const settlements = [newLoans, returnedLoans, paidCredits]

/** What has to be so before a stop can be left, and all that the office hears of it, in this order. */
export const departure: Departure = {
  obstacles: [],
  writes: [pickupOrders, departStop, ...settlements, documents, invoices],
  settlements,
}
