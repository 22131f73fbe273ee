import IconCreditCard from '@tabler/icons-react/icons/IconCreditCard'
import IconEraser from '@tabler/icons-react/icons/IconEraser'
import { useIntl } from 'react-intl'
import { ActionBar } from '../kit/ActionBar'
import { resetDataToChangePayments } from '../route/actions'
import {
  getAmountRegisteredOfSelectedStop,
  getAmountRemainingOfSelectedStop,
  getAmountsEnabled,
  getAmountToPayOfSelectedStop,
  getRegisteredPaymentsByStop,
  getResaleBesidePayments,
  isInItemEditingMode,
  isSelectedStopDone,
  shouldShowPaymentsInfoOnDeliveryScreen,
} from '../route/selectors'
import { openPayments, setPayments } from '../stopService/items/registeredPayments'
import { bind } from '../store/bind'
import styles from './DeliveryPaymentsSummary.module.css'
import { Money } from './Money'

/** What the customer has to pay, and what of it is registered. */
export const DeliveryPaymentsSummary = bind(
  {
    isShown: shouldShowPaymentsInfoOnDeliveryScreen,
    toPay: getAmountToPayOfSelectedStop,
    resale: getResaleBesidePayments,
    registered: getAmountRegisteredOfSelectedStop,
    remaining: getAmountRemainingOfSelectedStop,
    payments: getRegisteredPaymentsByStop,
    enabled: getAmountsEnabled,
    isEditing: isInItemEditingMode,
    isDone: isSelectedStopDone,
  },
  { clear: () => [resetDataToChangePayments(), setPayments({})], register: () => openPayments() },
)(({ isShown, toPay, resale, registered, remaining, payments, enabled, isEditing, isDone, ...send }) => {
  const { formatMessage } = useIntl()
  // Who has left without any has paid as planned, and would look as if nothing was paid.
  if (!isShown || (isDone && payments.length === 0)) return null
  const amounts = [
    ['driver.amountToPay', toPay],
    ...(resale === 0 ? [] : [['driver.resale', resale] as const]),
    ['driver.amountRegistered', registered],
    ['driver.amountRemaining', remaining],
  ] as const
  return (
    <section className={styles.summary}>
      <dl className={styles.amounts}>
        {amounts.map(([label, amount]) => (
          <div key={label}>
            <dt>{formatMessage({ id: label })}</dt>
            <dd>
              <Money amount={amount} />
            </dd>
          </div>
        ))}
      </dl>
      {isEditing && !isDone && toPay > 0 && (
        <ActionBar
          actions={[
            {
              key: 'clear',
              icon: <IconEraser />,
              label: formatMessage({ id: 'driver.cleanRegisters' }),
              isDisabled: payments.length === 0,
              onTap: send.clear,
            },
            {
              key: 'register',
              icon: <IconCreditCard />,
              label: formatMessage({ id: 'driver.registerPayments' }),
              onTap: send.register,
            },
          ]}
        />
      )}
      {payments.length > 0 ? (
        <table className={styles.payments}>
          <thead>
            <tr>
              <th>{formatMessage({ id: 'driver.paymentsRegistered' })}</th>
              <th>{formatMessage({ id: 'general.total' })}</th>
              <th>{formatMessage({ id: 'driver.amountEnabled' })}</th>
            </tr>
          </thead>
          <tbody>
            {payments.map(({ sequence, paymentMethod, amount = 0 }) => (
              <tr key={sequence}>
                <td>{paymentMethod?.description}</td>
                <td>
                  <Money amount={amount} />
                </td>
                <td>
                  <Money amount={enabled[paymentMethod?.id ?? ''] ?? 0} />
                </td>
              </tr>
            ))}
          </tbody>
        </table>
      ) : (
        <p className={styles.none}>{formatMessage({ id: 'driver.noPaymentRegistered' })}</p>
      )}
    </section>
  )
})
