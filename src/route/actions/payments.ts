import { createPlainActions } from '../../fragments/plainActions'
import { createAnswers } from '../../server/callSet'
import type { OrderPaymentRecord } from '../../server/records'
import type { ItemCheckingRow, ItemEdit } from '../itemChecking/rows'
import type { Id } from '../records'

// How the customer pays, for today's orders and for earlier ones.

const answers = createAnswers('stop')
const define = createPlainActions('stop')

/** What the driver says on the page where payments are typed. */
export interface PaymentPageData {
  /** Only this one is paid, and not all of the stop. */
  readonly orderId?: Id
  readonly orderPayments?: readonly OrderPaymentRecord[]
}

/** An edit that changes an order's total, and waits until the payments fit it again. */
export interface NewPrices {
  readonly newOrderTotalPrice: number
  readonly lineItems: readonly { readonly lineItemId: Id; readonly newLineItemTotalPrice: number }[]
  readonly item: ItemCheckingRow
  readonly validation: ItemEdit
}

export const [SAVE_NEW_PRICES_DATA, saveNewPricesData] = define(
  'SAVE_NEW_PRICES_DATA',
  (prices: NewPrices & { readonly orderId: Id }) => prices,
)
export const [REMOVE_NEW_PRICES_FROM_ORDER, removeNewPricesFromOrder] = define(
  'REMOVE_NEW_PRICES_FROM_ORDER',
  (orderId: Id) => ({ orderId }),
)
export const [SET_DATA_TO_SHOW_MULTIPLE_PAYMENT_METHOD_PAGE, setDataToShowMultiplePaymentMethodPage] = define(
  'SET_DATA_TO_SHOW_MULTIPLE_PAYMENT_METHOD_PAGE',
  (data: PaymentPageData) => data,
)
/** `sequence` counts from 1. */
export const [UPDATE_PAYMENT_DOCUMENT_TO_ORDER, updatePaymentDocumentToOrder] = define(
  'UPDATE_PAYMENT_DOCUMENT_TO_ORDER',
  (sequence: number, value: string) => ({ sequence, value }),
)
export const [RESET_DATA_TO_CHANGE_PAYMENTS, resetDataToChangePayments] = define(
  'RESET_DATA_TO_CHANGE_PAYMENTS',
)
export const [PAY_PENDING_CREDIT, payPendingCredit] = define(
  'PAY_PENDING_CREDIT',
  (transactionId: Id, amountPayed: number, paymentMethod?: Id, paymentDocument?: string) => ({
    transactionId,
    amountPayed,
    paymentMethod,
    paymentDocument,
  }),
)
export const RESOLVE_PENDING_PAYMENT = answers('RESOLVE_PENDING_PAYMENT')
