import { createSelector } from 'reselect'
import { getAllowDocumentsByDriver } from '../../configuration/selectors'
import { getName } from '../../driver/selectors'
import { getLocale } from '../../i18n/selectors'
import { getAllPaymentMethods, getPaymentMethodsChangedToOrder } from '../../route/paymentMethod/selectors'
import {
  getActiveRoute,
  getActiveRouteOrigin,
  getAllImplicitSkus,
  getDocumentBillingAppliedRules,
  getOrderInvoices,
  getSelectedStop,
  getSelectedStopLineItems,
  getSelectedStopOrders,
  getSentEmails,
  getSkusPricesForAllSkus,
} from '../../route/selectors'
import type { Id, Table } from '../../server/records'
import type { RootState } from '../../store/state'
import { pickByIds } from '../../util/collections'
import { createInvoice, type InvoiceDocument } from './createInvoice'

const byId = <Item extends { readonly id: Id }>(items: readonly Item[]): Table<Item> =>
  Object.fromEntries(items.map(item => [item.id, item]))

/** The bills and credit notes of the selected stop, one for each order that the office wants one for. */
export const generateInvoiceBill = createSelector(
  [
    getSelectedStop,
    getSelectedStopOrders,
    getSelectedStopLineItems,
    getSkusPricesForAllSkus,
    getAllPaymentMethods,
    getDocumentBillingAppliedRules,
    getName,
    getAllImplicitSkus,
    getActiveRouteOrigin,
    getLocale,
    getActiveRoute,
    getPaymentMethodsChangedToOrder,
  ],
  (
    stop,
    ordersOfStop,
    lineItemsOfStop,
    skusPrices,
    paymentMethods,
    billingAppliedRules,
    driverName,
    getAllImplicitSkus,
    routeOrigin,
    driverLocale,
    activeRoute,
    paymentMethodsChangedToOrder,
  ): readonly InvoiceDocument[] => {
    const orders = byId(ordersOfStop)
    const sources = {
      stop,
      orders,
      lineItems: byId(lineItemsOfStop),
      skusPrices,
      paymentMethods,
      billingAppliedRules,
      driverName,
      getAllImplicitSkus,
      routeOrigin,
      driverLocale,
      activeRoute,
      paymentMethodsChangedToOrder,
    }
    // Stops that are visited together may name an order twice.
    return pickByIds(orders, [...new Set(stop.orders)]).flatMap(order => createInvoice(order, sources) ?? [])
  },
)

/** What a document is known by: its order's id, or its key where the server finds orders by that. */
interface Marked {
  readonly id?: Id
  readonly key?: string
}
const markOf = <Mark>(marks: Table<Mark>, { id, key }: Marked): Mark | undefined =>
  marks[id ?? ''] ?? marks[key ?? '']

export const isDocumentPrinted = (state: RootState, document: Marked): boolean =>
  markOf(getOrderInvoices(state), document) !== undefined
export const isDocumentSent = (state: RootState, document: Marked): boolean =>
  markOf(getSentEmails(state), document) !== undefined

export const hasDocumentsNotPrintedOrNotSent = (state: RootState): boolean =>
  generateInvoiceBill(state).some(
    ({ data }) => !isDocumentPrinted(state, data) && !isDocumentSent(state, data),
  )

/** Whether the customer has all the paper that the driver owes them. */
export const checkDocumentsBeforeDepart = (state: RootState): boolean =>
  !getAllowDocumentsByDriver(state) || !hasDocumentsNotPrintedOrNotSent(state)
