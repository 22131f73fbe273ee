import { bind } from '../../store/bind'
import { DocumentListPage } from '../printing/DocumentListPage'
import { generateSelfBillingDocuments } from './documents'

/** The bills and credits of what was missing or left over. */
export const SelfBillingPrinterPage = bind({ documents: generateSelfBillingDocuments })(({ documents }) => (
  <DocumentListPage documents={documents} isPrintedOnly />
))
