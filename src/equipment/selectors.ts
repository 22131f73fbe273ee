import { getActiveRouteView } from '../routeView/selectors'
import type { EquipmentRecord } from '../server/operations/driver'
import type { RootState } from '../store/state'

const NONE: Partial<EquipmentRecord> = {}

export const isFetching = ({ equipment }: RootState) => equipment.isFetching
/** What the last search found. */
export const getAllEquipment = ({ equipment }: RootState) => equipment.equipment
export const getSelectedEquipment = ({ equipment }: RootState) => equipment.equipmentSelected ?? NONE
export const getEquipmentKey = ({ equipment }: RootState) => equipment.equipmentKey
/** For a row of the list from which the driver picks one. */
export const isEquipmentSelected = (
  { equipment }: RootState,
  { equipmentRow }: { readonly equipmentRow: EquipmentRecord },
) => equipment.equipmentSelected?.id === equipmentRow.id

/** The one that the driver picked, else the first that was found, else that of the route. */
export const getActiveEquipment = (state: RootState): Partial<EquipmentRecord> =>
  state.equipment.equipmentSelected ??
  Object.values(getAllEquipment(state))[0] ??
  getActiveRouteView(state)?.primaryEquipment ??
  NONE
export const getActiveEquipmentId = (state: RootState) => getActiveEquipment(state).id
export const getActiveEquipmentKey = (state: RootState) => getActiveEquipment(state).key
