import { useIntl } from 'react-intl'
import { NUMBER_CONFIG } from '../../i18n/formats'
import { QuantityField } from '../../kit/QuantityField'
import { RowFields } from '../../kit/RowFields'
import type { SaleUnit } from '../../route/rules/saleUnits'

interface UnitsFieldProps {
  readonly units: readonly (SaleUnit & {
    readonly value: number
    /** Below the unit, such as what is left. */
    readonly aside?: string
    readonly max?: number
  })[]
  readonly onChange: (name: SaleUnit['name'], quantity: number) => void
  readonly error?: string | false
  readonly disabled?: boolean
}

/** How much of a product, in each of its units. Stands in the product's row. */
export function UnitsField({ units, ...field }: UnitsFieldProps) {
  const { formatMessage, locale } = useIntl()
  return (
    <RowFields>
      <QuantityField
        {...field}
        label={formatMessage({ id: 'selfBilling.quantity' })}
        locale={locale}
        quantities={units.map(({ name, unit, ...quantity }) => ({
          ...quantity,
          key: name,
          unit: unit.description ?? unit.key ?? '',
          decimals: unit.sizeDecimalPlaces,
        }))}
      />
    </RowFields>
  )
}

/** A quantity as text, with its unit. */
export function useQuantityText() {
  const { formatNumber } = useIntl()
  return (quantity: number, { unit }: Pick<SaleUnit, 'unit'>) =>
    `${formatNumber(quantity, NUMBER_CONFIG)} ${unit.key ?? unit.description ?? ''}`.trim()
}
