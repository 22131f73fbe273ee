import { payPendingCredit } from '../route/actions'
import { PAYMENT_DOCUMENT_CHECK } from '../route/paymentMethod/rules'
import { getPaymentMethodsToSelect } from '../route/paymentMethod/selectors'
import type { PendingCredit } from '../route/selectors'
import type { Sendable } from '../store/sendable'
import type { Now } from '../store/state'
import {
  changePaymentMethodAndUpdateShowInfo,
  changePaymentParcialDialogData,
  closePartialPaymentDialog,
  openPartialPaymentDialog,
} from '../ui/actions'
import { getPartialPaymentDialogData } from '../ui/selectors'
import type { PartialPaymentDialogData } from '../ui/state'
import { add, subtract } from '../util/decimal'

// A customer pays what is open from earlier deliveries. What counts is all that was paid of it today.

type CreditMethod = ReturnType<typeof getPaymentMethodsToSelect>[number]

/** As long as the visit lasts, the driver can type it anew. */
export const getOpenAmount = ({ invoiceAmount, settledAmount }: PendingCredit): number =>
  subtract(invoiceAmount, settledAmount)

export const chooseMethod = ({ id, showPaymentDocument, documentSize, documentMask }: CreditMethod) =>
  changePaymentMethodAndUpdateShowInfo(id, showPaymentDocument, documentSize, documentMask)

export const openCredit =
  (credit: PendingCredit) =>
  ({ state }: Now): Sendable => [
    openPartialPaymentDialog(credit.id, getOpenAmount(credit)),
    getPaymentMethodsToSelect(state).slice(0, 1).map(chooseMethod),
  ]

/** First what was paid on this visit. What an earlier one of today has recorded may have been a slip, too. */
export const takeBackPayment = ({ id, paidAmount, settledAmount }: PendingCredit) =>
  payPendingCredit(id, paidAmount === settledAmount ? 0 : settledAmount)

export const getDocumentCount = ({ showPaymentDocument }: PartialPaymentDialogData): number =>
  Number(showPaymentDocument) || 0

/** How much of a number is there whose length the office knows, such as "5 / 6". A check's may have any. */
export const getTypedLength = (data: PartialPaymentDialogData): string | undefined =>
  data.documentSize && getDocumentCount(data) === PAYMENT_DOCUMENT_CHECK.ONLY_ONE
    ? `${data.paymentDocument?.length ?? 0} / ${data.documentSize}`
    : undefined

/** One document has a number of the right length, if the office knows one; a check's number is typed twice. */
function hasValidDocuments(data: PartialPaymentDialogData): boolean {
  const { paymentDocument = '', paymentDocumentCheck, documentSize } = data
  const count = getDocumentCount(data)
  if (count === 0) return true
  if (!/^\d+$/.test(paymentDocument)) return false
  if (count === PAYMENT_DOCUMENT_CHECK.ONLY_ONE) {
    return !documentSize || paymentDocument.length === documentSize
  }
  return count === PAYMENT_DOCUMENT_CHECK.DOUBLE && paymentDocument === paymentDocumentCheck
}

export const submitPayment =
  ({ id, settledAmount }: PendingCredit) =>
  ({ state }: Now): Sendable => {
    const data = getPartialPaymentDialogData(state)
    const { amount, optionPaymentMethodSelected, paymentDocument } = data
    if (!hasValidDocuments(data)) {
      return [
        changePaymentParcialDialogData('paymentDocumentHasError', true),
        changePaymentParcialDialogData(
          'paymentDocumentCheckHasError',
          getDocumentCount(data) === PAYMENT_DOCUMENT_CHECK.DOUBLE,
        ),
      ]
    }
    const document = getDocumentCount(data) > 0 ? paymentDocument : undefined
    return [
      payPendingCredit(
        id,
        add(settledAmount, amount),
        Number(optionPaymentMethodSelected) || undefined,
        document,
      ),
      closePartialPaymentDialog(),
    ]
  }
