import IconPencil from '@tabler/icons-react/icons/IconPencil'
import IconX from '@tabler/icons-react/icons/IconX'
import { useIntl } from 'react-intl'
import { getAllowMultiplePaymentMethods } from '../configuration/selectors'
import { DATE_FULL_CONFIG } from '../i18n/formats'
import { getCurrency } from '../i18n/selectors'
import { AmountField } from '../kit/AmountField'
import { Button } from '../kit/Button'
import { Card } from '../kit/Card'
import { DataRow } from '../kit/DataRow'
import { IconButton } from '../kit/IconButton'
import { SelectField } from '../kit/SelectField'
import { getDay } from '../route/paymentMethod/dueDate'
import { DOCUMENT_MAX_LENGTH, PAYMENT_DOCUMENT_CHECK } from '../route/paymentMethod/rules'
import { getAllPaymentMethods } from '../route/paymentMethod/selectors'
import {
  getMaxValuesToPaymentMethodsByOrder,
  getPayablePart,
  getRelatedPaymentMethods,
} from '../route/selectors'
import type { OrderPaymentRecord } from '../server/records'
import { getBillingRulesEnabled } from '../session/featureToggle/selectors'
import { bind } from '../store/bind'
import type { RootState } from '../store/state'
import {
  asksForCheck,
  changeAmount,
  changeMethod,
  dropPayment,
  openCheck,
  typeDocument,
} from './changePayments'
import { DocumentField } from './DocumentField'
import { Money } from './Money'
import styles from './PaymentCard.module.css'

interface PaymentProps {
  readonly payment: OrderPaymentRecord
}

/** Which check it is. */
const CheckSummary = bind(
  {},
  { openCheck },
)<PaymentProps>(({ payment, openCheck }) => {
  const { formatMessage, formatDate } = useIntl()
  const { bank, documentKey } = payment
  const day = getDay(payment.dueDate)
  const rows = [
    ['bankCheckPopup.bankLabel', bank?.description],
    ['bankCheckPopup.dueDateLabel', day && formatDate(day, { ...DATE_FULL_CONFIG, timeZone: 'UTC' })],
    ['bankCheckPopup.checkNumberLabel', documentKey],
  ] as const
  return (
    <div>
      {rows.map(
        ([label, value]) =>
          value && <DataRow key={label} label={formatMessage({ id: label })} value={value} />,
      )}
      {!documentKey && (
        <p className={styles.missing} data-tone="error">
          {formatMessage({ id: 'bankCheck.noNumberCheckErrorMessage' })}
        </p>
      )}
      <Button
        isBlock
        isNext={!documentKey}
        label={formatMessage({ id: 'bankCheckPopup.title' })}
        icon={<IconPencil />}
        onTap={() => openCheck(payment)}
      />
    </div>
  )
})

/** What is paid with one method. */
export const PaymentCard = bind(
  {
    method: (state: RootState, { payment }: PaymentProps) =>
      getAllPaymentMethods(state)[payment.paymentMethod?.id ?? ''],
    getMethods: getRelatedPaymentMethods,
    getPart: getPayablePart,
    limits: getMaxValuesToPaymentMethodsByOrder,
    isCheck: (state: RootState, { payment }: PaymentProps) => asksForCheck(state, payment),
    canSplit: getAllowMultiplePaymentMethods,
    hasBillingRules: getBillingRulesEnabled,
    currency: getCurrency,
  },
  { changeMethod, changeAmount, typeDocument, dropPayment },
)<PaymentProps>(({ payment, method, getMethods, getPart, limits, isCheck, canSplit, ...props }) => {
  const { formatMessage, locale } = useIntl()
  const { id = payment.paymentMethod?.id ?? 0, description = '', askPaymentDocument } = method ?? {}
  const asksForDocument = Number(askPaymentDocument) === PAYMENT_DOCUMENT_CHECK.ONLY_ONE
  const methods = [{ label: description, value: id }, ...getMethods(payment)]
  const payable = getPart(payment, id)
  const isTooMuch = (payment.amount ?? 0) > payable
  const maximum = (
    <>
      {formatMessage({ id: 'driver.maxValue' })} <Money amount={isTooMuch ? payable : (limits[id] ?? 0)} />
    </>
  )
  return (
    <Card>
      <div className={styles.fields}>
        <div className={styles.method}>
          <SelectField
            label={formatMessage({ id: 'driver.methodPayment' })}
            options={methods.map(({ label = '', value }) => ({ label, value: String(value) }))}
            value={String(id)}
            onChange={methodId => props.changeMethod(payment, Number(methodId))}
          />
          {canSplit && payment.sequence !== 1 && (
            <IconButton
              icon={<IconX />}
              label={`${formatMessage({ id: 'permission.order.remove' })} ${description}`}
              onTap={() => props.dropPayment(payment)}
            />
          )}
        </div>
        <AmountField
          label={formatMessage({ id: 'driver.amount' })}
          value={payment.amount ?? 0}
          onChange={amount => props.changeAmount(payment, amount)}
          locale={locale}
          currency={props.currency}
          disabled={!canSplit || !props.hasBillingRules}
          description={canSplit && !isTooMuch && maximum}
          error={isTooMuch && maximum}
        />
        {asksForDocument && (
          <DocumentField
            label={formatMessage({ id: 'general.infoPaymentDocument' })}
            value={payment.documentKey ?? ''}
            onChange={number => props.typeDocument(payment, number)}
            maxLength={method?.documentSize || DOCUMENT_MAX_LENGTH}
            method={method}
          />
        )}
        {isCheck && <CheckSummary payment={payment} />}
      </div>
    </Card>
  )
})
