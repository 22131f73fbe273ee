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
/** Those who are assigned to this route. */
export const getAllHelpers = createSelector(
  [getAllHelpersOnRoute, getRawHelperAssignments],
  (drivers, assignments) => {
    const ids = new Set(Object.values(assignments).map(({ helper }) => helper))
    return drivers.filter(({ id }) => ids.has(id))
  },
)
/** Who is on a break, or back from lunch, is on duty. A helper who has taken over the route begins it as its driver. */
export const getHelpersToStartDuty = createSelector([getAllHelpers, getId], (helpers, driverId) =>
  helpers.filter(({ id, hosStatus }) => hosStatus === OFF_DUTY && id !== driverId),
)
export const allHelpersOnRouteAreInOnDuty = (state: RootState): boolean =>
  getHelpersToStartDuty(state).length === 0
/** Who needn't be offered as a helper. */
export const getAllDriversAndHelpersFromRouteId = createSelector([getRawDrivers], (drivers): readonly Id[] =>
  Object.values(drivers).map(({ id }) => id),
)
