import type { Id } from '../../../route/records'
import { getSelectedStopLocation } from '../../../route/selectors'
import type { Table } from '../../../server/records'
import type { RootState } from '../../../store/state'

/** Tells of a record whether it belongs to the customer at the stop. */
export const isOfCustomer = (state: RootState, table: Table<{ readonly location?: Id }>) => {
  const { id: locationId } = getSelectedStopLocation(state)
  return (id: Id) => locationId !== undefined && table[id]?.location === locationId
}
