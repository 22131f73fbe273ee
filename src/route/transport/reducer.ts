import { createReducer, on } from '../../store/reducer'
import { CHANGED_TRANSPORT_FILTER, TRANSPORT_SELECTION_CHANGED } from '../actions'
import type { Table } from '../records'

export interface TransportState {
  /** By route, then by transport: those on which the driver works. Without any it's all of them. */
  readonly transportsSelected: Table<Table<true>>
  readonly transportsFilter: string
}

const initialState: TransportState = {
  transportsSelected: {},
  transportsFilter: '',
}

export const transportReducer = createReducer(
  initialState,
  on(TRANSPORT_SELECTION_CHANGED, ({ transportsSelected }, { routeId, transportId, selection }) => {
    const { [transportId]: _, ...others } = transportsSelected[routeId] ?? {}
    transportsSelected[routeId] = selection ? { ...others, [transportId]: true } : others
  }),
  on(CHANGED_TRANSPORT_FILTER, (transport, text) => {
    transport.transportsFilter = text
  }),
)
