import { createFragmentTypes } from '../../fragments/fragment'
import type { Id, Table } from '../../server/records'
import { type ActionType, action } from '../../store/action'
import { createReducer, replaceOn } from '../../store/reducer'
import { createRequestActionSet } from '../../store/requestActionSet'
import { SLOTS } from '../rules/sizes'
import type { ItemCheckingArguments } from './itemGroups'
import { isAsPlanned, isByPlan, isRefusal } from './itemStatus'
import {
  type GroupRow,
  getItemIds,
  type ItemCheckingGroupings,
  type ItemCheckingRow,
  type ItemEdit,
  type ItemValidation,
} from './rows'

/** The row that the driver works on. Without `itemRowId` it's the group. */
interface RowInWork {
  readonly itemRowId?: string
  readonly groupRowId: string
}

export interface ItemCheckingState {
  readonly filter: string
  readonly currentValidations: Table<ItemValidation>
  /** The rows of which the driver said something since the server was last told. */
  readonly unreportedChecks?: readonly string[]
  readonly itemBeingEdited?: RowInWork & { readonly values?: ItemEdit }
  readonly itemBeingDelivered?: RowInWork
  readonly itemBeingPickedUp?: RowInWork
  readonly itemBeingCanceled?: RowInWork
  /** Whether groups are closed, but for those that the driver opened or closed one by one. */
  readonly globalCollapse: boolean
  readonly individualCollapse: Table<boolean>
  readonly groupBy?: string
  readonly isBuildingGroups: boolean
  /** Of the newest build: the answer to an older one is out of date. */
  readonly buildId?: string
  readonly groupings: ItemCheckingGroupings
}

const initialState: ItemCheckingState = {
  filter: '',
  currentValidations: {},
  globalCollapse: true,
  individualCollapse: {},
  isBuildingGroups: false,
  groupings: {},
}

export type ItemCheckingActions = ReturnType<typeof createItemCheckingActions>

