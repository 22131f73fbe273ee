import { useIntl } from 'react-intl'
import { Dialog } from '../../kit/Dialog'
import { QuantityField } from '../../kit/QuantityField'
import { SelectField } from '../../kit/SelectField'
import {
  cleanValuesChanged,
  firstValueChanged,
  saveSelfBilling,
  secondValueChanged,
  selectSelfBillingReasonCode,
  thirdValueChanged,
  typeSelfBillingChanged,
} from '../../route/actions'
import {
  type SelfBillingType,
  TYPE_SELF_BILLING_EXCEEDING,
  TYPE_SELF_BILLING_MISSING,
} from '../../route/actions/selfBilling'
import type { SizeSlot } from '../../route/records'
import { getOfferedUnits } from '../../route/rules/saleUnits'
import { bind } from '../../store/bind'
import type { Sendable } from '../../store/sendable'
import { selfBillingPopupActions } from '../../ui/actions'
import {
  getEnteredQuantities,
  getSelfBilling,
  getSelfBillingReasonCode,
  getSelfBillingReasonCodeSelected,
  getTypeSelfBillingChanged,
} from './entries'

const CHANGES = { 1: firstValueChanged, 2: secondValueChanged, 3: thirdValueChanged }

const MISSING = { value: TYPE_SELF_BILLING_MISSING, label: 'selfBilling.type.missing' } as const
const EXCEEDING = { value: TYPE_SELF_BILLING_EXCEEDING, label: 'selfBilling.type.exceeding' } as const

const close: Sendable = [
  selfBillingPopupActions.resetReducerState(),
  typeSelfBillingChanged(),
  selectSelfBillingReasonCode(),
  cleanValuesChanged(),
]

/** How much of a product is missing or left over, and why. */
export const SelfBillingPopup = bind(
  {
    row: getSelfBilling,
    type: getTypeSelfBillingChanged,
    reasons: getSelfBillingReasonCode,
    reasonId: getSelfBillingReasonCodeSelected,
    quantities: getEnteredQuantities,
  },
  {
    changeQuantity: (slot: SizeSlot, quantity: number) => CHANGES[slot](quantity, slot),
    chooseType: (type?: SelfBillingType) => [typeSelfBillingChanged(type), selectSelfBillingReasonCode()],
    chooseReason: (id: string) => selectSelfBillingReasonCode(Number(id) || undefined),
    save: () => [saveSelfBilling(), close],
    cancel: () => close,
  },
)(({ row, type, reasons, reasonId, quantities, ...send }) => {
  const { formatMessage, locale } = useIntl()
  const hasQuantity = quantities.some(quantity => quantity > 0)
  // What was never planned can't be missing.
  const types = row?.isPlannedForRoute === false ? [EXCEEDING] : [MISSING, EXCEEDING]
  return (
    <Dialog
      title={formatMessage({ id: 'selfBilling.edit.title' })}
      text={row?.skuDescription}
      positive={{
        label: formatMessage({ id: 'general.button.confirm' }),
        onTap: () => type && reasonId !== undefined && hasQuantity && send.save(),
      }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: send.cancel }}
      onCancel={send.cancel}
      isTall
    >
      <QuantityField
        label={formatMessage({ id: 'selfBilling.quantity' })}
        locale={locale}
        quantities={getOfferedUnits(row?.sku ?? {}, true).map(({ slot, unit }) => ({
          key: slot,
          unit: unit.description ?? unit.key ?? '',
          value: quantities[slot - 1] ?? 0,
          decimals: unit.sizeDecimalPlaces,
        }))}
        onChange={send.changeQuantity}
        error={!hasQuantity && formatMessage({ id: 'selfBilling.error.quantity' })}
      />
      <SelectField
        label={formatMessage({ id: 'selfBilling.title.status' })}
        options={types.map(({ value, label }) => ({ value, label: formatMessage({ id: label }) }))}
        value={type ?? ''}
        placeholder={formatMessage({ id: 'survey.selectAnOption' })}
        onChange={chosen => send.chooseType(types.find(({ value }) => value === chosen)?.value)}
        error={!type && formatMessage({ id: 'selfBilling.error.status' })}
      />
      <SelectField
        label={formatMessage({ id: 'selfBilling.title.adjust' })}
        options={reasons.map(({ value, label }) => ({ value: String(value), label }))}
        value={String(reasonId ?? '')}
        placeholder={formatMessage({
          id: type && reasons.length === 0 ? 'loader.nothing.found' : 'survey.selectAnOption',
        })}
        onChange={send.chooseReason}
        error={reasonId === undefined && formatMessage({ id: 'selfBilling.error.adjust' })}
      />
    </Dialog>
  )
})
