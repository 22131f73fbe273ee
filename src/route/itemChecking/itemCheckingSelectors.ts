import { createSelector } from 'reselect'
import { deriveEach } from '../../store/deriveEach'
import { sortByKey } from '../../util/collections'
import { MANIFEST, ORDER, STOP } from '../recordKinds'
import type { ItemCheckingState, RowInWorkName } from './itemChecking'
import type { ItemCheckingArguments, ItemLevel } from './itemGroups'
import { calculateItemStatus, calculateMultipleItemsStatus, type ItemStatus } from './itemStatus'
import type { CheckedEntity, GroupRow, ItemCheckingRow, ItemRow } from './rows'

/** What a search looks at; which of it a record has depends on its kind. */
interface SearchedEntity extends CheckedEntity {
  readonly number?: string
  readonly lineItemID?: string
  readonly barcode?: string
  readonly boxKey?: string
  readonly location?: { readonly key?: string; readonly description?: string }
  readonly transport?: { readonly key?: string }
  readonly sku?: {
    readonly key?: string
    readonly brand?: string
    readonly description?: string
    readonly barcode?: string
  }
}

const getSkuTexts = ({ sku }: SearchedEntity) => [sku?.key, sku?.brand, sku?.description, sku?.barcode]

function getSearchedTexts({ type, entity }: Pick<ItemCheckingRow, 'type' | 'entity'>) {
  const searched = entity as SearchedEntity
  switch (type) {
    case STOP:
      return [searched.location?.key, searched.location?.description]
    case ORDER:
      return [searched.number]
    case MANIFEST:
      return [searched.transport?.key, ...getSkuTexts(searched)]
    default:
      return [searched.lineItemID, searched.barcode, searched.boxKey, ...getSkuTexts(searched)]
  }
}

/** Tells whether the text stands anywhere in what names the row. An empty text does. */
export function isRowInFilter(row: Pick<ItemCheckingRow, 'type' | 'entity'>, text: string): boolean {
  const wanted = text.trim().toUpperCase()
  return !wanted || getSearchedTexts(row).some(value => value?.toUpperCase().includes(wanted))
}

/** A group as the list shows it. */
export interface ShownGroup extends GroupRow {
  readonly status: ItemStatus
  readonly isCollapsed: boolean
  /** What the search leaves, in the order in which it's shown. */
  readonly visibleItems: readonly ItemRow[]
}

interface GroupParts extends Pick<ShownGroup, 'status' | 'isCollapsed'> {
  readonly group: GroupRow
  readonly filter: string
}

const getPlace = ({ entity }: ItemRow) => {
  const { lineItemID, sku } = entity as SearchedEntity
  return lineItemID ?? sku?.key ?? ''
}

const showGroup = ({ group, filter, ...shown }: GroupParts): ShownGroup => ({
  ...group,
  ...shown,
  visibleItems: sortByKey(
    Object.values(group.items).filter(item => isRowInFilter(item, filter)),
    getPlace,
  ),
})

interface ItemCheckingInputs<State> {
  /** The ways in which the rows can be grouped, the usual one first. */
  readonly getICGroupOptions: (state: State) => readonly string[]
  readonly getICDetailLevel: (state: State) => ItemLevel
  /** The records of which the rows are made. */
  readonly getICTables: (
    state: State,
  ) => Omit<ItemCheckingArguments, 'groupOptions' | 'detailLevel' | 'route'>
}

export type ItemCheckingSelectors<State> = ReturnType<typeof createItemCheckingSelectors<State>>

/** `getFragment` finds the list's state. */
export function createItemCheckingSelectors<State>(
  getFragment: (state: State) => ItemCheckingState,
  inputs: ItemCheckingInputs<State>,
) {
  const field =
    <Name extends keyof ItemCheckingState>(name: Name) =>
    (state: State): ItemCheckingState[Name] =>
      getFragment(state)[name]
  const getGroupings = field('groupings')
  const getCurrentValidations = field('currentValidations')

  /** What the driver chose may no longer be offered. */
  const getICGroupBy = (state: State): string | undefined => {
    const options = inputs.getICGroupOptions(state)
    return options.find(option => option === getFragment(state).groupBy) ?? options[0]
  }
  const getRows = createSelector([getGroupings, getICGroupBy], (groupings, groupBy) =>
    sortByKey(Object.values(groupings[groupBy ?? '']?.groups ?? {}), ({ rowId }) => rowId),
  )

  const getRowInWork =
    (name: RowInWorkName) =>
    (state: State): ItemCheckingRow | undefined => {
      const { groupRowId, itemRowId = '' } = getFragment(state)[name] ?? {}
      const group = getRows(state).find(({ rowId }) => rowId === groupRowId)
      return group?.items[itemRowId] ?? group
    }

  return {
    ...inputs,
    getICGroupBy,
    getFilter: field('filter'),
    getCurrentValidations,
    isBuildingGroups: field('isBuildingGroups'),
    isUnreported: (state: State, rowId: string): boolean =>
      getFragment(state).unreportedChecks?.includes(rowId) ?? false,
    /** The groups in the order of the list. When the driver checks a row, the others stay the same records. */
    getGroups: deriveEach({
      items: createSelector([getRows], groups => groups.map(group => ({ id: group.rowId, group }))),
      inputs: [getFragment],
      partsOf: ({ group }, list: ItemCheckingState) => ({
        group,
        filter: list.filter,
        isCollapsed: list.individualCollapse[group.rowId] ?? list.globalCollapse,
        status: calculateMultipleItemsStatus(Object.values(group.items), list.currentValidations),
      }),
      make: showGroup,
    }),
    getItems: createSelector([getRows], groups => groups.flatMap(({ items }) => Object.values(items))),
    getItemStatus: (state: State, { item }: { readonly item: ItemRow }): ItemStatus =>
      calculateItemStatus(item, getCurrentValidations(state)),
    getItemOrGroupBeingEdited: getRowInWork('itemBeingEdited'),
    getItemOrGroupBeingDelivered: getRowInWork('itemBeingDelivered'),
    getItemOrGroupBeingPickedUp: getRowInWork('itemBeingPickedUp'),
    getItemBeingCanceled: getRowInWork('itemBeingCanceled'),
    /** What is typed for the row that is being edited. */
    getValuesBeingEdited: (state: State) => getFragment(state).itemBeingEdited?.values,
  }
}
