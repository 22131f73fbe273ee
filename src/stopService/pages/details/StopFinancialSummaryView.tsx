import { useIntl } from 'react-intl'
import { getCurrency } from '../../../i18n/selectors'
import { Card, Cards } from '../../../kit/Card'
import { DataRow } from '../../../kit/DataRow'
import { ListRow } from '../../../kit/ListRow'
import { SizeView } from '../../../kit/SizeView'
import {
  getSelectedStopNewLineItemsTotalPrice,
  getSelectedStopPaymentMethods,
  getSelectedStopPromotionalLineItems,
  getSelectedStopTotalPaidAmountPendingPayment,
  getSkuTitle,
} from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { sum } from '../../../util/decimal'
import { Amount } from '../items/Amount'
import { getShownSizes } from '../items/shownSizes'

/** What the customer has to pay, by how it's paid. */
const FinancialSummaryCard = bind({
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

/** Goods on special terms. */
const PromotionsCard = bind({ lineItems: getSelectedStopPromotionalLineItems })(({ lineItems }) => {
  const intl = useIntl()
  const { formatMessage } = intl
  if (lineItems.length === 0) return null
  return (
    <Card title={formatMessage({ id: 'driver.sku.promotions' })} isFlush>
      {lineItems.map(item => (
        <ListRow
          key={item.id}
          left={<SizeView isLarge sizes={getShownSizes(intl, item, true)} />}
          title={getSkuTitle(item.sku)}
          subtitle={`${formatMessage({ id: 'driver.sku.promotion' })} ${item.bonusKey}`}
          details={item.orderNumber}
          right={<Amount of={item} />}
        />
      ))}
    </Card>
  )
})

export const StopFinancialSummaryView = () => (
  <Cards>
    <FinancialSummaryCard />
    <PromotionsCard />
  </Cards>
)
