import type { Id, Table } from '../records'

/** Free in the table, and higher than all its ids: for a record that the server hasn't numbered yet. */
export function nextId(table: Table<unknown>, highestOfNone = 0): Id {
  const ids = Object.keys(table)
  if (ids.length === 0) return highestOfNone + 1
  return ids.reduce((highest, id) => Math.max(highest, Number(id)), 0) + 1
}
