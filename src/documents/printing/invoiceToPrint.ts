import {
  getId,
  getLastLetterAndSequenceFromDriverUdf,
  getLastSequenceFromDriverUdf,
} from '../../driver/selectors'
import type { InvoiceAtPrinter } from '../../route/actions/documents'
import { getActualOrderInvoice, getOrderInvoices, getPrePrintedNumber } from '../../route/selectors'
import type { Id, Sizes } from '../../server/records'
import { orderWithKeyEnabled } from '../../session/featureToggle/selectors'
import type { RootState } from '../../store/state'
import { createId } from '../../util/id'
import { getContent } from '../invoices/selectors'
import { getDocumentWithLocale } from '../languages'
import { getNextInvoiceNumber, getNextPrePrintedNumber, isSameOrLater } from './numbers'

/**
 * The last number that was given to an invoice: on this phone, or as far as the office knows. An answer about one that
 * was printed long ago never sets the numbers back.
 */
function getOrderInvoice(state: RootState): string {
  const { driverletter, driverseq } = getLastLetterAndSequenceFromDriverUdf(state)
  const known = `${driverletter?.value ?? ''}${driverseq?.value ?? ''}`
  const last = getActualOrderInvoice(state)
  return last && isSameOrLater(last, known) ? last : known
}

interface OrderAddress {
  readonly id?: Id
  readonly key?: string
}
/** What printing needs of a bill or a note. */
interface PrintableInvoice extends OrderAddress {
  readonly name?: string
  readonly order?: OrderAddress & Sizes
  readonly billTotal?: string
  readonly locale: string
}

/** The chosen document with the next numbers, and what the office is told once it's on paper. */
export function getInvoiceToPrint(state: RootState) {
  const document: PrintableInvoice = getDocumentWithLocale(state)
  const { id: orderId = document.order?.id, key: orderKey = document.order?.key, name = '' } = document
  const { number, sequence } = getNextInvoiceNumber(getOrderInvoice(state))
  const printedFormId = getPrePrintedNumber(state)
  const newPrePrintedNumber = getNextPrePrintedNumber(printedFormId)
  const isByKey = orderWithKeyEnabled(state)
  const invoices = getOrderInvoices(state)
  const field = getLastSequenceFromDriverUdf(state)
  const driverId = getId(state)

  const atPrinter: InvoiceAtPrinter = {
    invoice: {
      printedFormId,
      generatedFormId: number,
      newPrePrintedNumber,
      orderId,
      orderWithKeyEnabled: isByKey,
      totalValue: Number(document.billTotal ?? 0),
      content: getContent(document),
      orderKey,
      orderInvoiceId: invoices[orderId ?? '']?.orderInvoiceId,
      orderInvoiceKey: isByKey
        ? (invoices[orderKey ?? '']?.orderInvoiceKey ?? createId().slice(0, 10))
        : undefined,
    },
    sequence:
      field && driverId !== undefined
        ? { driverId, udf: { id: field.id, key: field.key, value: sequence } }
        : undefined,
  }
  return {
    name,
    document: { ...document, formId: number },
    numbers: { newPrePrintedNumber, newActualOrderInvoice: number, actualSequence: sequence },
    atPrinter,
  }
}
