import { FETCH_DRIVER, RESET_DRIVER_REDUCER_STATE } from '../../driver/actions'
import { hasInvoiceSequence } from '../../driver/invoiceSequence'
import { byKey } from '../../server/answers'
import type { BillingAppliedRule, MobileDocument } from '../../server/operations/documents'
import { createReducer, on, replaceOn } from '../../store/reducer'
import {
  ADD_ORDER_INVOICES,
  CLEAR_SENT_EMAILS,
  CLONE_STOP,
  FETCH_BILLING_APPLIED_RULE,
  FETCH_MOBILE_DOCUMENT_TEMPLATE,
  FETCH_ORGANIZATION_SKU_PRICES_LIST,
  FETCH_SKU_LIST,
  INVOICE_FAILED,
  SELECT_STOP,
  SEND_INVOICE_EMAIL,
  SENT_INVOICE_TO_PRINTER,
  SET_ACTUAL_LOCATION_EMAIL,
  SET_DOCUMENT_FOR_PRINTING,
  SET_LOCATION_LANGUAGE,
  SET_PRE_PRINTED_NUMBER,
  SKIPPED_INVOICE_NUMBER,
} from '../actions'
import type { InvoiceAtPrinter, LanguageOption } from '../actions/documents'
import type { OrderInvoice, Sku, Table } from '../records'
import { pricesBySku, type SkuPrice } from '../skuPrices'

export interface DocumentsState {
  /** The first rule that fits counts. */
  readonly billingAppliedRules: readonly BillingAppliedRule[]
  readonly mobileDocumentTemplates: readonly MobileDocument[]
  /** Products, and their prices, that aren't on the route. */
  readonly skus: Table<Sku>
  readonly skuPrices: Table<SkuPrice>
  /** Printed invoices by order: under its key where orders are addressed by key, else under its id. */
  readonly orderInvoices: Table<OrderInvoice>
  /** The number of the invoice that was printed last. */
  readonly actualOrderInvoice?: string
  /** The number on the next pre-printed form. Its zeros count. */
  readonly prePrintedNumber: string
  /** It was handed to the printer app, which hasn't said yet what came of it. */
  readonly invoiceAtPrinter?: InvoiceAtPrinter
  readonly actualLocationEmail: string
  /** By order: what the invoice said that was sent by e-mail. */
  readonly sentEmails: Table<string | true>
  /** What is about to be printed. */
  readonly document?: object
  readonly locationLanguage?: LanguageOption
}

const initialState: DocumentsState = {
  billingAppliedRules: [],
  mobileDocumentTemplates: [],
  skus: {},
  skuPrices: {},
  orderInvoices: {},
  prePrintedNumber: '00001',
  actualLocationEmail: '',
  sentEmails: {},
}

export const documentsReducer = createReducer(
  initialState,
  replaceOn(FETCH_BILLING_APPLIED_RULE.SUCCEEDED, (state, { data = [] }) => ({
    ...state,
    billingAppliedRules: data,
  })),
  replaceOn(FETCH_MOBILE_DOCUMENT_TEMPLATE.SUCCEEDED, (state, { data = [] }) => ({
    ...state,
    mobileDocumentTemplates: data,
  })),
  replaceOn(FETCH_SKU_LIST.SUCCEEDED, (state, { data }) => ({
    ...state,
    skus: byKey(
      data,
      ({ id }) => id,
      ({ organization, ...sku }): Sku => ({ ...sku, organization: organization?.id }),
    ),
  })),
  replaceOn(FETCH_ORGANIZATION_SKU_PRICES_LIST.SUCCEEDED, (state, { data }) => ({
    ...state,
    skuPrices: pricesBySku(data),
  })),

  on(ADD_ORDER_INVOICES.QUEUED, (state, { args }) => {
    const { orderInvoiceKey, orderId, orderKey, generatedFormId, totalValue, content } = args
    const filedUnder = (args.orderWithKeyEnabled && orderKey) || orderId
    if (filedUnder !== undefined) {
      state.orderInvoices[filedUnder] = {
        ...state.orderInvoices[filedUnder],
        orderInvoiceKey,
        orderId,
        orderKey,
        generatedFormId,
        totalValue,
        content,
        orderInvoiceSource: 'SYSTEM',
      }
    }
    state.actualOrderInvoice = generatedFormId
    state.invoiceAtPrinter = undefined
    if (args.newPrePrintedNumber) state.prePrintedNumber = args.newPrePrintedNumber
  }),
  // By now later invoices may be printed: their numbers stay.
  on(ADD_ORDER_INVOICES.SUCCEEDED, ({ orderInvoices }, { args, data }) => {
    const invoice = args.orderWithKeyEnabled ? undefined : orderInvoices[args.orderId ?? '']
    if (invoice && data?.id) invoice.orderInvoiceId = data.id
  }),
  on(SENT_INVOICE_TO_PRINTER, (state, invoice) => {
    state.invoiceAtPrinter = invoice
  }),
  on(INVOICE_FAILED, state => {
    state.invoiceAtPrinter = undefined
  }),
  on(SKIPPED_INVOICE_NUMBER, state => {
    state.actualOrderInvoice = state.invoiceAtPrinter?.invoice.generatedFormId
    state.invoiceAtPrinter = undefined
  }),
  // From now on the driver's own field says where the numbers go on.
  on(FETCH_DRIVER.SUCCEEDED, (state, { data }) => {
    if (hasInvoiceSequence(data)) state.actualOrderInvoice = undefined
  }),
  on(RESET_DRIVER_REDUCER_STATE, state => {
    state.actualOrderInvoice = undefined
  }),
  on(SET_PRE_PRINTED_NUMBER, (state, number) => {
    state.prePrintedNumber = number
  }),
  on(CLONE_STOP.SUCCEEDED, (state, { data }) => {
    const orderIds = Object.keys(data.entities.orders ?? {})
    for (const [filedUnder, { orderId }] of Object.entries(state.orderInvoices)) {
      if (orderIds.includes(String(orderId))) delete state.orderInvoices[filedUnder]
    }
  }),

  on(SEND_INVOICE_EMAIL.QUEUED, ({ sentEmails }, { args: { orderId, orderKey = '', content } }) => {
    sentEmails[orderId || orderKey] = content ?? true
  }),
  on(CLEAR_SENT_EMAILS, state => {
    state.sentEmails = {}
  }),
  // Typed for this customer, never for the next one.
  on(SELECT_STOP, state => {
    state.actualLocationEmail = ''
  }),
  on(SET_ACTUAL_LOCATION_EMAIL, (state, email = '') => {
    state.actualLocationEmail = email
  }),
  replaceOn(SET_LOCATION_LANGUAGE, (state, option) => ({
    ...state,
    locationLanguage: option,
    document: { ...state.document, locale: option.value },
  })),
  replaceOn(SET_DOCUMENT_FOR_PRINTING, (state, document) => ({ ...state, document })),
)
