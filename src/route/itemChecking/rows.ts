import type { Id, SizeSlot, Sizes, Table } from '../../server/records'

/** The record behind a row: of an item with its relations joined, of a group with the sums of its items. */
export interface CheckedEntity extends Sizes {
  readonly id: Id | string
  readonly key?: string
  readonly orderId?: Id
  readonly totalPrice?: number
  /** Delivered through another app on the phone. */
  readonly fromIntegration?: boolean
}

/** A stop, order, line item or manifest. */
export interface CheckedItem<Entity = CheckedEntity> {
  readonly entity: Entity
  readonly type: string
  /** Made of type and id alone: what the driver checked stays when the grouping changes. */
  readonly rowId: string
}

/** One in a list. */
export interface ItemRow<Entity = CheckedEntity> extends CheckedItem<Entity> {
  readonly groupRowId: string
}

export interface GroupRow<Entity = CheckedEntity> {
  readonly entity: Entity
  readonly type: string
  readonly rowId: string
  readonly items: Table<ItemRow<Entity>>
}

export type ItemCheckingRow = ItemRow | GroupRow

/** The row itself, or all of its group. */
export const getItems = (row: ItemCheckingRow): readonly ItemRow[] =>
  'items' in row ? Object.values(row.items) : [row]
export const getItemIds = (row: ItemCheckingRow): readonly string[] => getItems(row).map(({ rowId }) => rowId)

/** The rows of each grouping that the list offers. */
export type ItemCheckingGroupings = Table<{ readonly groups: Table<GroupRow> }>

/** What was really delivered or picked up, for each slot of quantities. */
export type ItemEdit = { readonly [Field in `quantity${SizeSlot}`]?: number } & {
  readonly [Field in `damaged${SizeSlot}`]?: number
} & { readonly [Field in `reason${SizeSlot}`]?: Id }

/**
 * What the driver said of an item: as planned (true), not delivered (false, or the id of the reason), or what
 * happened instead. Unchecked items have none.
 */
export type ItemValidation = boolean | Id | ItemEdit