export function createItemCheckingActions(moduleName: string, fragmentName = '') {
  const { typeOf, RESET_REDUCER_STATE } = createFragmentTypes(moduleName, fragmentName)
  const ACTION_GROUP_ID = RESET_REDUCER_STATE
  const [, buildName = ''] = typeOf('BUILD_ITEM_CHECKING_GROUPS').split('/')

  const types = {
    /** Tells the routines which list asked. */
    ACTION_GROUP_ID,
    STARTED_ITEM_CHECKING: typeOf<{ readonly actionGroupId: string }>('STARTED_ITEM_CHECKING'),
    CHANGED_FILTER: typeOf<string | undefined>('CHANGED_FILTER'),
    GROUP_COLLAPSE_CHANGED: typeOf<{ readonly group: GroupRow; readonly collapsed: boolean }>(
      'GROUP_COLLAPSE_CHANGED',
    ),
    COLLAPSED_ALL: typeOf('COLLAPSED_ALL'),
    EXPANDED_ALL: typeOf('EXPANDED_ALL'),
    REMOVED_ITEM: typeOf<OfItem & { readonly reason?: Id }>('REMOVED_ITEM'),
    DELIVERED_ITEM: typeOf<OfItem & { readonly reason: Id }>('DELIVERED_ITEM'),
    PICKEDUP_ITEM: typeOf<OfItem & { readonly reason: Id }>('PICKEDUP_ITEM'),
    ITEM_BEING_EDITED_CHANGED: typeOf<OfItem>('ITEM_BEING_EDITED_CHANGED'),
    ITEM_BEING_DELIVERED_CHANGED: typeOf<OfItem>('ITEM_BEING_DELIVERED_CHANGED'),
    ITEM_BEING_PICKEDUP_CHANGED: typeOf<OfItem>('ITEM_BEING_PICKEDUP_CHANGED'),
    ITEM_BEING_CANCELED_CHANGED: typeOf<OfItem>('ITEM_BEING_CANCELED_CHANGED'),
    VALUES_BEING_EDITED_CHANGED: typeOf<OfItem & { readonly values: ItemEdit }>(
      'VALUES_BEING_EDITED_CHANGED',
    ),
    EDITED_ITEM: typeOf<OfItem & { readonly validation: ItemEdit }>('EDITED_ITEM'),
    VALIDATED_ITEM: typeOf<OfItem>('VALIDATED_ITEM'),
    CHANGED_GROUP_BY: typeOf<string | undefined>('CHANGED_GROUP_BY'),
    FINISHED_ITEM_CHECKING: typeOf<{ readonly mustQueueData?: boolean }>('FINISHED_ITEM_CHECKING'),
    REPORTED_CHECKS: typeOf<readonly string[]>('REPORTED_CHECKS'),
    RESET_GROUPINGS: typeOf('RESET_GROUPINGS'),
    RESET_REDUCER_STATE,
    BUILD_ITEM_CHECKING_GROUPS: createRequestActionSet<GroupBuild, ItemCheckingGroupings>(
      moduleName,
      buildName,
    ),
  }

  const ofItem = (type: ActionType<OfItem>) => action(type, (item: ItemCheckingRow) => ({ item }))
  return {
    ...types,
    changeFilter: action(types.CHANGED_FILTER),
    changeGroupBy: action(types.CHANGED_GROUP_BY),
    collapseAll: action(types.COLLAPSED_ALL),
    expandAll: action(types.EXPANDED_ALL),
    changeGroupCollapse: action(types.GROUP_COLLAPSE_CHANGED, (group: GroupRow, collapsed: boolean) => ({
      group,
      collapsed,
    })),
    deliveryItem: action(types.DELIVERED_ITEM, (item: ItemCheckingRow, reason: Id) => ({ item, reason })),
    pickupItem: action(types.PICKEDUP_ITEM, (item: ItemCheckingRow, reason: Id) => ({ item, reason })),
    /** Checks a row as planned; a row that was checked becomes unchecked. */
    validateItem: ofItem(types.VALIDATED_ITEM),
    removeItem: action(types.REMOVED_ITEM, (item: ItemCheckingRow, reason?: Id) => ({ item, reason })),
    changeItemBeingEdited: ofItem(types.ITEM_BEING_EDITED_CHANGED),
    changeItemBeingCanceled: ofItem(types.ITEM_BEING_CANCELED_CHANGED),
    changeItemBeingDelivered: ofItem(types.ITEM_BEING_DELIVERED_CHANGED),
    changeItemBeingPickedUp: ofItem(types.ITEM_BEING_PICKEDUP_CHANGED),
    changeValuesBeingEdited: action(
      types.VALUES_BEING_EDITED_CHANGED,
      (item: ItemCheckingRow, values: ItemEdit) => ({ item, values }),
    ),
    editItem: action(types.EDITED_ITEM, (item: ItemCheckingRow, validation: ItemEdit) => ({
      item,
      validation,
    })),
    startItemChecking: action(types.STARTED_ITEM_CHECKING, (extra: object = {}) => ({
      ...extra,
      actionGroupId: ACTION_GROUP_ID,
    })),
    finishItemChecking: action(
      types.FINISHED_ITEM_CHECKING,
      (payload: { readonly mustQueueData?: boolean } = {}) => payload,
    ),
    /** What was checked of these rows waits for the server. */
    reportChecks: action(types.REPORTED_CHECKS),
    resetGroupings: action(types.RESET_GROUPINGS),
    resetReducerState: action(types.RESET_REDUCER_STATE),
  }
}

interface OfItem {
  readonly item: ItemCheckingRow
}

/** Whoever asks for the rows gives the build a new id. */
type GroupBuild = ItemCheckingArguments & { readonly buildId: string }

/** Says something of a row, or of every item of a group. Without a validation nothing is said of it any more. */
function applyRowValidation(
  state: ItemCheckingState,
  row: ItemCheckingRow,
  validation?: ItemValidation,
): ItemCheckingState {
  const ids = getItemIds(row)
  const currentValidations = { ...state.currentValidations }
  for (const id of ids) {
    if (validation === undefined) delete currentValidations[id]
    else currentValidations[id] = validation
  }
  const unreportedChecks = [...new Set([...(state.unreportedChecks ?? []), ...ids])]
  return { ...state, currentValidations, unreportedChecks }
}

/** A tap checks a row, or takes back what was said of it. One removed without a reason is checked like a new one. */
const toggleRow = (state: ItemCheckingState, row: ItemCheckingRow): ItemCheckingState =>
  applyRowValidation(state, row, getItemIds(row).every(id => state.currentValidations[id]) ? undefined : true)

/** An edit that says nothing but "all" or "nothing" counts as that. */
function resolveEdit(edit: ItemEdit, { entity }: ItemCheckingRow): ItemValidation {
  if (SLOTS.some(slot => edit[`reason${slot}`] || edit[`damaged${slot}`])) return edit
  return isRefusal(edit) ? false : isAsPlanned(entity, edit) || edit
}

const toRowInWork = (row: ItemCheckingRow): RowInWork =>
  'groupRowId' in row ? { itemRowId: row.rowId, groupRowId: row.groupRowId } : { groupRowId: row.rowId }

export type RowInWorkName =
  'itemBeingEdited' | 'itemBeingDelivered' | 'itemBeingPickedUp' | 'itemBeingCanceled'
