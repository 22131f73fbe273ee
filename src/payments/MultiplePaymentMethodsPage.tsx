import IconCheck from '@tabler/icons-react/icons/IconCheck'
import { useIntl } from 'react-intl'
import { getAllowMultiplePaymentMethods } from '../configuration/selectors'
import { ActionButton } from '../frame/ActionButton'
import { PageWithToolbars } from '../frame/PageWithToolbars'
import { Card, Cards } from '../kit/Card'
import { Figure } from '../kit/Figure'
import { SelectField } from '../kit/SelectField'
import { getAmountRemaining, getOrderPayments, getRelatedPaymentMethods } from '../route/selectors'
import { StopLine } from '../stopService/pages/items/StopLine'
import { bind } from '../store/bind'
import { addMethod, canRegister, isComplete, registerPayments } from './changePayments'
import { Money } from './Money'
import { PaymentCard } from './PaymentCard'

/** How the customer pays: with one method or several. */
export const MultiplePaymentMethodsPage = bind(
  {
    payments: getOrderPayments,
    remaining: getAmountRemaining,
    getMethods: getRelatedPaymentMethods,
    canSplit: getAllowMultiplePaymentMethods,
    canRegister,
    isComplete,
  },
  { addMethod, register: () => registerPayments },
)(({ payments, remaining, getMethods, canSplit, canRegister, isComplete, addMethod, register }) => {
  const { formatMessage } = useIntl()
  const methods = getMethods({})
  return (
    <PageWithToolbars
      title={formatMessage({ id: 'driver.changePayment' })}
      bottomBarItemsRight={
        <ActionButton
          id="register"
          label={formatMessage({ id: 'driver.registerPayment' })}
          icon={<IconCheck />}
          isNext={isComplete}
          isDisabled={!canRegister}
          explain="driver.selectPaymentMethod"
          action={register}
        />
      }
    >
      <StopLine />
      <Cards>
        <Card>
          <Figure
            value={<Money amount={remaining} />}
            label={formatMessage({ id: 'driver.remainingAmount' })}
            tone={remaining === 0 ? 'positive' : 'warning'}
          />
        </Card>
        {payments.map(payment => (
          <PaymentCard key={payment.sequence} payment={payment} />
        ))}
        {canSplit && (
          <Card>
            <SelectField
              label={formatMessage({ id: 'driver.selectPaymentMethod' })}
              placeholder={formatMessage({ id: 'driver.selectPaymentMethod' })}
              options={methods.map(({ label = '', value }) => ({ label, value: String(value) }))}
              value=""
              onChange={methodId => addMethod(Number(methodId))}
              disabled={methods.length === 0}
            />
          </Card>
        )}
      </Cards>
    </PageWithToolbars>
  )
})
