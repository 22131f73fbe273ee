import { useIntl } from 'react-intl'
import { getShouldAllowPartialPayment } from '../configuration/selectors'
import { getCurrency } from '../i18n/selectors'
import { AmountField } from '../kit/AmountField'
import { DataRow } from '../kit/DataRow'
import { Dialog } from '../kit/Dialog'
import { SelectField } from '../kit/SelectField'
import { DOCUMENT_MAX_LENGTH, PAYMENT_DOCUMENT_CHECK } from '../route/paymentMethod/rules'
import { getPaymentMethodsToSelect } from '../route/paymentMethod/selectors'
import type { PendingCredit } from '../route/selectors'
import { bind } from '../store/bind'
import {
  changePaymentParcialDialogData,
  changPartialPaymentData,
  closePartialPaymentDialog,
} from '../ui/actions'
import { hint } from '../ui/notification/actions'
import { getPartialPaymentDialogData } from '../ui/selectors'
import { DocumentField } from './DocumentField'
import { Money } from './Money'
import { chooseMethod, getDocumentCount, getOpenAmount, getTypedLength, submitPayment } from './payCredit'

/** How much of an old invoice the customer pays, and with what. */
export const PartialPaymentDialog = bind(
  {
    data: getPartialPaymentDialogData,
    methods: getPaymentMethodsToSelect,
    allowsPart: getShouldAllowPartialPayment,
    currency: getCurrency,
  },
  {
    changeAmount: changPartialPaymentData,
    change: changePaymentParcialDialogData,
    chooseMethod,
    submitPayment,
    explain: () => hint('driver.amount.missing'),
    close: closePartialPaymentDialog,
  },
)<{ readonly credit: PendingCredit }>(({ credit, data, methods, allowsPart, currency, ...send }) => {
  const { formatMessage, locale } = useIntl()
  const { amount = 0, documentMask } = data
  const maxLength = data.documentSize || DOCUMENT_MAX_LENGTH
  const typeDocument = (number: string) => {
    send.change('paymentDocument', number)
    send.change('paymentDocumentHasError', false)
  }
  const repeatDocument = (number: string) => {
    send.change('paymentDocumentCheck', number)
    send.change('paymentDocumentCheckHasError', false)
  }
  return (
    <Dialog
      title={formatMessage({ id: allowsPart ? 'driver.partial.payment.entry' : 'driver.payment.entry' })}
      positive={{
        label: formatMessage({ id: 'general.button.confirm' }),
        isDisabled: amount === 0,
        explain: send.explain,
        onTap: () => send.submitPayment(credit),
      }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: () => send.close() }}
      onCancel={() => send.close()}
    >
      <DataRow label={credit.invoiceNumber} value={<Money amount={credit.invoiceAmount} />} />
      <AmountField
        label={formatMessage({ id: 'driver.amount' })}
        description={allowsPart && formatMessage({ id: 'driver.partial.payment' })}
        value={amount}
        onChange={typed => send.changeAmount(Math.min(typed, getOpenAmount(credit)))}
        locale={locale}
        currency={currency}
        disabled={!allowsPart}
      />
      <SelectField
        label={formatMessage({ id: 'general.paymentMethod' })}
        placeholder={formatMessage({ id: 'survey.selectAnOption' })}
        options={methods.map(({ id, description = '' }) => ({ value: String(id), label: description }))}
        value={String(data.optionPaymentMethodSelected || '')}
        onChange={id => {
          const method = methods.find(each => String(each.id) === id)
          if (method) send.chooseMethod(method)
        }}
      />
      {getDocumentCount(data) >= PAYMENT_DOCUMENT_CHECK.ONLY_ONE && (
        <DocumentField
          label={formatMessage({ id: 'general.infoPaymentDocument' })}
          value={data.paymentDocument ?? ''}
          onChange={typeDocument}
          maxLength={maxLength}
          method={{ documentMask }}
          error={data.paymentDocumentHasError && (getTypedLength(data) ?? true)}
        />
      )}
      {getDocumentCount(data) === PAYMENT_DOCUMENT_CHECK.DOUBLE && (
        <DocumentField
          label={formatMessage({ id: 'general.infoPaymentDocumentCheck' })}
          value={data.paymentDocumentCheck ?? ''}
          onChange={repeatDocument}
          maxLength={maxLength}
          method={{ documentMask }}
          error={data.paymentDocumentCheckHasError}
        />
      )}
    </Dialog>
  )
})
