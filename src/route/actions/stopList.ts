import { createItemsFilterActions } from '../../fragments/itemsFilter'
import { createPlainActions } from '../../fragments/plainActions'
import type { Id, Ref, Table } from '../records'

// Choosing stops in lists and on the map, adding them, and putting them in another order.

const define = createPlainActions('stop')

export interface SequencedStop extends Ref {
  readonly plannedSequenceNum?: number
}

interface StopToSelect extends Ref {
  readonly key?: string
  readonly location?: Id | Partial<Ref>
}

const idOf = (related?: Id | Partial<Ref>) => (typeof related === 'object' ? related.id : related)
/** Called without a stop it ends the selection. */
export const [SELECT_STOP, selectStop] = define('SELECT_STOP', (stop?: StopToSelect) => ({
  stopId: stop?.id ?? 0,
  stopKey: stop?.key ?? '',
  locationId: idOf(stop?.location),
}))
export const [SELECT_LOCATION, selectLocation] = define('SELECT_LOCATION', (locationId?: Id) => locationId)
export const [SWIPE_STOP, swipeStop] = define('SWIPE_STOP', (stopKey: string, index: number) => ({
  stopKey,
  index,
}))
export const [UPDATE_STOP_SEARCH, updateStopSearch] = define(
  'UPDATE_STOP_SEARCH',
  (query: string, lastPosition?: { readonly latitude?: number; readonly longitude?: number }) => ({
    query,
    lastPosition,
  }),
)
export const [ANNOUNCE_ADD_STOP, announceAddStop] = define('ANNOUNCE_ADD_STOP')
/** Chooses a stop type by its id, or takes the choice back. */
export const [TOGGLE_STOP_TYPE_SELECTION, toggleStopTypeSelection] = define(
  'TOGGLE_STOP_TYPE_SELECTION',
  (stopTypeId: Id) => stopTypeId,
)
export const [RESET_STOP_TYPE_SELECTION, resetStopTypeSelection] = define('RESET_STOP_TYPE_SELECTION')
export const [CLONE_STOP_ANNOUNCED, announceCloneStop] = define(
  'CLONE_STOP_ANNOUNCED',
  (stopKeys: readonly string[]) => stopKeys,
)
/** The order into which the driver drags the pending stops, by the ids of their rows. */
export const [SAVE_TEMPORARY_NEW_ORDER_OF_PENDING_STOPS, saveTemporaryNewOrderOfPendingStops] = define(
  'SAVE_TEMPORARY_NEW_ORDER_OF_PENDING_STOPS',
  (stops: Table<SequencedStop>) => ({ stops }),
)
export const [DELETE_TEMPORARY_NEW_ORDER_OF_PENDING_STOPS, deleteTemporaryNewOrderPendingStops] = define(
  'DELETE_TEMPORARY_NEW_ORDER_OF_PENDING_STOPS',
)
export const doneStopsTabActions = createItemsFilterActions('stop', 'doneStopsTab')
export const pendingStopsTabActions = createItemsFilterActions('stop', 'pendingStopsTab')
export const reorderStopsPageActions = createItemsFilterActions('stop', 'reorderStopsPage')
