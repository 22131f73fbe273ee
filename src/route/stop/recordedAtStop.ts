import { type Case, on, replaceOn } from '../../store/reducer'
import {
  ADDED_CONSIGNED_SKU_TO_CART,
  CANCEL_DOCUMENT_DELIVERY,
  CHANGE_FEEDBACK_COMMENT,
  CLEAR_SIGNATURE,
  DELIVER_ITEMS,
  MISSED_CONSIGNED_SKU,
  PAY_PENDING_CREDIT,
  RATE_DRIVER,
  RECEIVED_CONSIGNED_SKU,
  REMOVE_NEW_PRICES_FROM_ORDER,
  RESET_DATA_TO_CHANGE_PAYMENTS,
  RESOLVE_CONSIGNED_SKU,
  RESOLVE_PENDING_PAYMENT,
  SAVE_NEW_PRICES_DATA,
  SELECT_CONSIGNED_SKU,
  SELECT_DOCUMENT_DELIVERY,
  SELECT_DOCUMENT_UNDELIVERY,
  SELECT_STOP,
  SEND_STOP_SIGNATURE,
  SET_CONSIGNED_SKU_CART,
  SET_DATA_TO_SHOW_MULTIPLE_PAYMENT_METHOD_PAGE,
  SET_SELECTED_CONSIGNEE,
  SET_SELECTED_CONSIGNEE_AS_OLD,
  TOGGLE_IS_NEW_SKU_LOAN_CONFIRMED,
  UPDATE_PAYMENT_DOCUMENT_TO_ORDER,
} from '../actions'
import type { ConsignedSkuInWork } from '../records'
import type { StopState } from './state'

const hasQuantity = (consignedSku: ConsignedSkuInWork) =>
  Object.entries(consignedSku).some(([field, value]) => field.includes('Size') && Number(value) > 0)

/** What the driver records at a stop beside its items: documents, loans, credits, payments and the signature. */
export const recordedCases: readonly Case<StopState>[] = [
  on(DELIVER_ITEMS, ({ deliveredItemsByStopId }, stopId) => {
    deliveredItemsByStopId[stopId] = true
  }),

  on(SELECT_DOCUMENT_DELIVERY, ({ documentsStatusById: status }, { type, documentItem }) => {
    status[type] = { ...status[type], [documentItem]: 'OK' }
  }),
  on(CANCEL_DOCUMENT_DELIVERY, ({ documentsStatusById: status }, { type, documentItem }) => {
    status[type] = { ...status[type], [documentItem]: 'REMOVED' }
  }),
  on(SELECT_DOCUMENT_UNDELIVERY, ({ documentsStatusById: status }, { type, documentItem }) => {
    delete status[type]?.[documentItem]
  }),

  on(SELECT_CONSIGNED_SKU, (stop, { consignedSku, isRecovering }) => {
    stop.selectedConsignedSku = { ...consignedSku, isRecovering }
  }),
  on(ADDED_CONSIGNED_SKU_TO_CART, ({ consignedSkuCart }, { consignedSku, values }) => {
    const entry = { ...consignedSku, ...values }
    if (hasQuantity(entry)) consignedSkuCart[entry.id] = entry
    else delete consignedSkuCart[entry.id]
  }),
  on(SET_CONSIGNED_SKU_CART, (stop, { data }) => {
    stop.consignedSkuCart = data
  }),
  on(TOGGLE_IS_NEW_SKU_LOAN_CONFIRMED, (stop, isConfirmed) => {
    stop.isNewSkuLoanConfirmed = isConfirmed ?? !stop.isNewSkuLoanConfirmed
  }),
  on(RECEIVED_CONSIGNED_SKU, ({ loanConsignedSKUStatusById: loans }, loan) => {
    loans[loan.id] = { ...loans[loan.id], ...loan }
  }),
  on(MISSED_CONSIGNED_SKU, ({ loanConsignedSKUStatusById: loans }, loan) => {
    loans[loan.id] = { ...loans[loan.id], ...loan, actualSize1: 0, actualSize2: 0, actualSize3: 0 }
  }),
  on(PAY_PENDING_CREDIT, ({ pendingCreditsStatusById: credits }, payment) => {
    const isPaidAnew = payment.amountPayed === 0 || credits[payment.transactionId]?.isPaidAnew
    credits[payment.transactionId] = { ...payment, isPaidAnew }
  }),
  // What is on its way to the server stands in the tables, and isn't sent again from the next stop.
  on(RESOLVE_CONSIGNED_SKU.QUEUED, (stop, { args }) => {
    delete stop.loanConsignedSKUStatusById[args.consignedSku.id]
  }),
  on(RESOLVE_PENDING_PAYMENT.QUEUED, (stop, { args }) => {
    delete stop.pendingCreditsStatusById[args.paymentID]
  }),

  replaceOn(SET_DATA_TO_SHOW_MULTIPLE_PAYMENT_METHOD_PAGE, (stop, data) => ({
    ...stop,
    dataToChangePaymentMethods: data,
  })),
  on(UPDATE_PAYMENT_DOCUMENT_TO_ORDER, ({ dataToChangePaymentMethods: page }, { sequence, value }) => {
    const payment = page.orderPayments?.[sequence - 1]
    if (payment) payment.documentKey = value
  }),
  // What is typed there belongs to one stop, and so do the edits that wait for it.
  on([RESET_DATA_TO_CHANGE_PAYMENTS, SELECT_STOP], stop => {
    stop.dataToChangePaymentMethods = {}
    stop.newPricesTemporaryState = {}
  }),
  replaceOn(SAVE_NEW_PRICES_DATA, (stop, { orderId, ...prices }) => ({
    ...stop,
    newPricesTemporaryState: { ...stop.newPricesTemporaryState, [orderId]: prices },
  })),
  on(REMOVE_NEW_PRICES_FROM_ORDER, ({ newPricesTemporaryState }, { orderId }) => {
    delete newPricesTemporaryState[orderId]
  }),

  on(SET_SELECTED_CONSIGNEE, ({ selectedConsignee }, { stopId, ...consignee }) => {
    selectedConsignee[stopId] = consignee
  }),
  on(SET_SELECTED_CONSIGNEE_AS_OLD, ({ selectedConsignee }, { stopId }) => {
    selectedConsignee[stopId] = { ...selectedConsignee[stopId], isNew: false }
  }),
  on(SEND_STOP_SIGNATURE.QUEUED, ({ stopSignatureById }, { args }) => {
    const { stopId, fileRaw, signatureHashCode } = args
    stopSignatureById[stopId] = { fileRaw, signatureHashCode }
  }),
  on(RATE_DRIVER, ({ rateStarIndexById }, { rateIndex, stopId }) => {
    rateStarIndexById[stopId] = rateIndex
  }),
  on(CHANGE_FEEDBACK_COMMENT, ({ feedbackCommentById }, { comment, stopId }) => {
    feedbackCommentById[stopId] = comment
  }),
  on(CLEAR_SIGNATURE, (stop, stopId) => {
    delete stop.stopSignatureById[stopId]
    delete stop.rateStarIndexById[stopId]
    delete stop.feedbackCommentById[stopId]
  }),
]
