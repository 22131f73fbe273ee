import IconCheck from '@tabler/icons-react/icons/IconCheck'
import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconX from '@tabler/icons-react/icons/IconX'
import { FormattedDate, useIntl } from 'react-intl'
import { DATE_FULL_CONFIG } from '../../i18n/formats'
import { getCurrency } from '../../i18n/selectors'
import type { ActionItem } from '../../kit/ActionItem'
import { Badge } from '../../kit/Badge'
import { Card } from '../../kit/Card'
import { ListRow } from '../../kit/ListRow'
import { SizeView } from '../../kit/SizeView'
import { StatusMark } from '../../kit/StatusMark'
import { missedConsignedSKU, receivedConsignedSKU } from '../../route/actions'
import { mapSizes, SLOTS } from '../../route/rules/sizes'
import {
  getSelectedStopConsignedSkus,
  getSkuKey,
  getSkuTitle,
  isDetails,
  type LoanRow,
} from '../../route/selectors'
import { getShownSizes } from '../../stopService/pages/items/shownSizes'
import { bind } from '../../store/bind'
import { toLocalDate } from '../../util/dates'
import { editReturned, toAllReturned, toNoneReturned } from './editLoan'
import { openLoanPage } from './openLoanPage'

const hasActualSize = (loan: LoanRow) => SLOTS.some(slot => (loan[`actualSize${slot}`] ?? 0) > 0)

/** Of a new loan the office tells only what was lent. */
const toLent = (loan: LoanRow) => ({
  ...loan,
  ...mapSizes(['plannedSize'], (_, slot) => loan[`actualSize${slot}`]),
})

const markOf = ({ status, isRecorded }: LoanRow) => {
  if (status === 'OK') return 'ok'
  if (status === 'EDITED') return 'edited'
  return isRecorded ? 'removed' : 'open'
}

interface LoansProps {
  /** Only what was lent and what came back, without a way to change it. */
  readonly isSummary?: boolean
}

/** Packaging that the customer has borrowed, today or before. */
export const ConsignedSkuListCard = bind(
  { loans: getSelectedStopConsignedSkus, isDetails, currency: getCurrency },
  {
    receive: (loan: LoanRow) => receivedConsignedSKU(toAllReturned(loan)),
    miss: (loan: LoanRow) => missedConsignedSKU(toNoneReturned(loan)),
    editReturned,
    editLent: () => openLoanPage,
  },
)<LoansProps>(({ isSummary, loans, isDetails, currency, ...props }) => {
  const intl = useIntl()
  const { formatMessage, formatNumber } = intl
  const shown = isSummary ? loans.filter(loan => loan.status && hasActualSize(loan)) : loans
  if (shown.length === 0) return null

  const getActions = (loan: LoanRow): readonly ActionItem[] => {
    if (isSummary || isDetails) return []
    const edit = { key: 'edit', icon: <IconPencil />, label: formatMessage({ id: 'driver.edit.quantity' }) }
    if (loan.status === 'NEW') return [{ ...edit, onTap: props.editLent }]
    // What was lent today at an earlier visit isn't there to be given back.
    if (loan.newRouteConsignedSku) return []
    return [
      {
        key: 'all',
        icon: <IconCheck />,
        label: formatMessage({ id: 'driver.loan.allReturned' }),
        onTap: () => props.receive(loan),
      },
      { ...edit, onTap: () => props.editReturned(loan) },
      {
        key: 'none',
        icon: <IconX />,
        label: formatMessage({ id: 'driver.loan.noneReturned' }),
        onTap: () => props.miss(loan),
      },
    ]
  }

  return (
    <Card isFlush title={formatMessage({ id: 'driver.loanManagement' })}>
      {shown.map(loan => {
        const { id, status, dateConsigned, amountReceived = 0 } = loan
        const isNew = status === 'NEW' || loan.newRouteConsignedSku
        return (
          <ListRow
            // A new loan may have the id of an earlier one.
            key={`${id} ${status === 'NEW'}`}
            left={
              <SizeView isLarge sizes={getShownSizes(intl, isNew ? toLent(loan) : loan, isNew || !status)} />
            }
            title={getSkuTitle(loan.sku)}
            subtitle={getSkuKey(loan.sku)}
            details={
              <>
                {formatMessage({ id: 'driver.loan' })}
                {dateConsigned && (
                  <>
                    : <FormattedDate value={toLocalDate(dateConsigned)} {...DATE_FULL_CONFIG} />
                  </>
                )}
                {amountReceived > 0 && (
                  <Badge tone="positive">
                    {formatNumber(amountReceived, { style: 'currency', currency })}
                  </Badge>
                )}
              </>
            }
            right={!isNew && <StatusMark status={markOf(loan)} label={getSkuTitle(loan.sku)} />}
            actions={getActions(loan)}
          />
        )
      })}
    </Card>
  )
})
