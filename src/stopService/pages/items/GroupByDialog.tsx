import { useIntl } from 'react-intl'
import type { TextKey } from '../../../i18n/messages'
import { PickerDialog } from '../../../kit/PickerDialog'
import { BRAND, LINE_ITEM, ORDER, ROUTE, SKU, STOP, TRANSPORT } from '../../../route/recordKinds'

const LABELS: Readonly<Record<string, TextKey>> = {
  [ROUTE]: 'loader.route',
  [TRANSPORT]: 'driver.transport',
  [STOP]: 'loader.stop',
  [ORDER]: 'loader.order',
  [LINE_ITEM]: 'loader.lineItem',
  [SKU]: 'loader.sku',
  [BRAND]: 'driver.sku.brand',
}

interface GroupByDialogProps {
  readonly options: readonly string[]
  readonly value?: string
  readonly onPick: (option: string) => void
  readonly onClose: () => void
}

export function GroupByDialog({ options, value, onPick, onClose }: GroupByDialogProps) {
  const { formatMessage } = useIntl()
  return (
    <PickerDialog
      title={formatMessage({ id: 'loader.change.groupby' })}
      options={options.map(option => ({
        value: option,
        label: formatMessage({ id: LABELS[option] ?? 'loader.none' }),
      }))}
      value={value}
      onPick={onPick}
      onCancel={onClose}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: onClose }}
    />
  )
}
