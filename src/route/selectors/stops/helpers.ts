import { createSelector } from 'reselect'
import { OFF_DUTY } from '../../../driver/constants'
import { getHelpers, getId } from '../../../driver/selectors'
import type { RootState } from '../../../store/state'
import type { Id } from '../../records'
import { extend } from '../tables/extend'
import { getRawDrivers, getRawHelperAssignments } from '../tables/tables'

/** Everyone whose record came with the route, also drivers of other routes, with their hours-of-service status. */
const getAllHelpersOnRoute = createSelector([getRawDrivers, getHelpers], (drivers, helpers) =>
  Object.values(drivers).map(driver =>
    extend(driver, { hosStatus: helpers[driver.id]?.status ?? OFF_DUTY, status: 'OK' as const }),
  ),
)
/** Those who are assigned to this route. One who has taken it over is its driver. */
export const getAllHelpers = createSelector(
  [getAllHelpersOnRoute, getRawHelperAssignments, getId],
  (drivers, assignments, driverId) => {
    const ids = new Set(Object.values(assignments).map(({ helper }) => helper))
    return drivers.filter(({ id }) => ids.has(id) && id !== driverId)
  },
)
/** Who is on a break, or back from lunch, is on duty. */
export const getHelpersToStartDuty = createSelector([getAllHelpers], helpers =>
  helpers.filter(({ hosStatus }) => hosStatus === OFF_DUTY),
)
export const allHelpersOnRouteAreInOnDuty = (state: RootState): boolean =>
  getHelpersToStartDuty(state).length === 0
/** Who needn't be offered as a helper. */
export const getAllDriversAndHelpersFromRouteId = createSelector([getRawDrivers], (drivers): readonly Id[] =>
  Object.values(drivers).map(({ id }) => id),
)
