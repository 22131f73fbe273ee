import { useEffect } from 'react'
import { useIntl } from 'react-intl'
import { Card } from '../../kit/Card'
import { RowFields } from '../../kit/RowFields'
import { SelectField } from '../../kit/SelectField'
import { setCurrentOrderClassId, setCurrentPaymentMethodId } from '../../route/actions'
import {
  getAvailableOrderClassForNewOrder,
  getCurrentOrderClass,
  getCurrentOrderClassId,
  getCurrentPaymentMethodId,
  getPaymentMethodBySelectedLocation,
} from '../../route/selectors'
import { bind } from '../../store/bind'
import type { RootState } from '../../store/state'

interface Choice {
  readonly id: number
  readonly key?: string
  readonly description?: string
}
const toOption = ({ id, key, description }: Choice) => ({
  value: String(id),
  label: [key, description].filter(Boolean).join(' '),
})

/** What kind of order it is, and how it's paid. */
export const OrderInformationCard = bind(
  {
    classes: getAvailableOrderClassForNewOrder,
    chosenClass: getCurrentOrderClass,
    classId: getCurrentOrderClassId,
    methods: getPaymentMethodBySelectedLocation,
    methodId: getCurrentPaymentMethodId,
    isChecked: (state: RootState) => state.route.entities.isQuantityProductsIsZero,
  },
  { chooseClass: setCurrentOrderClassId, chooseMethod: setCurrentPaymentMethodId },
)(({ classes, chosenClass, classId, methods, methodId, isChecked, chooseClass, chooseMethod }) => {
  const { formatMessage } = useIntl()
  // The only class needn't be chosen.
  useEffect(() => {
    if (classId === undefined && chosenClass.id !== undefined) chooseClass(chosenClass.id)
  }, [classId, chosenClass, chooseClass])
  if (classes.length + methods.length === 0) return null
  const placeholder = formatMessage({ id: 'driver.select.order.class' })
  return (
    <Card isFlush title={formatMessage({ id: 'driver.order.information' })}>
      <RowFields>
        {classes.length > 0 && (
          <SelectField
            label={formatMessage({ id: 'driver.order.class' })}
            placeholder={chosenClass.id === undefined ? placeholder : undefined}
            options={classes.map(toOption)}
            value={String(chosenClass.id ?? '')}
            onChange={id => chooseClass(Number(id))}
            error={isChecked && chosenClass.id === undefined && placeholder}
          />
        )}
        {methods.length > 0 && (
          <SelectField
            label={formatMessage({ id: 'driver.methodPayment' })}
            placeholder={placeholder}
            options={methods.map(toOption)}
            value={String(methodId ?? '')}
            onChange={id => chooseMethod(id ? Number(id) : undefined)}
          />
        )}
      </RowFields>
    </Card>
  )
})