const keepRow =
  (name: RowInWorkName) =>
  (state: ItemCheckingState, { item }: OfItem): ItemCheckingState => ({ ...state, [name]: toRowInWork(item) })

/** Nothing is drafted here: the rows of a whole route may lie in this state. */
export const createItemCheckingReducer = (actions: ItemCheckingActions) =>
  createReducer<ItemCheckingState>(
    initialState,
    replaceOn(actions.CHANGED_FILTER, (state, text = '') => ({
      ...state,
      filter: text.trim(),
      individualCollapse: {},
      globalCollapse: text === '',
    })),
    replaceOn(actions.CHANGED_GROUP_BY, (state, groupBy) => ({
      ...state,
      groupBy,
      individualCollapse: {},
      globalCollapse: true,
    })),
    replaceOn([actions.COLLAPSED_ALL, actions.EXPANDED_ALL], (state, _, { type }) => ({
      ...state,
      individualCollapse: {},
      globalCollapse: type === actions.COLLAPSED_ALL,
    })),
    replaceOn(actions.GROUP_COLLAPSE_CHANGED, (state, { group, collapsed }) => ({
      ...state,
      individualCollapse: { ...state.individualCollapse, [group.rowId]: collapsed },
    })),

    replaceOn(actions.VALIDATED_ITEM, (state, { item }) => toggleRow(state, item)),
    replaceOn(actions.REMOVED_ITEM, (state, { item, reason }) =>
      applyRowValidation(state, item, reason || false),
    ),
    replaceOn(actions.REPORTED_CHECKS, (state, rowIds) => ({
      ...state,
      unreportedChecks: state.unreportedChecks?.filter(rowId => !rowIds.includes(rowId)),
    })),
    replaceOn([actions.DELIVERED_ITEM, actions.PICKEDUP_ITEM], (state, { item, reason }) =>
      applyRowValidation(state, item, { reason1: reason }),
    ),
    replaceOn(actions.EDITED_ITEM, (state, { item, validation }) =>
      applyRowValidation(state, item, resolveEdit(validation, item)),
    ),

    replaceOn(actions.ITEM_BEING_EDITED_CHANGED, keepRow('itemBeingEdited')),
    replaceOn(actions.ITEM_BEING_DELIVERED_CHANGED, keepRow('itemBeingDelivered')),
    replaceOn(actions.ITEM_BEING_PICKEDUP_CHANGED, keepRow('itemBeingPickedUp')),
    replaceOn(actions.ITEM_BEING_CANCELED_CHANGED, keepRow('itemBeingCanceled')),
    replaceOn(actions.VALUES_BEING_EDITED_CHANGED, (state, { item, values }) => ({
      ...state,
      itemBeingEdited: {
        ...(state.itemBeingEdited ?? toRowInWork(item)),
        values: { ...state.itemBeingEdited?.values, ...values },
      },
    })),

    replaceOn(actions.BUILD_ITEM_CHECKING_GROUPS.REQUESTED, (state, { args }) => ({
      ...state,
      isBuildingGroups: true,
      buildId: args.buildId,
    })),
    replaceOn(actions.BUILD_ITEM_CHECKING_GROUPS.SUCCEEDED, (state, { args, data }) =>
      state.isBuildingGroups && args.buildId === state.buildId
        ? { ...state, isBuildingGroups: false, groupings: data }
        : state,
    ),
    replaceOn(actions.BUILD_ITEM_CHECKING_GROUPS.FAILED, (state, { args }) =>
      args.buildId === state.buildId ? { ...state, isBuildingGroups: false } : state,
    ),
    replaceOn(actions.RESET_GROUPINGS, state => ({ ...state, isBuildingGroups: false, groupings: {} })),
    replaceOn(actions.RESET_REDUCER_STATE, () => initialState),
  )

/** The driver has counted or refused it since the office was last told. */
export const isUntold = (
  { currentValidations, unreportedChecks = [] }: ItemCheckingState,
  rowId: string,
): boolean => unreportedChecks.includes(rowId) && !isByPlan(currentValidations[rowId])

/** A list of other items begins whole. */
export const withoutSearch = (state: ItemCheckingState): ItemCheckingState =>
  state.filter ? { ...state, filter: '', individualCollapse: {}, globalCollapse: true } : state

/** What is stored of a list: its rows are built anew when it's shown. */
export const withoutRows = ({
  buildId: _,
  ...state
}: ItemCheckingState): Omit<ItemCheckingState, 'buildId'> => ({
  ...state,
  isBuildingGroups: false,
  groupings: {},
})
