import { createPlainActions } from '../../fragments/plainActions'
import type { LAUNCH_FUNCTION, LAUNCHER, PhoneCallArgs, PhoneCallData } from '../../platform/phone/calls'
import type { ArgsOf } from '../../server/callServer'
import { createAnswers } from '../../server/callSet'
import type { PayloadOf } from '../../store/action'
import { createRequestActionSet } from '../../store/requestActionSet'

export interface LanguageOption {
  readonly value: string
  readonly label?: string
}

const answers = createAnswers('documents')
const define = createPlainActions('documents')

interface KeyMode {
  /** The server finds orders by their keys, so a queued write needn't wait for an id: it counts at once. */
  readonly orderWithKeyEnabled?: boolean
}
export const ADD_ORDER_INVOICES = answers<
  'ADD_ORDER_INVOICES',
  KeyMode & {
    readonly orderInvoiceKey?: string
    /** The number that the next pre-printed form has. */
    readonly newPrePrintedNumber?: string
  }
>('ADD_ORDER_INVOICES')
export const DELIVER_ORDER_INVOICE = answers('DELIVER_ORDER_INVOICE')
export const SEND_INVOICE_EMAIL = answers<'SEND_INVOICE_EMAIL', KeyMode & { readonly invoiceKey?: string }>(
  'SEND_INVOICE_EMAIL',
)

export const FETCH_BILLING_APPLIED_RULE = answers('FETCH_BILLING_APPLIED_RULE')
export const FETCH_MOBILE_DOCUMENT_TEMPLATE = answers('FETCH_MOBILE_DOCUMENT_TEMPLATE')
export const FETCH_SKU_LIST = answers('FETCH_SKU_LIST')
export const FETCH_ORGANIZATION_SKU_PRICES_LIST = answers('FETCH_ORGANIZATION_SKU_PRICES_LIST')

type Printing = PhoneCallArgs<typeof LAUNCHER, typeof LAUNCH_FUNCTION>
type Printed = PhoneCallData<typeof LAUNCHER, typeof LAUNCH_FUNCTION>
/** Both are answered by the printer app. */
export const PRINT_DOCUMENT = createRequestActionSet<Printing, Printed>('documents', 'PRINT_DOCUMENT')
export const PRINT_STOCK_AT_ROUTE_END = createRequestActionSet<Printing, Printed>(
  'documents',
  'PRINT_STOCK_AT_ROUTE_END',
)

/** What the office hears of an invoice once it's on paper. Its number is taken when it goes to the printer. */
export interface InvoiceAtPrinter {
  readonly invoice: Omit<PayloadOf<typeof ADD_ORDER_INVOICES.QUEUED>['args'], 'queueId'>
  /** The driver's own numbers go on. */
  readonly sequence?: ArgsOf<'updateDriverSequence'>
}
/** The driver has put the form into the printer. */
export const [PRINT_INVOICE, printInvoice] = define('PRINT_INVOICE')
export const [SENT_INVOICE_TO_PRINTER, sentInvoiceToPrinter] = define(
  'SENT_INVOICE_TO_PRINTER',
  (invoice: InvoiceAtPrinter) => invoice,
)
/** The printer says that nothing came of it: its number is still free. */
export const [INVOICE_FAILED, invoiceFailed] = define('INVOICE_FAILED')
/** Nobody knows what the printer did with it, and there's no paper: its number isn't given again. */
export const [SKIPPED_INVOICE_NUMBER, skippedInvoiceNumber] = define('SKIPPED_INVOICE_NUMBER')

export const [PREPARE_INVOICE_EMAIL_TO_SEND, prepareInvoiceEmailToSend] = define(
  'PREPARE_INVOICE_EMAIL_TO_SEND',
)
export const [SET_PRE_PRINTED_NUMBER, setPrePrintedNumber] = define(
  'SET_PRE_PRINTED_NUMBER',
  (number: string) => number,
)
export const [SET_DOCUMENT_FOR_PRINTING, setDocumentForPrinting] = define(
  'SET_DOCUMENT_FOR_PRINTING',
  (document: object) => document,
)
export const [SET_ACTUAL_LOCATION_EMAIL, setActualLocationEmail] = define(
  'SET_ACTUAL_LOCATION_EMAIL',
  (email?: string) => email,
)
export const [SET_LOCATION_LANGUAGE, setLocationLanguage] = define(
  'SET_LOCATION_LANGUAGE',
  (option: LanguageOption) => option,
)
/** Forgets to which orders' customers an invoice was sent. */
export const [CLEAR_SENT_EMAILS, clearSentEmails] = define('CLEAR_SENT_EMAILS')
