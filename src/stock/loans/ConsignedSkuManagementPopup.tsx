import { useIntl } from 'react-intl'
import { Dialog } from '../../kit/Dialog'
import { QuantityField } from '../../kit/QuantityField'
import { SelectField } from '../../kit/SelectField'
import type { SizeAlias, SizeSlot } from '../../route/records'
import { getSelectedConsignedSku, getSkuKey, getSkuTitle } from '../../route/selectors'
import { SIZE_ALIAS_FALLBACK } from '../../stopService/pages/items/shownSizes'
import { bind } from '../../store/bind'
import { changeLoanSkuPopupData, consignedSkuManagementPopupActions } from '../../ui/actions'
import { confirmQuantities, getEditedRows } from './editLoan'

const nameOf = (unit?: SizeAlias) => unit?.description ?? unit?.key ?? SIZE_ALIAS_FALLBACK

/** How much is lent, or comes back of an earlier loan. */
export const ConsignedSkuManagementPopup = bind(
  { loan: getSelectedConsignedSku, rows: getEditedRows },
  {
    changeQuantity: (slot: SizeSlot, quantity: number) =>
      changeLoanSkuPopupData({ [`actualSize${slot}`]: quantity }),
    changeUnit: (slot: SizeSlot, unit: SizeAlias) => changeLoanSkuPopupData({ [`size${slot}Alias`]: unit }),
    confirm: () => confirmQuantities,
    cancel: () => consignedSkuManagementPopupActions.resetReducerState(),
  },
)(({ loan, rows, changeQuantity, changeUnit, confirm, cancel }) => {
  const { formatMessage, locale } = useIntl()
  return (
    <Dialog
      title={formatMessage({ id: 'driver.edit.quantity' })}
      text={`${getSkuKey(loan.sku)} ${getSkuTitle(loan.sku)}`}
      positive={{ label: formatMessage({ id: 'general.button.confirm' }), onTap: confirm }}
      negative={{ label: formatMessage({ id: 'general.button.cancel' }), onTap: cancel }}
      onCancel={cancel}
    >
      <QuantityField
        label={formatMessage({ id: 'driver.list.header.quantity' })}
        locale={locale}
        quantities={rows.map(({ slot, quantity, unit, units = [], max }) => ({
          key: slot,
          unit: nameOf(unit),
          choice:
            units.length > 1 ? (
              <SelectField
                label={formatMessage({ id: 'driver.list.header.unit' })}
                hidesLabel
                options={units.map(each => ({ value: String(each.id), label: nameOf(each) }))}
                value={String(unit?.id)}
                onChange={id => {
                  const chosen = units.find(each => String(each.id) === id)
                  if (chosen) changeUnit(slot, chosen)
                }}
              />
            ) : undefined,
          aside: max && `/ ${max}`,
          value: quantity,
          decimals: unit?.sizeDecimalPlaces,
          max,
        }))}
        onChange={(slot, quantity) =>
          changeQuantity(slot, Math.min(quantity, rows.find(row => row.slot === slot)?.max ?? quantity))
        }
      />
    </Dialog>
  )
})
