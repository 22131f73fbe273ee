import IconCheck from '@tabler/icons-react/icons/IconCheck'
import { useIntl } from 'react-intl'
import { getAllowDamaged } from '../../../configuration/selectors'
import { ActionButton } from '../../../frame/ActionButton'
import { PageWithToolbars } from '../../../frame/PageWithToolbars'
import { Badge } from '../../../kit/Badge'
import { Card, Cards } from '../../../kit/Card'
import { ListRow } from '../../../kit/ListRow'
import { NumberField } from '../../../kit/NumberField'
import { Placeholder } from '../../../kit/Placeholder'
import { SelectField } from '../../../kit/SelectField'
import { checkPricesAfterEditItem, deliveryDetailActions } from '../../../route/actions'
import type { ItemEdit } from '../../../route/itemChecking/rows'
import type { SizeAlias } from '../../../route/records'
import { getSlotUnit } from '../../../route/rules/sizes'
import { getItemTitle } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import { subtract } from '../../../util/decimal'
import { maskNumber } from '../../../util/maskNumber'
import { deliveryDetailSelectors } from '../../selectors'
import styles from './EditItemDetailsPage.module.css'
import { getEditedSlots, getGroupBeingEdited } from './itemBeingEdited'
import { type EditedSlot, toItemEdit } from './itemEdit'
import { getRowEntity } from './rowEntity'
import { StopLine } from './StopLine'
import { SIZE_ALIAS_FALLBACK } from './shownSizes'
import { useGroupTitle } from './useGroupTitle'

interface SlotCardProps extends EditedSlot {
  readonly unit?: SizeAlias
  readonly allowsDamaged: boolean
  readonly onChange: (edit: ItemEdit) => void
}

function SlotCard({
  slot,
  planned,
  quantity,
  damaged,
  mostDamaged,
  unit,
  allowsDamaged,
  onChange,
  ...entered
}: SlotCardProps) {
  const { formatMessage, formatNumber, locale } = useIntl()
  const decimals = unit?.sizeDecimalPlaces ?? 0
  const format = (value: number) =>
    formatNumber(value, {
      minimumFractionDigits: decimals,
      maximumFractionDigits: decimals,
      useGrouping: false,
    })
  const parse = (text: string) => maskNumber(text, decimals, locale).value
  const difference = subtract(quantity, planned)
  return (
    <Card
      title={unit?.description ?? unit?.key ?? SIZE_ALIAS_FALLBACK}
      aside={
        difference !== 0 && (
          <Badge tone="warning">{formatNumber(difference, { signDisplay: 'always' })}</Badge>
        )
      }
    >
      <div className={styles.fields}>
        <NumberField
          label={formatMessage({ id: 'quantity' })}
          unit={`/ ${format(planned)}`}
          value={quantity}
          format={format}
          parse={parse}
          error={entered.error && formatMessage({ id: entered.error })}
          onChange={value => onChange({ [`quantity${slot}`]: value })}
        />
        {allowsDamaged && (
          <NumberField
            label={formatMessage({ id: 'damaged' })}
            value={damaged}
            max={mostDamaged}
            format={format}
            parse={parse}
            onChange={value => onChange({ [`damaged${slot}`]: value })}
          />
        )}
        {entered.reasons.length > 0 && (
          <SelectField
            label={formatMessage({ id: 'reason' })}
            placeholder={formatMessage({ id: 'driver.reason.select' })}
            options={entered.reasons.map(({ id, description = '' }) => ({
              value: String(id),
              label: description,
            }))}
            value={String(entered.reason ?? '')}
            error={entered.isReasonMissing}
            onChange={id => onChange({ [`reason${slot}`]: Number(id) })}
          />
        )}
      </div>
    </Card>
  )
}

/** What was really delivered or picked up of an item. */
export const EditItemDetailsPage = bind(
  {
    item: deliveryDetailSelectors.getItemOrGroupBeingEdited,
    group: getGroupBeingEdited,
    slots: getEditedSlots,
    allowsDamaged: getAllowDamaged,
    isLoading: deliveryDetailSelectors.isBuildingGroups,
  },
  { change: deliveryDetailActions.changeValuesBeingEdited, confirm: checkPricesAfterEditItem },
)(({ item, group, slots, allowsDamaged, isLoading, change, confirm }) => {
  const { formatMessage } = useIntl()
  const groupTitle = useGroupTitle(group)
  const fault = slots.find(({ error, isReasonMissing }) => error || isReasonMissing)
  const title = formatMessage({ id: 'driver.StopDetail.Time.Arrival' })
  if (!item) {
    return (
      <PageWithToolbars title={title}>
        <Placeholder
          isLoading={isLoading}
          text={formatMessage({ id: isLoading ? 'driver.loading.data' : 'loader.nothing.found' })}
        />
      </PageWithToolbars>
    )
  }
  return (
    <PageWithToolbars
      title={title}
      bottomBarItemsRight={
        <ActionButton
          id="confirm"
          label={formatMessage({ id: 'general.button.confirm' })}
          icon={<IconCheck />}
          isDisabled={fault !== undefined}
          explain={fault?.error ?? 'selfBilling.error.adjust'}
          action={() => confirm(item, toItemEdit(slots))}
        />
      }
    >
      <StopLine />
      <ListRow
        title={getItemTitle(item)}
        subtitle={`${formatMessage({ id: 'driver.item.editing' })} · ${groupTitle}`}
      />
      <Cards>
        {slots.map(slot => (
          <SlotCard
            key={slot.slot}
            {...slot}
            unit={getSlotUnit(getRowEntity(item), slot.slot)}
            allowsDamaged={allowsDamaged}
            onChange={edit => change(item, edit)}
          />
        ))}
      </Cards>
    </PageWithToolbars>
  )
})
