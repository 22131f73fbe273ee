import { createSelector } from 'reselect'
import type { HoursOfServiceType } from '../server/configurationRecords'
import type { RootState } from '../store/state'
import { fieldsOf } from './fieldSelectors'
import { getDefaultHosType, getStartHosOnStartRoute } from './userConfigurationSelectors'

/** In the order of their ids. */
export const getHosTypes = createSelector(
  [({ configuration }: RootState) => configuration.hosTypes],
  (types): readonly HoursOfServiceType[] => Object.values(types),
)
export const getDefaultHosDaysTypes = ({ configuration }: RootState) => configuration.hosDaysTypes

const NO_TYPE: Partial<HoursOfServiceType> = {}

/** The rules that hold for this driver: chosen, the only ones, or those of the organisation. */
const getActiveHOSType = createSelector(
  [
    getHosTypes,
    ({ configuration }: RootState) => configuration.hosTypesSelection?.selectedItem,
    getStartHosOnStartRoute,
    getDefaultHosType,
  ],
  (types, selectedId, startsWithRoute, byDefault): Partial<HoursOfServiceType> => {
    if (selectedId !== undefined) return types.find(({ id }) => id === selectedId) ?? NO_TYPE
    if (types.length === 1) return types[0] ?? NO_TYPE
    return (startsWithRoute && byDefault) || NO_TYPE
  },
)
export const hasHOSType = (state: RootState) => Object.keys(getActiveHOSType(state)).length > 0
export const getActiveHosTypeId = (state: RootState) => getActiveHOSType(state).id

const rule = fieldsOf(getActiveHOSType, {
  allowBreakAppointment: false,
  allowLunchAppointment: false,
  allowWaitAppointment: false,
  breakTimeDurationMinutes: 0,
  lunchTimeDurationMinutes: 0,
  breakTimeThresholdMinutes: 0,
  lunchTimeThresholdMinutes: 0,
  forceBreakTime: false,
  forceLunchTime: false,
  inferDriveTimeBasedRouteActions: false,
})
export const getAllowBreakAppointment = rule('allowBreakAppointment')
export const getAllowLunchAppointment = rule('allowLunchAppointment')
export const getAllowWaitAppointment = rule('allowWaitAppointment')
export const getBreakTimeDurationMinutes = rule('breakTimeDurationMinutes')
export const getLunchTimeDurationMinutes = rule('lunchTimeDurationMinutes')
export const getBreakTimeThresholdDurationMinutes = rule('breakTimeThresholdMinutes')
export const getLunchTimeThresholdDurationMinutes = rule('lunchTimeThresholdMinutes')
export const getForceBreakTime = rule('forceBreakTime')
export const getForceLunchTime = rule('forceLunchTime')
export const getInferDriveTimeBasedRouteActions = rule('inferDriveTimeBasedRouteActions')

/** Duty can't begin: there are no rules for it. */
export const shouldNotifyNoHosTypeError = (state: RootState) =>
  !getStartHosOnStartRoute(state) && getHosTypes(state).length === 0
export const shouldGoToHosTypeSelectionPage = (state: RootState) =>
  !shouldNotifyNoHosTypeError(state) && !hasHOSType(state) && getHosTypes(state).length > 1
