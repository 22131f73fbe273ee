import IconArrowBackUp from '@tabler/icons-react/icons/IconArrowBackUp'
import IconCash from '@tabler/icons-react/icons/IconCash'
import { useIntl } from 'react-intl'
import { getShouldAllowPartialPayment } from '../configuration/selectors'
import type { ActionItem } from '../kit/ActionItem'
import { Badge } from '../kit/Badge'
import { Card } from '../kit/Card'
import { ListRow } from '../kit/ListRow'
import {
  getAllPendingPaymentsRecovered,
  getSelectedStopPendingPayments,
  type PendingCredit,
} from '../route/selectors'
import { bind } from '../store/bind'
import type { RootState } from '../store/state'
import { getPartialPaymentDialogData } from '../ui/selectors'
import { InvoiceDate } from './InvoiceDate'
import { Money } from './Money'
import { PartialPaymentDialog } from './PartialPaymentDialog'
import { getOpenAmount, openCredit, takeBackPayment } from './payCredit'

interface CreditRow extends PendingCredit {
  /** The driver isn't at the customer's. */
  readonly isDetails?: boolean
  readonly locationKey?: string
  readonly locationDescription?: string
}

interface CreditsProps {
  /** Those of the whole route on which something was paid, instead of the ones of the customer at the stop. */
  readonly showAllCreditsRecovered?: boolean
  readonly canDoAuditActions?: boolean
}

/** What customers owe from earlier deliveries, and what they paid of it. */
export const ConnectedPendingCreditsList = bind(
  {
    credits: (state: RootState, { showAllCreditsRecovered }: CreditsProps): readonly CreditRow[] =>
      showAllCreditsRecovered ? getAllPendingPaymentsRecovered(state) : getSelectedStopPendingPayments(state),
    dialog: getPartialPaymentDialogData,
    allowsPart: getShouldAllowPartialPayment,
  },
  { openCredit, takeBackPayment },
)<CreditsProps>(({ showAllCreditsRecovered, canDoAuditActions = true, credits, dialog, ...props }) => {
  const { formatMessage } = useIntl()
  if (credits.length === 0) return null
  const edited = credits.find(({ id }) => id === dialog.transactionId)

  const getActions = (credit: CreditRow): readonly ActionItem[] => {
    if (!canDoAuditActions || credit.isDetails) return []
    const pay = {
      key: 'pay',
      icon: <IconCash />,
      label: formatMessage({
        id: props.allowsPart ? 'driver.partial.payment.entry' : 'driver.payment.entry',
      }),
      onTap: () => props.openCredit(credit),
    }
    const takeBack = {
      key: 'takeBack',
      icon: <IconArrowBackUp />,
      label: formatMessage({ id: 'driver.resetPaymentMethod' }),
      onTap: () => props.takeBackPayment(credit),
    }
    return [...(getOpenAmount(credit) > 0 ? [pay] : []), ...(credit.paidAmount > 0 ? [takeBack] : [])]
  }

  return (
    <Card
      isFlush
      title={formatMessage({
        id: showAllCreditsRecovered ? 'driver.recovered.credits' : 'driver.Stop.arrival.pending.credits',
      })}
    >
      {credits.map(credit => (
        <ListRow
          key={credit.id}
          title={
            <>
              {credit.invoiceNumber}{' '}
              {credit.invoiceExpired && <Badge tone="error">{credit.invoiceExpirationDays}</Badge>}
            </>
          }
          subtitle={
            showAllCreditsRecovered
              ? `${credit.locationKey ?? ''} ${credit.locationDescription ?? ''}`
              : credit.invoiceRemark
          }
          details={
            <>
              <InvoiceDate label="pendingInvoices.saleDate" date={credit.invoiceDateValue} />
              <br />
              <InvoiceDate label="pendingInvoices.dueDate" date={credit.invoiceDueDateValue} />
              {credit.paidAmount > 0 && (
                <>
                  <br />
                  <Badge tone={credit.status === 'OK' ? 'positive' : 'warning'}>
                    <span>
                      <Money amount={credit.paidAmount} /> {formatMessage({ id: 'driver.received' })}
                    </span>
                  </Badge>
                </>
              )}
            </>
          }
          right={<Money amount={credit.remainingAmount} />}
          actions={getActions(credit)}
        />
      ))}
      {canDoAuditActions && edited && <PartialPaymentDialog credit={edited} />}
    </Card>
  )
})
