import { FormattedDate, FormattedMessage } from 'react-intl'
import { DATE_FULL_CONFIG } from '../../../i18n/formats'
import type { TextKey } from '../../../i18n/messages'
import { Badge } from '../../../kit/Badge'
import { pendingPaymentsTabActions } from '../../../route/actions'
import { pendingPaymentsTabSelectors } from '../../../route/selectors'
import { ItemListRow } from '../../../stopService/pages/items/ItemListRow'
import { createTransactionList } from './TransactionList'

const InvoiceDate = ({ label, date }: { readonly label: TextKey; readonly date?: string }) => (
  <span>
    <FormattedMessage id={label} /> {date && <FormattedDate value={date} {...DATE_FULL_CONFIG} />}
  </span>
)

/** Invoices that customers along the route haven't paid. */
export const PendingPayments = createTransactionList({
  actions: pendingPaymentsTabActions,
  selectors: pendingPaymentsTabSelectors,
  columns: ['driver.list.header.moratorium', 'driver.list.header.invoice', 'driver.amount'],
  renderDetail: (invoice, formatAmount) => (
    <ItemListRow
      key={invoice.id}
      left={invoice.invoiceExpired && <Badge tone="error">{invoice.invoiceExpirationDays}</Badge>}
      title={invoice.invoiceNumber}
      subtitle={<InvoiceDate label="pendingInvoices.saleDate" date={invoice.invoiceDateValue} />}
      details={<InvoiceDate label="pendingInvoices.dueDate" date={invoice.invoiceDueDateValue} />}
      right={formatAmount(invoice.invoiceAmount)}
    />
  ),
})
