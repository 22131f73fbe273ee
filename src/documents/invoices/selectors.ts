import { createSelector, createStructuredSelector } from 'reselect'
import { getAllowDocumentsByDriver } from '../../configuration/selectors'
import { getName } from '../../driver/selectors'
import { getLocale } from '../../i18n/selectors'
import { getAllPaymentMethods, getPaymentMethodsChangedToOrder } from '../../route/paymentMethod/selectors'
import type { OrderInvoice } from '../../route/records'
import { pickSizes, SIZE_KEY_PREFIXES } from '../../route/rules/sizes'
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
import type { PricedOrder } from '../../route/selectors/orders/priceStop'
import { byId } from '../../server/answers'
import type { Id, Sizes, Table } from '../../server/records'
import type { RootState } from '../../store/state'
import { pickByIds } from '../../util/collections'
import { createInvoice, type InvoiceDocument } from './createInvoice'
import type { InvoiceSources } from './sources'

const getSources: (state: RootState) => InvoiceSources = createStructuredSelector({
  stop: getSelectedStop,
  orders: createSelector([getSelectedStopOrders], byId),
  lineItems: createSelector([getSelectedStopLineItems], byId),
  skusPrices: getSkusPricesForAllSkus,
  paymentMethods: getAllPaymentMethods,
  billingAppliedRules: getDocumentBillingAppliedRules,
  driverName: getName,
  getAllImplicitSkus,
  routeOrigin: getActiveRouteOrigin,
  driverLocale: getLocale,
  activeRoute: getActiveRoute,
  paymentMethodsChangedToOrder: getPaymentMethodsChangedToOrder,
})

/** The bills and notes of the selected stop, one for each order that the office wants one for. */
export const generateInvoiceBill = createSelector([getSources], (sources): readonly InvoiceDocument[] => {
  const { stop, orders } = sources
  // What is brought again has its paper at the second visit.
  if (stop.redeliveryStop) return []
  // Stops that are visited together may name an order twice.
  return pickByIds(orders, [...new Set(stop.orders)]).flatMap(order => createInvoice(order, sources) ?? [])
})

const LISTS = ['deliveredItems', 'deliveredImplicits', 'returnedItems', 'returnedImplicits'] as const
/** The rows of a bill for missing cargo name no line item. */
type Rows = readonly { readonly lineItem?: Sizes }[]
interface Content extends Partial<Record<'skuList' | (typeof LISTS)[number], Rows>> {
  readonly billTotal?: unknown
  readonly isDeliveryNote?: boolean
  readonly order?: Sizes
}

/** What a document is known by: its order's id, or its key where the server finds orders by that. */
interface Marked extends Content {
  readonly id?: Id
  readonly key?: string
  readonly order?: Sizes & Pick<PricedOrder, 'orderInvoices'>
}
const markOf = <Mark>(marks: Table<Mark>, { id, key }: Marked): Mark | undefined =>
  marks[id ?? ''] ?? marks[key ?? '']

/**
 * What a document says, by which paper is compared: its total and what is missing, as that may be a gift. On a delivery
 * note, or without prices, it's how much there is of all.
 */
export function getContent({
  billTotal,
  isDeliveryNote,
  order = {},
  skuList = [],
  ...lists
}: Content): string {
  const itemsOf = (rows: Rows) => rows.map(({ lineItem = {} }) => lineItem)
  const items =
    Number(billTotal) && !isDeliveryNote
      ? itemsOf(skuList)
      : [order, ...itemsOf(LISTS.flatMap(list => lists[list] ?? []))]
  const sizes = items.map(item => pickSizes(item, SIZE_KEY_PREFIXES))
  return JSON.stringify([billTotal, ...sizes.map(Object.values)])
}

/** Another phone may have printed one: then the office knows. Older ones no longer say what is due. */
const findPrinted = (state: RootState, document: Marked): OrderInvoice | undefined =>
  markOf(getOrderInvoices(state), document) ??
  document.order?.orderInvoices?.findLast(({ orderInvoiceSource }) => orderInvoiceSource === 'SYSTEM')

/** Paper that the customer has counts as long as it says what the document does now: quantities may change later. */
export function isDocumentPrinted(state: RootState, document: Marked): boolean {
  const { content, totalValue } = findPrinted(state, document) ?? {}
  return content ? content === getContent(document) : Number(totalValue) === Number(document.billTotal ?? 0)
}
export function isDocumentSent(state: RootState, document: Marked): boolean {
  const sent = markOf(getSentEmails(state), document)
  return sent === true || sent === getContent(document)
}

const hasDocumentsNotPrintedOrNotSent = (state: RootState): boolean =>
  generateInvoiceBill(state).some(
    ({ data }) => !isDocumentPrinted(state, data) && !isDocumentSent(state, data),
  )

/** Whether the customer has all the paper that the driver owes them. */
export const checkDocumentsBeforeDepart = (state: RootState): boolean =>
  !getAllowDocumentsByDriver(state) || !hasDocumentsNotPrintedOrNotSent(state)
