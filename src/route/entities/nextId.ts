import type { Id, Table } from '../records'
import type { RouteEntitiesState } from './state'

/** Free in the table, and higher than all its ids. */
export function nextId(table: Table<unknown>, highestOfNone = 0): Id {
  const ids = Object.keys(table)
  if (ids.length === 0) return highestOfNone + 1
  return ids.reduce((highest, id) => Math.max(highest, Number(id)), 0) + 1
}

/** For a record that the phone makes. No id is given twice on a route: much is kept by id, also of what is gone. */
export const getNewId = (
  { entities, lastDeletedId = 0 }: RouteEntitiesState,
  table: 'stops' | 'orders' | 'lineItems',
  highestOfNone?: number,
): Id => Math.max(nextId(entities[table], highestOfNone), lastDeletedId + 1)

export const noteDeleted = (state: RouteEntitiesState, ids: readonly Id[]): RouteEntitiesState =>
  ids.length > 0 ? { ...state, lastDeletedId: Math.max(state.lastDeletedId ?? 0, ...ids) } : state
