import { bind } from '../../store/bind'
import { generateInvoiceBill } from '../invoices/selectors'
import { DocumentListPage } from './DocumentListPage'

/** The bills and notes of the stop. */
export const PrintPreviewPage = bind({ documents: generateInvoiceBill })(({ documents }) => (
  <DocumentListPage documents={documents} />
))
