import { useIntl } from 'react-intl'
import { getCurrency } from '../../../i18n/selectors'
import { Card } from '../../../kit/Card'
import { DataRow } from '../../../kit/DataRow'
import {
  getSelectedStopNewLineItemsTotalPrice,
  getSelectedStopPaymentMethods,
  getSelectedStopTotalPaidAmountPendingPayment,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { sum } from '../../../util/decimal'

/** What the customer has to pay, by how it's paid. */
export const FinancialSummaryCard = bind({
  paymentMethods: getSelectedStopPaymentMethods,
  resale: getSelectedStopNewLineItemsTotalPrice,
  recovered: getSelectedStopTotalPaidAmountPendingPayment,
  currency: getCurrency,
})(({ paymentMethods, resale, recovered, currency }) => {
  const { formatMessage, formatNumber } = useIntl()
  const rows = [
    ...Object.values(paymentMethods).map(({ description, totalPrice }) => ({
      label: description,
      amount: totalPrice,
    })),
    ...(resale > 0 ? [{ label: formatMessage({ id: 'driver.resale' }), amount: resale }] : []),
    ...(recovered > 0
      ? [{ label: formatMessage({ id: 'driver.recovered.credits' }), amount: recovered }]
      : []),
  ]
  if (rows.length === 0) return null
  const format = (amount: number) => formatNumber(amount, { style: 'currency', currency })
  return (
    <Card title={formatMessage({ id: 'driver.financial.summary' })}>
      {rows.map(({ label, amount }) => (
        <DataRow key={label} label={label} value={format(amount)} />
      ))}
      <DataRow
        label={formatMessage({ id: 'driver.sales.of.the.day' })}
        value={format(sum(rows.map(({ amount }) => amount)))}
        isStrong
      />
    </Card>
  )
})
