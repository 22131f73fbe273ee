import { requestApiCall } from '../calls/connectivity/actions'
import { ADD_LOCATION, changeLocationKey, resetLocationState, setAddLocationError } from '../route/actions'
import {
  getAllLocationParameters,
  getLocationKey,
  getSelectedLocationTypeId,
  getSelectedOrganizationId,
  hasStartedRoute,
  isOnBulkArrivalMode,
  shouldLeaveDC,
} from '../route/selectors'
import type { Sendable } from '../store/sendable'
import type { Now, RootState } from '../store/state'
import { every, type Routine } from '../store/watch'
import { PUSHED_NAVIGATION, popNavigation, pushNavigation } from '../ui/actions'
import { hint } from '../ui/notification/actions'
import { isOnPage, isPageOpen } from '../ui/selectors'
import { createId } from '../util/id'

/** The key stays the same however often the location is sent: an answer that got lost makes no second one. */
const beginAnew = () => [resetLocationState(), changeLocationKey(createId().slice(0, 12))]

const findMissing = (state: RootState) => ({
  ...(getSelectedOrganizationId(state).value === undefined && { organization: true }),
  ...(getSelectedLocationTypeId(state).value === undefined && { locationType: true }),
  ...(!getLocationKey(state).trim() && { locationKey: true }),
})

export const submitLocation: Sendable = ({ state }) => {
  const missing = findMissing(state)
  return Object.keys(missing).length > 0
    ? [setAddLocationError(missing), hint('location.form.invalid')]
    : requestApiCall('addLocation', getAllLocationParameters(state), ADD_LOCATION)
}

/** A stop, or a group of them, goes on where the form was opened. */
const isStopOpen = (state: RootState) =>
  isPageOpen(state, 'StopArrivalDetailsPage') || isOnBulkArrivalMode(state)

/** By now the driver may be elsewhere. Before the truck has left there's no list to work from. */
const leaveForm = ({ state }: Now) => {
  if (!isOnPage(state, 'AddLocationPage')) return []
  return hasStartedRoute(state) && !shouldLeaveDC(state) && !isStopOpen(state)
    ? pushNavigation('StopListPage')
    : popNavigation()
}

export const newLocationRoutine = [
  every(PUSHED_NAVIGATION, ({ payload: page }) => (page === 'AddLocationPage' ? beginAnew() : undefined)),
  // The form lies under the list, ready for the next location; unless that one has been begun already.
  every(
    ADD_LOCATION.SUCCEEDED,
    ({ payload: { args } }) =>
      ({ state }: Now) =>
        args.key === getLocationKey(state) ? [leaveForm, ...beginAnew()] : undefined,
  ),
] satisfies Routine
