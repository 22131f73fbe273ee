import { createSelector } from 'reselect'
import type { RootState } from '../../../store/state'
import { pickByIds } from '../../../util/collections'
import { getSelectedStopOrders } from '../orders/pricedOrders'
import { getSelectedStop } from '../stops/selectedStop'
import { getDocumentsStatusById } from '../tables/stopFields'
import { getAllStopDocuments } from '../tables/tables'

/** Papers that the driver hands over: those planned for the stop, then the invoices that the server knows. */
export const getSelectedStopDocuments = createSelector(
  [getSelectedStop, getAllStopDocuments, getSelectedStopOrders, getDocumentsStatusById],
  ({ stopDocuments }, allDocuments, orders, { stopDocument = {}, orderInvoice = {} }) => [
    ...pickByIds(allDocuments, stopDocuments).map(document => ({
      ...document,
      kind: 'stopDocument' as const,
      status: stopDocument[document.id],
    })),
    ...orders
      .flatMap(({ orderInvoices = [] }) => orderInvoices)
      .flatMap(invoice => {
        const { orderInvoiceId: id } = invoice
        return id ? { ...invoice, id, kind: 'orderInvoice' as const, status: orderInvoice[id] } : []
      }),
  ],
)
export const hasDocumentsInSelectedStop = (state: RootState): boolean =>
  getSelectedStopDocuments(state).length > 0
