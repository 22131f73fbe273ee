import { createAnswers } from '../server/callSet'
import type { EquipmentRecord } from '../server/operations/driver'
import { type ActionType, action } from '../store/action'
import { createRequestActionSet } from '../store/requestActionSet'

const answers = createAnswers('equipment')

export const FETCH_EQUIPMENT = answers('FETCH_EQUIPMENT')
/** Answers the copy of the equipment for the phone's own parts. */
export const STORE_EQUIPMENT = createRequestActionSet<unknown, unknown>('equipment', 'STORE_EQUIPMENT')

export const EQUIPMENT_SELECTION_CHANGED = 'equipment/EQUIPMENT_SELECTION_CHANGED' as ActionType<{
  readonly equipment: EquipmentRecord
  readonly selection: boolean
}>
export const changeEquipmentSelection = action(
  EQUIPMENT_SELECTION_CHANGED,
  (equipment: EquipmentRecord, selection: boolean) => ({ equipment, selection }),
)

export const RESET_EQUIPMENT_REDUCER_STATE = 'equipment/RESET_EQUIPMENT_REDUCER_STATE' as ActionType
export const resetEquipmentReducerState = action(RESET_EQUIPMENT_REDUCER_STATE)
