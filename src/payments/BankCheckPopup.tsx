import { useIntl } from 'react-intl'
import { useApp } from '../calls/AppContext'
import { getLocaleDateFormat } from '../i18n/selectors'
import { DateField } from '../kit/DateField'
import { Dialog } from '../kit/Dialog'
import { SelectField } from '../kit/SelectField'
import { TextField } from '../kit/TextField'
import { checkDueDate, isNotBeforeToday, parseDate } from '../route/paymentMethod/dueDate'
import { getAllPaymentMethods } from '../route/paymentMethod/selectors'
import { getBankListOptions, getSelectedLocationLegalName } from '../route/selectors'
import { bind } from '../store/bind'
import type { RootState } from '../store/state'
import { bankCheckPopup } from '../ui/actions'
import { hint } from '../ui/notification/actions'
import {
  getBankCheckDueDatePopupData,
  getBankCheckDueDatePopupErrors,
  getBankOptionPopupData,
  getCheckNumberPopupData,
  getOrderPaymentInfoPopupData,
} from '../ui/selectors'
import { savePayment } from './changePayments'

const ERRORS = {
  invalidDueDate: 'bankCheckPopup.dueDateIsInvalid',
  invalidDueDateDiff: 'driver.check.due.date.exceeded',
} as const

/** Which bank check the customer pays with. */
export const BankCheckPopup = bind(
  {
    banks: getBankListOptions,
    payment: getOrderPaymentInfoPopupData,
    method: (state: RootState) =>
      getAllPaymentMethods(state)[getOrderPaymentInfoPopupData(state).paymentMethod?.id ?? ''],
    number: getCheckNumberPopupData,
    bank: getBankOptionPopupData,
    dueDate: getBankCheckDueDatePopupData,
    dueDateError: getBankCheckDueDatePopupErrors,
    dateFormat: getLocaleDateFormat,
    legalName: getSelectedLocationLegalName,
  },
  {
    change: bankCheckPopup.savePopUpData,
    savePayment,
    explain: (number: string) =>
      hint(number ? 'bankCheckPopup.dueDateIsInvalid' : 'bankCheck.noNumberCheckErrorMessage'),
    close: bankCheckPopup.resetReducerState,
  },
)(({ banks, payment, method, number, bank, dueDate, dueDateError, dateFormat, legalName, ...send }) => {
  const { formatMessage } = useIntl()
  const { clock } = useApp()
  const canSave = number !== '' && (!dueDate || isNotBeforeToday(dueDate, dateFormat, clock.now()))
  const save = () => {
    send.savePayment({
      ...payment,
      documentKey: number,
      dueDate: parseDate(dueDate, dateFormat),
      bank: bank ? { id: bank.value, key: bank.key, description: bank.label } : undefined,
    })
    send.close()
  }
  return (
    <Dialog
      title={formatMessage({ id: 'bankCheckPopup.title' })}
      text={legalName}
      positive={{
        label: formatMessage({ id: 'driver.button.save' }),
        isDisabled: !canSave,
        explain: () => send.explain(number),
        onTap: save,
      }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: () => send.close() }}
      onCancel={() => send.close()}
    >
      <SelectField
        label={formatMessage({ id: 'bankCheckPopup.bankLabel' })}
        placeholder=""
        options={banks.map(({ value, label = '' }) => ({ value: String(value), label }))}
        value={String(bank?.value ?? '')}
        onChange={id => {
          const option = banks.find(({ value }) => String(value) === id)
          send.change({ bank: option && { ...option, label: option.label ?? '' } })
        }}
      />
      <TextField
        label={formatMessage({ id: 'bankCheckPopup.checkNumberLabel' })}
        inputMode="numeric"
        autoComplete="off"
        maxLength={method?.documentSize || 12}
        value={number}
        onChange={text => send.change({ checkNumber: text.replace(/\D/g, '') })}
      />
      <DateField
        label={formatMessage({ id: 'bankCheckPopup.dueDateLabel' })}
        format={dateFormat}
        value={dueDate}
        error={dueDateError && formatMessage({ id: ERRORS[dueDateError] })}
        onChange={text =>
          send.change({
            dueDate: text,
            dueDateErrors: checkDueDate(text, dateFormat, clock.now(), method?.numberOfDays),
          })
        }
      />
    </Dialog>
  )
})
