import { ASSIGN_EQUIPMENT } from '../routeView/actions'
import type { EquipmentRecord } from '../server/operations/driver'
import type { Table } from '../server/records'
import { createReducer, on } from '../store/reducer'
import { EQUIPMENT_SELECTION_CHANGED, FETCH_EQUIPMENT, RESET_EQUIPMENT_REDUCER_STATE } from './actions'

interface EquipmentState {
  /** What the last search found; several may share a key. */
  readonly equipment: Table<EquipmentRecord>
  /** The one that the driver picked among them. */
  readonly equipmentSelected?: EquipmentRecord
  /** What was searched for. */
  readonly equipmentKey?: string
  readonly isFetching: boolean
  readonly isAssigning: boolean
}

const initialState: EquipmentState = { equipment: {}, isFetching: false, isAssigning: false }

export const reducer = createReducer<EquipmentState>(
  initialState,
  on(FETCH_EQUIPMENT.REQUESTED, (state, { args }) => {
    state.isFetching = true
    state.equipmentKey = args.equipmentKey
  }),
  on(FETCH_EQUIPMENT.SUCCEEDED, (state, { data }) => {
    state.isFetching = false
    state.equipment = data
    state.equipmentSelected = undefined
  }),
  on(FETCH_EQUIPMENT.FAILED, state => {
    state.isFetching = false
    state.equipment = {}
  }),
  on(EQUIPMENT_SELECTION_CHANGED, (state, { equipment, selection }) => {
    state.equipmentSelected = selection ? equipment : undefined
  }),
  on(ASSIGN_EQUIPMENT.REQUESTED, state => {
    state.isAssigning = true
  }),
  on([ASSIGN_EQUIPMENT.SUCCEEDED, ASSIGN_EQUIPMENT.FAILED], state => {
    state.isAssigning = false
  }),
  on(RESET_EQUIPMENT_REDUCER_STATE, () => initialState),
)

/** After a restart no call runs any more. */
export const toStored = ({ isFetching: _1, isAssigning: _2, ...equipment }: EquipmentState): unknown =>
  equipment

declare module '../store/state' {
  interface RootState {
    readonly equipment: ReturnType<typeof reducer>
  }
}
