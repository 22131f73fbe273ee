import type { ComponentType } from 'react'
import { type IntlShape, useIntl } from 'react-intl'
import { getCurrency } from '../../../i18n/selectors'
import { ListRow } from '../../../kit/ListRow'
import { type Size, SizeView } from '../../../kit/SizeView'
import type { ItemCheckingActions } from '../../../route/itemChecking/itemChecking'
import type { ItemCheckingSelectors } from '../../../route/itemChecking/itemCheckingSelectors'
import type { ItemStatus } from '../../../route/itemChecking/itemStatus'
import type { ItemCheckingRow } from '../../../route/itemChecking/rows'
import { sumChildSizes } from '../../../route/rules/sizeSums'
import { clearActualSizes } from '../../../route/rules/sizes'
import { getItemTitle, getOwnFields } from '../../../route/selectors'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { Amount } from './Amount'
import { CheckMark, getGroupMark } from './CheckMark'
import { createItemCheckingList, type GroupProps, type ItemProps } from './ItemCheckingList'
import { ItemListRow } from './ItemListRow'
import { Lines } from './Lines'
import { getGroupNote } from './orderNote'
import { getRowEntity } from './rowEntity'
import { getShownSizes } from './shownSizes'
import { useGroupTitle } from './useGroupTitle'

export interface ProductListConfig {
  readonly itemCheckingActions: ItemCheckingActions
  readonly itemCheckingSelectors: ItemCheckingSelectors<RootState>
  /** The driver says of each product whether it's there. Otherwise it's a list to look at, with prices. */
  readonly isChecked?: boolean
  readonly keepDataOnUnmount?: boolean
}

/** Makes a list of products, grouped like the goods of a stop. */
export function createProductList({ isChecked = false, ...list }: ProductListConfig): ComponentType {
  const { itemCheckingActions: actions, itemCheckingSelectors: selectors } = list
  const toggle = (row: ItemCheckingRow, status: ItemStatus) =>
    status === 'OK' ? actions.removeItem(row) : actions.validateItem(row)

  const getSizes = (
    intl: IntlShape,
    status: ItemStatus,
    ...items: readonly ItemCheckingRow[]
  ): readonly Size[] => {
    // What lies on the truck has its quantities under other names than what was ordered: the sum has them all.
    const sizes = sumChildSizes({}, items.map(getRowEntity))
    return isChecked
      ? getShownSizes(intl, clearActualSizes(sizes), status !== 'REMOVED')
      : getShownSizes(intl, sizes)
  }
  const renderPrice = (row: ItemCheckingRow) =>
    !isChecked && row.entity.totalPrice ? <Amount of={getRowEntity(row)} /> : undefined

  const GroupComponent = bind(
    { currency: getCurrency, validations: selectors.getCurrentValidations },
    { changeCollapse: actions.changeGroupCollapse, toggle },
  )<GroupProps>(({ group, currency, validations, changeCollapse, toggle }) => {
    const intl = useIntl()
    const title = useGroupTitle(group)
    const { status, isCollapsed } = group
    return (
      <ListRow
        title={title}
        subtitle={<Lines text={getGroupNote(group, currency, intl)} />}
        details={<SizeView sizes={getSizes(intl, status, ...Object.values(group.items))} />}
        right={renderPrice(group)}
        isExpanded={!isCollapsed}
        onTap={() => changeCollapse(group, !isCollapsed)}
        control={
          isChecked && (
            <CheckMark
              status={getGroupMark(group, validations)}
              label={title}
              onTap={() => toggle(group, status)}
            />
          )
        }
      />
    )
  })

  const ItemComponent = bind(
    { status: selectors.getItemStatus },
    { toggle },
  )<ItemProps>(({ item, status, toggle }) => {
    const title = getItemTitle(item)
    const onTap = isChecked ? () => toggle(item, status) : undefined
    return (
      <ItemListRow
        left={<SizeView isLarge sizes={getSizes(useIntl(), status, item)} />}
        title={title}
        subtitle={getOwnFields(getRowEntity(item))}
        details={renderPrice(item)}
        onTap={onTap}
        control={isChecked && <CheckMark status={status} label={title} onTap={onTap} />}
      />
    )
  })

  return createItemCheckingList({ ...list, GroupComponent, ItemComponent })
}
