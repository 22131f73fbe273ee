import { Badge } from '../../../kit/Badge'
import { InvoiceDate } from '../../../payments/InvoiceDate'
import { pendingPaymentsTabActions } from '../../../route/actions'
import { pendingPaymentsTabSelectors } from '../../../route/selectors'
import { ItemListRow } from '../../../stopService/pages/items/ItemListRow'
import { createTransactionList } from './TransactionList'

/** Invoices that customers along the route haven't paid. */
export const PendingPayments = createTransactionList({
  actions: pendingPaymentsTabActions,
  selectors: pendingPaymentsTabSelectors,
  columns: ['driver.list.header.moratorium', 'driver.list.header.invoice', 'driver.amount'],
  caption: 'pendingInvoices.transactions',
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
