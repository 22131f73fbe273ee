import { useIntl } from 'react-intl'
import { getCurrency } from '../../../i18n/selectors'
import { Card, Cards } from '../../../kit/Card'
import { DataRow } from '../../../kit/DataRow'
import { getDriverBalanceData } from '../../../route/selectors'
import { bind } from '../../../store/bind'

/** Money that the driver owes the company from other days. */
export const DriverBalanceTab = bind({ driverBalance: getDriverBalanceData, currency: getCurrency })(
  ({ driverBalance, currency }) => {
    const { formatMessage, formatNumber } = useIntl()
    const formatAmount = (amount = 0) => formatNumber(amount, { style: 'currency', currency })
    return (
      <Cards>
        {driverBalance.map(({ id, financialTransactions, totalAmount }) => (
          <Card key={id} title={formatMessage({ id: 'seller.balance' })}>
            {financialTransactions.map(({ id, description, amount }) => (
              <DataRow key={id} label={description} value={formatAmount(amount)} />
            ))}
            <DataRow
              isStrong
              label={formatMessage({ id: 'general.total' })}
              value={formatAmount(totalAmount)}
            />
          </Card>
        ))}
      </Cards>
    )
  },
)
