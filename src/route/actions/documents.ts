import { createPlainActions } from '../../fragments/plainActions'
import type { LAUNCH_FUNCTION, LAUNCHER, PhoneCallArgs, PhoneCallData } from '../../platform/phone/calls'
import { createAnswers } from '../../server/callSet'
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
