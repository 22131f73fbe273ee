import { createItemsFilterReducer } from '../../fragments/itemsFilter'
import { createReducer, on, within } from '../../store/reducer'
import {
  CHANGED_TRANSPORT_FILTER,
  TRANSPORT_SELECTION_CHANGED,
  transportSelectionPageActions,
} from '../actions'
import type { Table } from '../records'

export interface TransportState {
  /** By route, then by transport: those on which the driver works. Without any it's all of them. */
  readonly transportsSelected: Table<Table<true>>
  readonly transportsFilter: string
  readonly transportSelectionPage: typeof transportSelectionPage.initialState
}

const transportSelectionPage = createItemsFilterReducer(transportSelectionPageActions)

const initialState: TransportState = {
  transportsSelected: {},
  transportsFilter: '',
  transportSelectionPage: transportSelectionPage.initialState,
}

export const transportReducer = createReducer(
  initialState,
  within('transportSelectionPage', transportSelectionPage),
  on(TRANSPORT_SELECTION_CHANGED, ({ transportsSelected }, { routeId, transportId, selection }) => {
    const { [transportId]: _, ...others } = transportsSelected[routeId] ?? {}
    transportsSelected[routeId] = selection ? { ...others, [transportId]: true } : others
  }),
  on(CHANGED_TRANSPORT_FILTER, (transport, text) => {
    transport.transportsFilter = text
  }),
)
