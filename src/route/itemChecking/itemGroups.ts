import type { Id, SizeAliasRecord, Table } from '../../server/records'
import { groupBy, pickByIds } from '../../util/collections'
import { BRAND, LINE_ITEM, MANIFEST, ORDER, ROUTE, SKU, STOP, TRANSPORT } from '../recordKinds'
import { sumChildSizes } from '../rules/sizeSums'
import { mapSizes, type SlotUnits } from '../rules/sizes'
import { getRowId } from './itemStatus'
import type { CheckedEntity, GroupRow, ItemCheckingGroupings, ItemRow } from './rows'

/** The group of what has no value to group by. */
export const NO_GROUP = 'N/A'

type Entity = CheckedEntity & SlotUnits<SizeAliasRecord>
type Lists<Name extends string> = { readonly [Field in Name]?: readonly Id[] }
type WithSku = Entity & { readonly sku?: Entity & { readonly brand?: string } }

interface Tables {
  readonly stops: Table<Entity & Lists<'orders'>>
  readonly orders: Table<Entity & Lists<'lineItems'>>
  readonly lineItems: Table<WithSku>
  readonly manifests: Table<WithSku>
  /** By their names. */
  readonly brands: Table<Entity>
  readonly transports: Table<Entity & Lists<'stops' | 'orders' | 'lineItems' | 'manifests'>>
}

const TABLE_OF_LEVEL = {
  [STOP]: 'stops',
  [ORDER]: 'orders',
  [LINE_ITEM]: 'lineItems',
  [MANIFEST]: 'manifests',
} as const
export type ItemLevel = keyof typeof TABLE_OF_LEVEL

interface Group {
  readonly id: Id | string
  readonly entity: Entity
  readonly items: readonly Entity[]
}

/** Nothing when items of this level can't be grouped so. */
function findGroups(groupOption: string, level: ItemLevel, tables: Tables): readonly Group[] | undefined {
  const { stops, orders, lineItems, brands, transports } = tables
  const lineItemsOf = (order: Lists<'lineItems'>) => pickByIds(lineItems, order.lineItems)
  const tableName = TABLE_OF_LEVEL[level]

  if (groupOption === TRANSPORT) {
    return Object.values(transports).map(transport => ({
      id: transport.id,
      entity: transport,
      items: pickByIds<Entity>(tables[tableName], transport[tableName]),
    }))
  }
  if (groupOption === STOP && (level === ORDER || level === LINE_ITEM)) {
    return Object.values(stops).map(stop => {
      const ordersOfStop = pickByIds(orders, stop.orders)
      return {
        id: stop.id,
        entity: stop,
        items: level === ORDER ? ordersOfStop : ordersOfStop.flatMap(lineItemsOf),
      }
    })
  }
  if (groupOption === ORDER && level === LINE_ITEM) {
    return Object.values(orders).map(order => ({ id: order.id, entity: order, items: lineItemsOf(order) }))
  }
  if (level !== LINE_ITEM && level !== MANIFEST) return undefined
  const rows: readonly WithSku[] = Object.values(tables[TABLE_OF_LEVEL[level]])
  if (groupOption === SKU) {
    return [...groupBy(rows, ({ sku }) => sku?.id ?? NO_GROUP)].map(([id, items]) => ({
      id,
      entity: items[0]?.sku ?? { id: NO_GROUP, description: NO_GROUP },
      items,
    }))
  }
  if (groupOption === BRAND) {
    return [...groupBy(rows, ({ sku }) => sku?.brand || NO_GROUP)].map(([id, items]) => ({
      id,
      entity: brands[id] ?? { id: NO_GROUP },
      items,
    }))
  }
  return undefined
}

/** Nothing counts as delivered before the driver says so. */
const buildGroupRow = (
  type: string,
  itemType: string,
  { id, entity, items }: Group,
): GroupRow<CheckedEntity> => {
  const groupRowId = getRowId(type, id)
  const rows = items.map((item): [string, ItemRow] => {
    const rowId = getRowId(itemType, item.id)
    return [rowId, { entity: item, type: itemType, rowId, groupRowId }]
  })
  return {
    entity: { ...sumChildSizes(entity, items), ...mapSizes(['actualSize'], () => 0) },
    type,
    rowId: groupRowId,
    items: Object.fromEntries(rows),
  }
}

function buildItemGroups(
  route: Entity | undefined,
  tables: Tables,
  level: ItemLevel,
  groupOption: string,
): Table<GroupRow> {
  if (!route?.id) return {}
  const groups = findGroups(groupOption, level, tables)
  const rows = groups
    ? groups.map(group => buildGroupRow(groupOption, level, group))
    : [
        buildGroupRow(ROUTE, level, {
          id: route.id,
          entity: route,
          items: Object.values(tables[TABLE_OF_LEVEL[level]]),
        }),
      ]
  return Object.fromEntries(rows.map(row => [row.rowId, row]))
}

export interface ItemCheckingArguments extends Partial<Tables> {
  readonly groupOptions?: readonly string[]
  /** What the items are. */
  readonly detailLevel?: ItemLevel
  readonly route?: Entity
}

/** The rows of an item-checking list, for each way in which it can be grouped. */
export const startItemChecking = ({
  groupOptions = [ROUTE],
  detailLevel = LINE_ITEM,
  route,
  stops = {},
  orders = {},
  lineItems = {},
  manifests = {},
  brands = {},
  transports = {},
}: ItemCheckingArguments): ItemCheckingGroupings => {
  const tables = { stops, orders, lineItems, manifests, brands, transports }
  return Object.fromEntries(
    groupOptions.map(option => [option, { groups: buildItemGroups(route, tables, detailLevel, option) }]),
  )
}
