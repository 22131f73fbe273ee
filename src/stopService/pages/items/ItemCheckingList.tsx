import IconChevronsDown from '@tabler/icons-react/icons/IconChevronsDown'
import IconChevronsUp from '@tabler/icons-react/icons/IconChevronsUp'
import IconListDetails from '@tabler/icons-react/icons/IconListDetails'
import { type ComponentType, type ReactNode, useLayoutEffect, useMemo, useRef } from 'react'
import { useIntl } from 'react-intl'
import { IconButton } from '../../../kit/IconButton'
import { SearchList } from '../../../kit/SearchList'
import type { ItemCheckingActions } from '../../../route/itemChecking/itemChecking'
import {
  type ItemCheckingSelectors,
  isRowInFilter,
  type ShownGroup,
} from '../../../route/itemChecking/itemCheckingSelectors'
import type { ItemRow } from '../../../route/itemChecking/rows'
import { bind } from '../../../store/bind'
import type { RootState } from '../../../store/state'
import { closeGroupByDialog, openGroupByDialog } from '../../../ui/actions'
import { isGroupByDialogOpen } from '../../../ui/selectors'
import { GroupByDialog } from './GroupByDialog'

export interface GroupProps {
  readonly group: ShownGroup
}
export interface ItemProps extends GroupProps {
  readonly item: ItemRow
}

interface ItemCheckingListConfig {
  readonly itemCheckingActions: ItemCheckingActions
  readonly itemCheckingSelectors: ItemCheckingSelectors<RootState>
  readonly GroupComponent: ComponentType<GroupProps>
  readonly ItemComponent: ComponentType<ItemProps>
  /** The rows outlive the list. */
  readonly keepDataOnUnmount?: boolean
}

interface ItemCheckingListProps {
  /** Beside the search field. */
  readonly tools?: ReactNode
  /** Above the rows. */
  readonly header?: ReactNode
}

type Row = GroupProps & Partial<ItemProps>

/** Groups and the items of those that are open, one below the other. A search leaves out what it doesn't find. */
const toRows = (groups: readonly ShownGroup[], filter: string): readonly Row[] =>
  groups
    .filter(group => group.visibleItems.length > 0 || isRowInFilter(group, filter))
    .flatMap(group => [
      { group },
      ...(group.isCollapsed ? [] : group.visibleItems.map(item => ({ group, item }))),
    ])

/** Makes the list in which the items of a stop, or of the truck, are checked or looked at. */
export function createItemCheckingList({
  itemCheckingActions: actions,
  itemCheckingSelectors: selectors,
  GroupComponent,
  ItemComponent,
  keepDataOnUnmount = false,
}: ItemCheckingListConfig): ComponentType<ItemCheckingListProps> {
  const renderRow = ({ group, item }: Row) =>
    item ? <ItemComponent group={group} item={item} /> : <GroupComponent group={group} />

  return bind(
    {
      groups: selectors.getGroups,
      groupOptions: selectors.getICGroupOptions,
      groupBy: selectors.getICGroupBy,
      filter: selectors.getFilter,
      isBuildingGroups: selectors.isBuildingGroups,
      isGroupByDialogOpen,
    },
    {
      open: () => [actions.resetGroupings(), actions.startItemChecking()],
      comeBack: () => actions.startItemChecking(),
      leave: () => (keepDataOnUnmount ? [] : actions.resetGroupings()),
      changeFilter: actions.changeFilter,
      expandAll: actions.expandAll,
      collapseAll: actions.collapseAll,
      changeGroupBy: (option: string) => [actions.changeGroupBy(option), closeGroupByDialog()],
      openGroupByDialog,
      closeGroupByDialog,
    },
  )<ItemCheckingListProps>(props => {
    const { groups, groupOptions, filter, isBuildingGroups, open, comeBack, leave, tools, header } = props
    const { formatMessage } = useIntl()
    const isOpen = useRef(false)
    // Before the list is drawn: rows that were made for another stop are never seen.
    useLayoutEffect(() => {
      if (isOpen.current) comeBack()
      else open()
      isOpen.current = true
      return leave
    }, [open, comeBack, leave])
    const rows = useMemo(() => toRows(groups, filter), [groups, filter])
    const isAllCollapsed = groups.every(({ isCollapsed }) => isCollapsed)
    return (
      <>
        <SearchList
          search={{
            placeholder: formatMessage({ id: 'DetailListForm.Search' }),
            value: filter,
            onChange: props.changeFilter,
          }}
          tools={
            <>
              {groups.length > 0 && (
                <IconButton
                  icon={isAllCollapsed ? <IconChevronsDown /> : <IconChevronsUp />}
                  label={formatMessage({ id: isAllCollapsed ? 'list.showItems' : 'list.hideItems' })}
                  onTap={isAllCollapsed ? props.expandAll : props.collapseAll}
                />
              )}
              {groupOptions.length > 1 && (
                <IconButton
                  icon={<IconListDetails />}
                  label={formatMessage({ id: 'loader.change.groupby' })}
                  onTap={props.openGroupByDialog}
                />
              )}
              {tools}
            </>
          }
          header={header}
          rows={rows}
          getKey={({ group, item }) => `${group.rowId} ${item?.rowId ?? ''}`}
          rowHeight={73}
          renderRow={renderRow}
          // Rows that are there stay while they're made anew, so that nothing moves under the driver's thumb.
          loadingText={
            isBuildingGroups && groups.length === 0 ? formatMessage({ id: 'driver.loading.data' }) : undefined
          }
          emptyText={formatMessage({ id: filter ? 'list.noResults' : 'loader.nothing.found' })}
        />
        {props.isGroupByDialogOpen && (
          <GroupByDialog
            options={groupOptions}
            value={props.groupBy}
            onPick={props.changeGroupBy}
            onClose={props.closeGroupByDialog}
          />
        )}
      </>
    )
  })
}
