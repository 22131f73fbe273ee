import { pushItem } from '../../../calls/queue/actions'
import { DELIVER_ORDER_INVOICE, SEND_DOCUMENT } from '../../../route/actions'
import type { Id } from '../../../route/records'
import { getDocumentsStatusById, getSelectedStop, getSelectedStopOrders } from '../../../route/selectors'
import type { Table } from '../../../server/records'
import type { StopWrite } from '../departure'

/** What the driver said of the documents, as far as they belong to this stop. */
const pickDecided = (statuses: Table<'OK' | 'REMOVED'> = {}, ids: readonly (Id | undefined)[] = []) =>
  ids.flatMap(id => {
    const status = statuses[id ?? '']
    return id && status ? [{ id, delivered: status === 'OK' }] : []
  })

export const documents: StopWrite = state =>
  pickDecided(getDocumentsStatusById(state).stopDocument, getSelectedStop(state).stopDocuments).map(
    ({ id, delivered }) => pushItem('sendDocument', { documentId: id, delivered }, SEND_DOCUMENT),
  )

export const invoices: StopWrite = state => {
  const ids = getSelectedStopOrders(state)
    .flatMap(({ orderInvoices = [] }) => orderInvoices)
    .map(({ orderInvoiceId, id }) => orderInvoiceId ?? id)
  return pickDecided(getDocumentsStatusById(state).orderInvoice, ids).map(({ id, delivered }) =>
    pushItem('deliverOrderInvoice', { orderInvoiceId: id, delivered }, DELIVER_ORDER_INVOICE),
  )
}
