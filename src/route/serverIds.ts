import type { RouteEntitiesState } from './entities/state'
import { findServerIds, type NewIds, renameEntries, renameRecords } from './entities/twins'
import type { ItemCheckingState } from './itemChecking/itemChecking'
import { LINE_ITEM, ORDER, STOP } from './recordKinds'
import type { RouteTables } from './records'
import type { StopState } from './stop/state'

const ROW_TYPES = { [STOP]: 'stops', [ORDER]: 'orders', [LINE_ITEM]: 'lineItems' } as const

const isRowType = (type: string): type is keyof typeof ROW_TYPES => type in ROW_TYPES

/** Checked rows are named by the type and the id of their record. */
function renameChecks(list: ItemCheckingState, ids: NewIds): ItemCheckingState {
  const rename = (rowId: string): string => {
    const end = rowId.lastIndexOf('_')
    const type = rowId.slice(0, end)
    const id = isRowType(type) ? ids[ROW_TYPES[type]].get(Number(rowId.slice(end + 1))) : undefined
    return id === undefined ? rowId : `${type}_${id}`
  }
  return {
    ...list,
    currentValidations: Object.fromEntries(
      Object.entries(list.currentValidations).map(([rowId, validation]) => [rename(rowId), validation]),
    ),
    unreportedChecks: list.unreportedChecks?.map(rename),
  }
}

const renameInStop = (stop: StopState, ids: NewIds): StopState => ({
  ...stop,
  selectedStop: stop.selectedStop && (ids.stops.get(stop.selectedStop) ?? stop.selectedStop),
  selectedConsignee: renameEntries(stop.selectedConsignee, ids.stops),
  stopSignatureById: renameEntries(stop.stopSignatureById, ids.stops),
  rateStarIndexById: renameEntries(stop.rateStarIndexById, ids.stops),
  feedbackCommentById: renameEntries(stop.feedbackCommentById, ids.stops),
  deliveredItemsByStopId: renameEntries(stop.deliveredItemsByStopId, ids.stops),
  newPricesTemporaryState: renameEntries(stop.newPricesTemporaryState, ids.orders),
  deliveryDetail: renameChecks(stop.deliveryDetail, ids),
  productUnload: renameChecks(stop.productUnload, ids),
})

interface KeptById {
  readonly entities: RouteEntitiesState
  readonly stop: StopState
}

/**
 * The server knows by now what the phone made, and calls it by ids of its own. From here on the phone does so too,
 * wherever it keeps something by id.
 */
export function adoptServerIds<Route extends KeptById>(route: Route, answered: Partial<RouteTables>): Route {
  const { entities, stop } = route
  const ids = findServerIds(entities.entities, answered)
  if (ids.stops.size + ids.orders.size + ids.lineItems.size === 0) return route
  return {
    ...route,
    entities: {
      ...entities,
      entities: { ...entities.entities, ...renameRecords(entities.entities, ids) },
      adoptedOrderIds: Object.fromEntries(ids.orders),
      newConsignedSkus: renameEntries(entities.newConsignedSkus, ids.stops),
      newPrices: {
        orders: renameEntries(entities.newPrices.orders, ids.orders),
        lineItems: renameEntries(entities.newPrices.lineItems, ids.lineItems),
      },
    },
    stop: renameInStop(stop, ids),
  }
}
