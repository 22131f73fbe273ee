import type { RootState } from '../../../store/state'
import type { DocumentsState } from '../../documents/reducer'

const field =
  <Field extends keyof DocumentsState>(name: Field) =>
  ({ route }: RootState): DocumentsState[Field] =>
    route.documents[name]

export const getDocument = field('document')
export const getPrePrintedNumber = field('prePrintedNumber')
export const getActualOrderInvoice = field('actualOrderInvoice')
export const getInvoiceAtPrinter = field('invoiceAtPrinter')
export const getOrderInvoices = field('orderInvoices')
export const getBillingAppliedRules = field('billingAppliedRules')
export const getMobileDocumentTemplates = field('mobileDocumentTemplates')
export const getNotPlannedSkus = field('skus')
export const getSkuPricesForDocuments = field('skuPrices')
export const getActualLocationEmail = field('actualLocationEmail')
export const getLocationLanguage = field('locationLanguage')
export const getSentEmails = field('sentEmails')
