import { type AnyQueueItem, pushItem, pushMultipleItems } from '../../calls/queue/actions'
import {
  ADD_CONSIGNED_SKU,
  DELIVER_ORDER_INVOICE,
  RESOLVE_CONSIGNED_SKU,
  RESOLVE_PENDING_PAYMENT,
  SEND_DOCUMENT,
} from '../../route/actions'
import type { Id } from '../../route/records'
import { SLOTS } from '../../route/rules/sizes'
import {
  getActiveRouteId,
  getAllLocationPendingPayments,
  getDocumentsStatusById,
  getPendingCreditsStatusById,
  getRawNewConsignedSkus,
  getRawPlannedConsignedSkus,
  getSelectedStop,
  getSelectedStopLocation,
  getSelectedStopOrders,
} from '../../route/selectors'
import type { ConsignedSkuRecord, Table } from '../../server/records'
import type { Action } from '../../store/action'
import type { Now, RootState } from '../../store/state'

// What the driver recorded at the stop beside the delivery is kept on the phone until the stop is left.

type Write = (state: RootState) => readonly Action<AnyQueueItem>[]

type ActualSizes = Pick<ConsignedSkuRecord, 'actualSize1' | 'actualSize2' | 'actualSize3'>
const pickActualSizes = ({ actualSize1, actualSize2, actualSize3 }: ActualSizes) => ({
  actualSize1,
  actualSize2,
  actualSize3,
})
const hasActualSizes = (loan: ActualSizes) => SLOTS.some(slot => Number(loan[`actualSize${slot}`]) > 0)

/** Packaging that was lent here. What was lent at other stops of today goes out from there. */
const newLoans: Write = state => {
  const routeId = getActiveRouteId(state)
  const { id: stopId = 0 } = getSelectedStop(state)
  const { id: locationId } = getSelectedStopLocation(state)
  const loans = Object.values(getRawNewConsignedSkus(state)[stopId] ?? {})
  return loans.filter(hasActualSizes).flatMap(loan => {
    const { sku, dateConsigned = '', size1Alias, size2Alias, size3Alias } = loan
    if (!sku || !locationId || routeId === undefined) return []
    const consignedSku = {
      dateConsigned,
      location: { id: locationId },
      sku: { id: sku },
      ...pickActualSizes(loan),
      ...(size1Alias && { size1Alias: { id: size1Alias } }),
      ...(size2Alias && { size2Alias: { id: size2Alias } }),
      ...(size3Alias && { size3Alias: { id: size3Alias } }),
    }
    return pushItem('addConsignedSku', { routeId, consignedSku }, ADD_CONSIGNED_SKU)
  })
}

/** Tells of a record whether it belongs to the customer at the stop. */
const isOfCustomer = (state: RootState, table: Table<{ readonly location?: Id }>) => {
  const { id: locationId } = getSelectedStopLocation(state)
  return (id: Id) => locationId !== undefined && table[id]?.location === locationId
}

const returnedLoans: Write = state => {
  const isHere = isOfCustomer(state, getRawPlannedConsignedSkus(state))
  return Object.values(state.route.stop.loanConsignedSKUStatusById)
    .filter(loan => isHere(loan.id) && hasActualSizes(loan))
    .map(loan => {
      const { id, amountReceived } = loan
      const consignedSku = { id, amountReceived, ...pickActualSizes(loan) }
      return pushItem('resolveConsignedSku', { consignedSku }, RESOLVE_CONSIGNED_SKU)
    })
}

const paidCredits: Write = state => {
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

/** What the driver said of the documents, as far as they belong to this stop. */
const pickDecided = (statuses: Table<'OK' | 'REMOVED'> = {}, ids: readonly (Id | undefined)[] = []) =>
  ids.flatMap(id => {
    const status = statuses[id ?? '']
    return id && status ? [{ id, delivered: status === 'OK' }] : []
  })

const documents: Write = state =>
  pickDecided(getDocumentsStatusById(state).stopDocument, getSelectedStop(state).stopDocuments).map(
    ({ id, delivered }) => pushItem('sendDocument', { documentId: id, delivered }, SEND_DOCUMENT),
  )

const invoices: Write = state => {
  const ids = getSelectedStopOrders(state)
    .flatMap(({ orderInvoices = [] }) => orderInvoices)
    .map(({ orderInvoiceId, id }) => orderInvoiceId ?? id)
  return pickDecided(getDocumentsStatusById(state).orderInvoice, ids).map(({ id, delivered }) =>
    pushItem('deliverOrderInvoice', { orderInvoiceId: id, delivered }, DELIVER_ORDER_INVOICE),
  )
}

const sendAll =
  (writes: readonly Write[]) =>
  ({ state }: Now) => {
    const items = writes.flatMap(write => write(state))
    return items.length > 0 ? pushMultipleItems(items) : undefined
  }

/** Loans and debts are settled with the customer, whether or not the goods were delivered … */
const settlements = [newLoans, returnedLoans, paidCredits]
export const sendSettlements = sendAll(settlements)
/** … and the rest belongs to goods that were. */
export const sendAllRecorded = sendAll([...settlements, documents, invoices])
