import { useIntl } from 'react-intl'
import type { TextKey } from '../i18n/messages'
import { getCurrency } from '../i18n/selectors'
import { AmountField } from '../kit/AmountField'
import { Card } from '../kit/Card'
import { DataRow } from '../kit/DataRow'
import { ListRow } from '../kit/ListRow'
import { RowFields } from '../kit/RowFields'
import { addSelectedPayment, changeReturnedValue, removeSelectedPayment } from '../route/actions'
import { AMOUNT_RECEIVED_MAX_LENGTH } from '../route/paymentMethod/rules'
import {
  getAllPaymentsToSelect,
  getReturnedValue,
  getSelectedPayments,
  getTotalAmount,
  isReturnedValueSent,
  totalOfPaymentsToReturn,
} from '../route/selectors'
import { bind } from '../store/bind'
import { subtract, toFixed } from '../util/decimal'
import { Money } from './Money'

/** The money of the day: what of it the driver hands back. */
export const ReturnedValueCard = bind(
  {
    payments: getAllPaymentsToSelect,
    selectedKeys: getSelectedPayments,
    selectedAmount: totalOfPaymentsToReturn,
    totalAmount: getTotalAmount,
    returnedValue: getReturnedValue,
    isSent: isReturnedValueSent,
    currency: getCurrency,
  },
  { addSelectedPayment, removeSelectedPayment, changeReturnedValue },
)(({ payments, selectedKeys, selectedAmount, totalAmount, returnedValue, isSent, currency, ...send }) => {
  const { formatMessage, formatNumber, locale } = useIntl()
  if (payments.length === 0 && totalAmount <= 0) return null
  const difference = subtract(selectedAmount, returnedValue)
  const value = formatNumber(difference, { style: 'currency', currency })
  return (
    <Card isFlush title={formatMessage({ id: 'driver.financial.summary' })}>
      {payments.map(({ key, description, total, shouldTranslate }) => {
        const isSelected = selectedKeys.includes(key)
        return (
          <ListRow
            key={key}
            title={shouldTranslate ? formatMessage({ id: description as TextKey }) : description}
            right={<Money amount={total} />}
            isSelected={isSelected}
            onTap={() => (isSelected ? send.removeSelectedPayment(key) : send.addSelectedPayment(key))}
          />
        )
      })}
      <RowFields>
        <DataRow
          label={formatMessage({ id: 'driver.finance' })}
          value={
            <span>
              <Money amount={selectedAmount} /> / <Money amount={totalAmount} />
            </span>
          }
        />
        <AmountField
          label={formatMessage({ id: 'driver.returned.value.title' })}
          value={returnedValue}
          onChange={typed => {
            if (toFixed(typed, 2).length <= AMOUNT_RECEIVED_MAX_LENGTH) send.changeReturnedValue(typed)
          }}
          locale={locale}
          currency={currency}
          disabled={isSent}
          description={isSent && formatMessage({ id: 'driver.returned.value.sent' })}
          error={difference !== 0 && formatMessage({ id: 'driver.returned.value.warning' }, { value })}
        />
      </RowFields>
    </Card>
  )
})
