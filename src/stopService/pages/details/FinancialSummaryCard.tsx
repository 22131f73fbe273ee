import { useIntl } from 'react-intl'
import type { TextKey } from '../../../i18n/messages'
import { getCurrency } from '../../../i18n/selectors'
import { Card } from '../../../kit/Card'
import { DataRow } from '../../../kit/DataRow'
import { getSelectedStopPaymentRows, sumRows } from '../../../route/selectors'
import { bind } from '../../../store/bind'

/** What the customer has to pay, by how it's paid. */
export const FinancialSummaryCard = bind({ rows: getSelectedStopPaymentRows, currency: getCurrency })(
  ({ rows, currency }) => {
    const { formatMessage, formatNumber } = useIntl()
    if (rows.length === 0) return null
    const format = (amount: number) => formatNumber(amount, { style: 'currency', currency })
    return (
      <Card title={formatMessage({ id: 'driver.financial.summary' })}>
        {rows.map(({ key, description, total, shouldTranslate }) => (
          <DataRow
            key={key}
            label={shouldTranslate ? formatMessage({ id: description as TextKey }) : description}
            value={format(total)}
          />
        ))}
        <DataRow
          label={formatMessage({ id: 'driver.sales.of.the.day' })}
          value={format(sumRows(rows))}
          isStrong
        />
      </Card>
    )
  },
)
